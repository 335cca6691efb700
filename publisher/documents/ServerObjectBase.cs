using System.Reflection;
using System.Text.Json;
using QZServer.Server;

namespace QZServer.Requests;

/// <summary>An object that the publisher's server describes in JSON. Each class declares once which key fills which of its members.</summary>
public abstract class ServerObjectBase
{
    private static readonly JsonSerializerOptions Format = new() { PropertyNamingPolicy = JsonNamingPolicy.CamelCase };

    protected ServerObjectBase()
    {
        if (ServerObjectMappings.Register(GetType())) AddMappings();
    }

    protected virtual void AddMappings() { }

    /// <summary><c>uploadable</c>: false for members that are only read, never sent.</summary>
    protected void AddMapping(string serverKey, string member, bool uploadable) =>
        ServerObjectMappings.Add(GetType(), new(serverKey, member, uploadable));

    /// <summary>Fills the members from a JSON object. If a key is missing or null, its member stays as it is.</summary>
    public void Read(JsonElement source)
    {
        if (source.ValueKind != JsonValueKind.Object) throw new JsonException("It is no object.");
        foreach (var mapping in ServerObjectMappings.Of(GetType()))
            if (source.TryGetProperty(mapping.ServerKey, out var value)) Fill(GetType().GetProperty(mapping.Member)!, value);
    }

    private void Fill(PropertyInfo member, JsonElement value)
    {
        if (value.ValueKind != JsonValueKind.Null) member.SetValue(this, value.Deserialize(member.PropertyType, Format));
    }
}
