namespace Draskel.Accounts;

/// Converts the raid's fixed-point numbers to `float` and back.
internal static class FixedNumbers
{
    public static float ToFloat(this Fixed value) => value.Raw / (float)Fixed.One.Raw;

    /// Rounds towards zero.
    public static Fixed ToFixed(this float value) => Fixed.FromRaw((long)(value * Fixed.One.Raw));
}
