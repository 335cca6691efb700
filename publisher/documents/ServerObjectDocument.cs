namespace QZServer.Requests;

/// <summary>A server object that is a whole document.</summary>
public class ServerObjectDocument : ServerObjectBase
{
    public string? objectID { get; set; }
    public string? objectType { get; set; }
    public long deletedOn { get; set; }
    public long createdOn { get; set; }
    public long updatedOn { get; set; }
    public bool isTempObject { get; set; }

    protected override void AddMappings()
    {
        AddMapping("object_id", nameof(objectID), false);
        AddMapping("object_type", nameof(objectType), false);
        AddMapping("deleted_on", nameof(deletedOn), false);
        AddMapping("created_on", nameof(createdOn), false);
        AddMapping("updated_on", nameof(updatedOn), false);
    }
}
