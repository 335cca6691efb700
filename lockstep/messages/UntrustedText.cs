namespace Draskel.Lockstep;

/// <summary>Makes texts from other machines, which may be anything, safe to show and to log.</summary>
public static class UntrustedText
{
    private const int LongestLine = 200;

    /// <summary>Removes <c>&lt;</c>, with which the interface's formatting tags begin. Every text from another machine that is shown has to go through this, or
    /// be checked with <c>IsPlain</c>.</summary>
    public static string Plain(string text) => text.Replace("<", "", StringComparison.Ordinal);

    public static bool IsPlain(ReadOnlySpan<char> text) => !text.Contains('<');

    /// <summary>Whether the text may stand in the log as it is.</summary>
    public static bool IsLine(string text) => text.Length <= LongestLine && !text.Any(char.IsControl);

    /// <summary>Makes one short line for the log, where the text may neither look like other lines nor push them out.</summary>
    public static string Line(string text)
    {
        var line = string.Concat(text.Take(LongestLine).Select(static letter => char.IsControl(letter) ? ' ' : letter));
        return text.Length > LongestLine ? line + "…" : line;
    }
}
