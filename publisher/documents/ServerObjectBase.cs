using System.Reflection;
using System.Text.Json;
using QZServer.Server;

namespace QZServer.Requests;

/// Something that the publisher's server describes in JSON. Each class says once which key fills which of its members.
public abstract class ServerObjectBase
{
    protected ServerObjectBase()
    {
        if (ServerObjectMappings.Register(GetType())) AddMappings();
    }

    protected virtual void AddMappings() { }

    /// Not uploadable: only read, never sent.
    protected void AddMapping(string serverKey, string member, bool uploadable) => ServerObjectMappings.Add(GetType(), new(serverKey, member, uploadable));

    /// Keys that are missing leave their members as they are.
    public void Read(JsonElement source)
    {
        foreach (var mapping in ServerObjectMappings.Of(GetType()))
            if (source.TryGetProperty(mapping.ServerKey, out var value)) Fill(GetType().GetProperty(mapping.Member)!, value);
    }

    void Fill(PropertyInfo member, JsonElement value)
    {
        if (value.ValueKind == JsonValueKind.Object && member.GetValue(this) is ServerObjectBase part) part.Read(value);
        else member.SetValue(this, value.Deserialize(member.PropertyType));
    }
}

/// A server object that is a whole document.
public class ServerObjectDocument : ServerObjectBase
{
    public string? objectID { get; set; }
    public string? objectType { get; set; }
    public long deletedOn { get; set; }
    public long createdOn { get; set; }
    public long updatedOn { get; set; }
    public bool isTempObject { get; set; }

    public bool IsNewerThan(ServerObjectDocument? other) => other == null || updatedOn > other.updatedOn;

    protected override void AddMappings()
    {
        AddMapping("object_id", nameof(objectID), false);
        AddMapping("object_type", nameof(objectType), false);
        AddMapping("deleted_on", nameof(deletedOn), false);
        AddMapping("created_on", nameof(createdOn), false);
        AddMapping("updated_on", nameof(updatedOn), false);
    }
}
