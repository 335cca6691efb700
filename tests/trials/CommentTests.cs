/*
 * Reads the repository's C# sources as plain text, and lists each place where a block of /// lines
 * doesn't begin with a tag.
 */
namespace Draskel.Trials.Tests;

public sealed class CommentTests
{
    /// <summary>Editors show summaries when a programmer points at a name, and no other comments.</summary>
    [Fact]
    public void Comments_above_declarations_stand_in_a_summary()
    {
        // Climbs from the test's output folder to the one with the solution file, which has to be
        // somewhere above.
        var project = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(project.FullName, "Draskel.slnx"))) project = project.Parent!;
        var plain = new List<string>();
        foreach (var file in Directory.EnumerateFiles(project.FullName, "*.cs", SearchOption.AllDirectories))
        {
            var name = Path.GetRelativePath(project.FullName, file);
            // The path is relative, so a folder named "bin" above the repository doesn't hide
            // everything.
            if (name.Split(Path.DirectorySeparatorChar).Intersect(["bin", "obj"]).Any()) continue;
            var lines = File.ReadAllLines(file);
            for (var i = 0; i < lines.Length; i++)
            {
                // Only the first line of a block needs the tag, since the following lines continue
                // it.
                var isFirst = IsComment(lines[i]) && (i == 0 || !IsComment(lines[i - 1]));
                if (isFirst && !lines[i].TrimStart().StartsWith("/// <", StringComparison.Ordinal)) plain.Add($"{name}:{i + 1}");
            }
        }

        Assert.True(plain.Count == 0, $"Write \"/// <summary>…</summary>\" here, or editors don't show the comment: {string.Join(", ", plain)}");
    }

    private static bool IsComment(string line) => line.TrimStart().StartsWith("///", StringComparison.Ordinal);
}
