/*
 * Gives documents their common head data: ids, times and a flag. Subclasses that override
 * AddMappings have to call this one too, or these keys are skipped for them.
 */
namespace QZServer.Requests;

/// <summary>A server object that is a whole document.</summary>
public class ServerObjectDocument : ServerObjectBase
{
    public string? ObjectId { get; set; }
    public string? ObjectType { get; set; }
    public long DeletedOn { get; set; }
    public long CreatedOn { get; set; }
    public long UpdatedOn { get; set; }
    /// <summary>
    /// Gets no key below, so Read leaves it as it is.
    /// </summary>
    public bool IsTempObject { get; set; }

    /// <summary>
    /// The times must be whole JSON numbers; text in quotes would make Read throw.
    /// </summary>
    protected override void AddMappings()
    {
        AddMapping("object_id", nameof(ObjectId), false);
        AddMapping("object_type", nameof(ObjectType), false);
        AddMapping("deleted_on", nameof(DeletedOn), false);
        AddMapping("created_on", nameof(CreatedOn), false);
        AddMapping("updated_on", nameof(UpdatedOn), false);
    }
}
