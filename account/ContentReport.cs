namespace Draskel.Accounts;

/// Tells designers what is wrong with their data, each with its place and its cure.
public static class ContentReport
{
    /// The exit code of the program: 0 if all is fine.
    public static int Tell(GameContent content, IEnumerable<ContentProblem> others, string note = "")
    {
        var problems = Sift([.. content.Problems, .. ContentRules.Check(content), .. others]);
        foreach (var problem in problems) Console.WriteLine($"content/{problem}");
        var isCut = problems.Any(static problem => problem.HidesOthers);
        Console.WriteLine($"{content.Readable.All.Count} assets, {problems.Count} {(problems.Count == 1 ? "problem" : "problems")}"
            + $"{(isCut ? "; all else is checked once these files can be read" : note)}");
        return problems.Count == 0 ? 0 : 1;
    }

    /// What can't be read at all stands alone: nearly all else that is told then follows from it.
    public static IReadOnlyList<ContentProblem> Sift(IReadOnlyList<ContentProblem> problems)
    {
        ContentProblem[] first = [.. problems.Where(static problem => problem.HidesOthers).Distinct()];
        return first.Length > 0 ? first : problems;
    }
}
