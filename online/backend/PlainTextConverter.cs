using System.Text.Json;
using System.Text.Json.Serialization;
using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>Cleans every text in a message from elsewhere, at whatever depth.</summary>
internal sealed class PlainTextConverter : JsonConverter<string>
{
    /// <summary>At most how many characters a text may have. No game and no server writes so many. Longer
    /// ones are cut, not refused: an honest server may pass on another player's text.</summary>
    private const int Longest = 1000;

    public override string Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
    {
        var text = reader.GetString()!;
        return ForeignText.Plain(text.Length > Longest ? text[..Longest] : text);
    }

    public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) => writer.WriteStringValue(value);
}
