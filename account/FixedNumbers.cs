namespace Draskel.Accounts;

/// The raid's numbers outside of it.
internal static class FixedNumbers
{
    public static float ToFloat(this Fixed value) => value.Raw / (float)Fixed.One.Raw;

    /// Cut off towards zero.
    public static Fixed ToFixed(this float value) => Fixed.FromRaw((long)(value * Fixed.One.Raw));
}
