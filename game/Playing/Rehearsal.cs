using Draskel.Engine;

namespace Draskel.Client.Playing;

/// What all games that play by themselves begin with.
static class Rehearsal
{
    /// Nobody's progress is touched: the player, who knows the game, has a folder of his own.
    public static void Begin(string name)
    {
        // With broken data the player would wait for ever.
        if (!Check.IsFine()) Environment.Exit(1);
        Files.Folder = Directory.CreateTempSubdirectory($"draskel-{name}-").FullName;
        Robot.SkipLessons();
    }

    /// What stands behind "--seed" and the like.
    public static string? Option(string[] words, string name) =>
        Array.IndexOf(words, name) is >= 0 and var place && place + 1 < words.Length ? words[place + 1] : null;

    public static int Number(string[] words, string name, int otherwise) => Option(words, name) is { } number ? int.Parse(number) : otherwise;

    /// What is as bad as this, or worse, for whoever looks on in a terminal.
    public static void TellFaults(LogType least) => Log.Written.Subscribe(null, line =>
    {
        if (line.Type >= least) Console.Error.WriteLine($"{line.Text}\n{line.Stack}".TrimEnd());
    });
}
