namespace Draskel.Client.Playing;

/// Reads all designers' data, and reports every mistake with its place and its cure. It needs no window.
static class Check
{
    /// Returns the exit code of the program.
    public static int Run()
    {
        var content = RuleContext.ReadContent();
        return ContentReport.Print(content, new ClientContent(content).Check());
    }

    /// Whether the data has no mistakes. Prints nothing then.
    public static bool IsFine()
    {
        var content = RuleContext.ReadContent();
        var others = new ClientContent(content).Check();
        return content.Problems.Count + ContentRules.Check(content).Count + others.Count == 0 || ContentReport.Print(content, others) == 0;
    }
}
