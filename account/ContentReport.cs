namespace Draskel.Accounts;

/// Tells designers what is wrong with their data, each with its place and its cure.
public static class ContentReport
{
    /// The exit code of the program: 0 if all is fine.
    public static int Tell(GameContent content, IEnumerable<ContentProblem> others, string note = "")
    {
        ContentProblem[] problems = [.. content.Problems, .. ContentRules.Check(content), .. others];
        foreach (var problem in problems) Console.WriteLine($"content/{problem}");
        foreach (var folder in content.Unread.Where(file => !file.StartsWith("client/", StringComparison.Ordinal)).GroupBy(Path.GetDirectoryName))
            Console.WriteLine($"content/{folder.Key}/ holds {folder.Count()} files that nothing reads.");
        Console.WriteLine($"{content.Readable.All.Count} assets, {problems.Length} problems{note}");
        return problems.Length == 0 ? 0 : 1;
    }
}
