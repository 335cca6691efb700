using System.Text.Json;
using System.Text.Json.Serialization;
using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>Cleans every text in a message from elsewhere, at whatever depth.</summary>
internal sealed class PlainTextConverter : JsonConverter<string>
{
    /// <summary>At most how many characters a text may have. No unchanged game or server writes longer ones. They are cut, not refused: an honest server may
    /// pass on a text that another player has sent.</summary>
    private const int Longest = 1000;

    public override string Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
    {
        var text = reader.GetString()!;
        return UntrustedText.Plain(text.Length > Longest ? text[..Longest] : text);
    }

    public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) => writer.WriteStringValue(value);
}
