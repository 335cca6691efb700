using System.Text.Json;

namespace Draskel.Backend;

/// <summary>The arguments of a procedure. If a required one is missing, or one has another type, the whole call is refused as malformed.</summary>
internal readonly struct ProcedureArguments(JsonElement body)
{
    public string Text(string name) =>
        Find(name, JsonValueKind.String).GetString() is { Length: <= 200 } text ? text : throw Refused.Malformed;

    public string TextOr(string name, string otherwise) => body.TryGetProperty(name, out _) ? Text(name) : otherwise;

    public long Number(string name) => Find(name, JsonValueKind.Number).TryGetInt64(out var number) ? number : throw Refused.Malformed;

    private JsonElement Find(string name, JsonValueKind kind)
    {
        if (body.ValueKind == JsonValueKind.Object && body.TryGetProperty(name, out var value) && value.ValueKind == kind) return value;
        throw Refused.Malformed;
    }
}
