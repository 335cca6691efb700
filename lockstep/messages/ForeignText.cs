namespace Draskel.Lockstep;

/// What another machine has written, which may be anything.
public static class ForeignText
{
    private const int LongestLine = 200;

    /// Without anything that the screen would take for a tag. Every reader of texts from elsewhere asks for this.
    public static string Plain(string text) => text.Replace("<", "", StringComparison.Ordinal);

    public static bool IsPlain(ReadOnlySpan<char> text) => !text.Contains('<');

    /// It may stand in the log as it is.
    public static bool IsLine(string text) => text.Length <= LongestLine && !text.Any(char.IsControl);

    /// For the log, where it may neither look like other lines nor push them out.
    public static string Line(string text)
    {
        var line = string.Concat(text.Take(LongestLine).Select(static letter => char.IsControl(letter) ? ' ' : letter));
        return text.Length > LongestLine ? line + "…" : line;
    }
}
