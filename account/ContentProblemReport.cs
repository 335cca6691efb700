namespace Draskel.Accounts;

/// <summary>Shows designers the mistakes in their data, and where they are.</summary>
public static class ContentProblemReport
{
    /// <summary>Prints the problems that <c>Sift</c> leaves. Returns the program's exit code: 0 if there are none.</summary>
    public static int Print(GameContent content, IEnumerable<ContentProblem> others, string note = "")
    {
        var problems = Sift([.. content.Problems, .. ContentRules.Check(content), .. others]);
        foreach (var problem in problems) Console.WriteLine($"content/{problem}");
        var isCut = !content.IsChecked || problems.Any(static problem => problem.HidesOthers);
        Console.WriteLine($"{content.Readable.All.Count} assets, {problems.Count} {(problems.Count == 1 ? "problem" : "problems")}"
            + $"{(isCut ? "; all else is checked once this is mended" : note)}");
        return problems.Count == 0 ? 0 : 1;
    }

    /// <summary>If some files can't be read, only they are reported: nearly all other problems follow from them.</summary>
    public static IReadOnlyList<ContentProblem> Sift(IReadOnlyList<ContentProblem> problems)
    {
        ContentProblem[] first = [.. problems.Where(static problem => problem.HidesOthers).Distinct()];
        return first.Length > 0 ? first : problems;
    }
}
