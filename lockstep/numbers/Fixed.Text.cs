namespace Draskel.Lockstep;

// Decimal text, read and written without any floating point.
public readonly partial struct Fixed
{
    // How many digits after the point are read. Five are enough to tell all values apart, and ten still fit into the 64-bit arithmetic.
    private const int MaxFractionDigits = 10;

    /// <summary>Reads a decimal number. Everything below 1/65536 is cut off: "0.1" becomes 6553/65536.</summary>
    public static Fixed Parse(ReadOnlySpan<char> text) =>
        TryParse(text, out var value) ? value : throw new FormatException($"\"{text}\" is no decimal number such as -12.5.");

    public static bool TryParse(ReadOnlySpan<char> text, out Fixed value) => TryParse(text, 0, out value);

    /// <summary>Reads a decimal number and rounds it to the nearest 1/65536. For positions and sizes, which <c>TryParse</c> would shift toward zero.</summary>
    public static bool TryParseNearest(ReadOnlySpan<char> text, out Fixed value) => TryParse(text, 1, out value);

    /// <summary>The shortest decimal text that <c>Parse</c> reads as this very number.</summary>
    public override string ToString()
    {
        var negative = Raw < 0;
        var magnitude = negative ? 0UL - (ulong)Raw : (ulong)Raw;
        var whole = magnitude >> FractionBits;
        var fraction = magnitude & (ulong)(OneRaw - 1);
        var sign = negative ? "-" : "";
        if (fraction == 0) return $"{sign}{whole}";

        for (ulong digits = 1, scale = 10; ; digits++, scale *= 10)
        {
            var candidate = ((fraction * scale) + (ulong)OneRaw - 1) >> FractionBits;
            if ((candidate << FractionBits) / scale == fraction)
                return $"{sign}{whole}.{candidate.ToString().PadLeft((int)digits, '0')}";
        }
    }

    private static bool TryParse(ReadOnlySpan<char> text, int halfSteps, out Fixed value)
    {
        value = default;
        var negative = text is ['-', ..];
        if (negative) text = text[1..];

        var point = text.IndexOf('.');
        var wholeDigits = point < 0 ? text : text[..point];
        var fractionDigits = point < 0 ? default : text[(point + 1)..];
        if (wholeDigits.IsEmpty || (point >= 0 && fractionDigits.IsEmpty)) return false;

        long whole = 0;
        foreach (var digit in wholeDigits)
        {
            if (!char.IsAsciiDigit(digit)) return false;
            whole = whole * 10 + (digit - '0');
            if (whole >= 1L << (63 - FractionBits)) return false;
        }

        long fraction = 0, scale = 1;
        for (var i = 0; i < fractionDigits.Length; i++)
        {
            if (!char.IsAsciiDigit(fractionDigits[i])) return false;
            if (i >= MaxFractionDigits) continue;
            fraction = fraction * 10 + (fractionDigits[i] - '0');
            scale *= 10;
        }

        var raw = whole * OneRaw + (fraction * OneRaw + halfSteps * (scale / 2)) / scale;
        value = new(negative ? -raw : raw);
        return true;
    }
}
