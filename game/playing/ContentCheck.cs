namespace Draskel.Client.Playing;

/// <summary>Reads all designers' data, and reports every mistake with its place and its cure. It needs no window.</summary>
internal static class ContentCheck
{
    /// <summary>Returns the exit code of the program.</summary>
    public static int Run()
    {
        var content = RuleContext.ReadContent();
        return ContentProblemReport.Print(content, new ClientContent(content).Check());
    }

    /// <summary>Whether the data has no mistakes. If it has some, they are printed.</summary>
    public static bool IsFine()
    {
        var content = RuleContext.ReadContent();
        var others = new ClientContent(content).Check();
        return content.Problems.Count + ContentRules.Check(content).Count + others.Count == 0 || ContentProblemReport.Print(content, others) == 0;
    }
}
