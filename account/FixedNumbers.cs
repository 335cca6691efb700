namespace Draskel.Accounts;

/// <summary>Converts the raid's fixed-point numbers to <c>float</c> and back.</summary>
internal static class FixedNumbers
{
    public static float ToFloat(this Fixed value) => value.Raw / (float)Fixed.One.Raw;

    /// <summary>Converts to a fixed-point number, rounded towards zero.</summary>
    public static Fixed ToFixed(this float value) => Fixed.FromRaw((long)(value * Fixed.One.Raw));
}
