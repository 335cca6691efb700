/*
 * Wraps a BigInteger so that JSON stores it as a string of digits, which the converter writes and
 * parses in the invariant culture, whatever the player's language.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Draskel.Client;

/// <summary>A number of any length that is stored as text.</summary>
[JsonConverter(typeof(SerializableBigIntegerConverter))]
public sealed record SerializableBigInteger(BigInteger BigInteger);

internal sealed class SerializableBigIntegerConverter : JsonConverter<SerializableBigInteger>
{
    public override SerializableBigInteger Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
    {
        var text = reader.GetString();
        // A sign and surrounding spaces are accepted. Text such as "12x" is logged and becomes 0,
        // so one bad number doesn't stop the rest from loading.
        if (BigInteger.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value)) return new(value);
        Log.Error($"Could not parse value '{text}' into big integer. Set to zero");
        return new(BigInteger.Zero);
    }

    /// <summary>
    /// Written as a string, because many JSON readers lose digits of numbers beyond 2 to the power
    /// of 53. Read expects a string in turn: GetString throws on a bare number.
    /// </summary>
    public override void Write(Utf8JsonWriter writer, SerializableBigInteger value, JsonSerializerOptions options) =>
        writer.WriteStringValue(value.BigInteger.ToString(CultureInfo.InvariantCulture));
}
