using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Draskel.Online;

/// <summary>What squad members write to each other: a record's public fields in their order, without those that are null.</summary>
public static class PartyBody
{
    private static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Converters = { new DecimalPointConverter(), new PlainTextConverter() },
    };

    public static string Write<T>(T body) => JsonSerializer.Serialize(body, Options);

    public static T Read<T>(ReadOnlySpan<byte> data) =>
        JsonSerializer.Deserialize<T>(data, Options) ?? throw new JsonException("The body is empty.");

    /// <summary>Writes fractions with a decimal point, even if they are whole numbers, and never with an exponent. Limits them when it reads them: all are
    /// seconds, and none is near the limit.</summary>
    private sealed class DecimalPointConverter : JsonConverter<float>
    {
        private const float Most = 1_000_000;

        public override float Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            Math.Clamp(reader.GetSingle(), -Most, Most);

        public override void Write(Utf8JsonWriter writer, float value, JsonSerializerOptions options) =>
            writer.WriteRawValue(value.ToString("0.0######", CultureInfo.InvariantCulture));
    }
}
