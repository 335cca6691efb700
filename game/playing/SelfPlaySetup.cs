using Draskel.Engine;
using Draskel.Generation;

namespace Draskel.Client.Playing;

/// <summary>What all commands that play by themselves have in common.</summary>
internal static class SelfPlaySetup
{
    /// <summary>Prepares the game for a robot that plays without the lessons. The game saves into a new temporary folder, so that the robot doesn't change a
    /// real player's progress.</summary>
    public static void Begin(string name)
    {
        // Ends the program if the designers' data has mistakes, because the robot would then wait for ever.
        if (!ContentCheck.IsFine()) Environment.Exit(1);
        Files.Folder = Directory.CreateTempSubdirectory($"draskel-{name}-").FullName;
        Robot.SkipLessons();
    }

    /// <summary>The value after an option such as "--seed". Null: there is none.</summary>
    public static string? Option(string[] words, string name) =>
        Array.IndexOf(words, name) is >= 0 and var place && place + 1 < words.Length ? words[place + 1] : null;

    public static int Number(string[] words, string name, int otherwise)
    {
        if (Option(words, name) is not { } text) return otherwise;
        if (!int.TryParse(text, out var number)) Refuse($"{name} {text}: write a whole number.");
        return number;
    }

    /// <summary>Ends the program if there is no such raid, because the robot would then wait for ever.</summary>
    public static void DemandRaid(string id)
    {
        string[] known = [.. GameAssets.All.All.OfType<PlayData>().Select(raid => raid.RaidId)];
        if (!known.Contains(id)) Refuse($"There is no raid \"{id}\". It can be {string.Join(", ", known)}.");
    }

    /// <summary>Ends the program, and says what is wrong with its options.</summary>
    public static void Refuse(string mistake)
    {
        Console.Error.WriteLine(mistake);
        Environment.Exit(1);
    }

    /// <summary>Prints all log entries from now on that are at least as bad as <c>least</c>.</summary>
    public static void PrintFaults(LogType least) => Log.Written.Subscribe(null, line =>
    {
        if (line.Type >= least) Console.Error.WriteLine($"{line.Text}\n{line.Stack}".TrimEnd());
    });
}
