using System.Text.Json;
using System.Text.Json.Serialization;
using Draskel.Lockstep;

namespace Draskel.Online;

/// Every text in a message from elsewhere, at whatever depth.
internal sealed class PlainTextConverter : JsonConverter<string>
{
    /// No game and no server writes so much. Cut, not refused: it may be another player's words that an honest server passes on.
    private const int Longest = 1000;

    public override string Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
    {
        var text = reader.GetString()!;
        return ForeignText.Plain(text.Length > Longest ? text[..Longest] : text);
    }

    public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) => writer.WriteStringValue(value);
}
