using System.Text.Json;
using System.Text.Json.Serialization;
using Draskel.Lockstep;

namespace Draskel.Online;

/// Every text in a message from elsewhere, at whatever depth.
internal sealed class PlainTexts : JsonConverter<string>
{
    public override string Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => ForeignText.Plain(reader.GetString()!);

    public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) => writer.WriteStringValue(value);
}
