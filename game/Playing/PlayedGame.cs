using Draskel.Engine;
using Draskel.Engine.Display;
using Draskel.Engine.Models;

namespace Draskel.Client.Playing;

/// The game itself, in its window.
static class PlayedGame
{
    /// So long a game may take to end after its window has gone, or it was killed.
    static readonly TimeSpan timeToEnd = TimeSpan.FromSeconds(5);

    static readonly string[] options = ["--seconds", "--picture", "--profile", "--invite", "--server", "--advise", "--friend", "--timed"];

    /// Only options, each with its value. Whoever writes more means another command.
    public static bool Understands(string[] words) =>
        words.Length % 2 == 0 && words.Where(static (_, place) => place % 2 == 0).All(options.Contains);

    public static int Run(string[] words)
    {
        var (seconds, picture, advisedRaid, friend, timed, server) = (float.PositiveInfinity, (string?)null, (string?)null, (string?)null, (string?)null, (Uri?)null);
        for (var i = 0; i + 1 < words.Length; i += 2)
        {
            if (words[i] == "--seconds") seconds = float.Parse(words[i + 1]);
            else if (words[i] == "--picture") picture = words[i + 1];
            else if (words[i] == "--advise") advisedRaid = words[i + 1];
            else if (words[i] == "--friend") friend = words[i + 1];
            else if (words[i] == "--timed") timed = words[i + 1];
            else if (words[i] == "--profile") Files.Folder = Files.Profile(words[i + 1]);
            else if (words[i] == "--invite") Publisher.Services.Link = words[i + 1];
            else if (words[i] == "--server" && (server = Online.BackendSettings.ParseAddress(words[i + 1])) == null)
            {
                Console.Error.WriteLine($"\"{words[i + 1]}\" is no address of a server. Write HOST or HOST:PORT.");
                return 1;
            }
        }

        if (!Still.IsPossible)
        {
            Console.Error.WriteLine("There is no screen to play on.");
            return 1;
        }

        Rehearsal.TellFaults(LogType.Warning);

        // Also a window that only tells it keeps something.
        var locked = Files.FindLocked();
        if (locked != null) Files.Folder = Directory.CreateTempSubdirectory("draskel-").FullName;

        // A double click too many is enough, and whoever saves last would win.
        var link = Publisher.Services.Link;
        var isFirst = locked != null || Files.TryClaim(string.IsNullOrEmpty(link) ? timeToEnd : default);
        if (!isFirst && !string.IsNullOrEmpty(link))
        {
            QZAttribution.Attribution.AttributionService.HandOver(link);
            Console.WriteLine("The game that is running already follows the link.");
            return 0;
        }

        // All this goes on while the window opens. The server may have to start first, and takes longest.
        // Listing the templates reads all designers' data, and whoever needs those waits for them.
        if (isFirst && locked == null) Server.LogIn(server);
        _ = Task.Run(() => Content.Templates);
        _ = Task.Run(() => Catalogues.Models);
        _ = Task.Run(() => GameSettings.Instance);
        _ = Task.Run(CharacterView.ReadAhead);
        Cover.ReadAhead();
        using var window = Window.Kept("Draskel");
        using var speaker = new Loudspeaker("ui.", "");
        LogTolvanhex.Initialize();
        if (locked != null || !isFirst)
        {
            if (locked != null) NoStart.TellLocked(locked);
            else NoStart.TellSecond();
            window.Run(seconds);
            if (picture != null) window.Save(picture);
            return 1;
        }
        Monetization.Init();
        if (NoStart.FindDamage() is { } damage) NoStart.TellDamage(damage);
        else Scenes.Load(GameScenes.Start);
        if (friend != null) window.Hands = new Friend(friend, window, Console.In, Console.Out).Step;
        if (timed != null) window.Hands = new StartWatch(isNew: timed == "new", Console.Out).Step;
        if (advisedRaid != null) Fingers.Stepped.Subscribe(null, new Adviser(advisedRaid, Console.Out).Step);
        window.Run(seconds);
        if (picture != null) window.Save(picture);
        return 0;
    }
}
