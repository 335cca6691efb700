using System.Globalization;
using Draskel.Engine;
using Draskel.Engine.Display;
using Draskel.Engine.Models;
using QZAttribution.Attribution;

namespace Draskel.Client.Playing;

/// <summary>The game itself, in its window.</summary>
internal static class GameLauncher
{
    /// <summary>How long a game may take to end after its window has closed, or after it was killed.</summary>
    private static readonly TimeSpan TimeToEnd = TimeSpan.FromSeconds(5);

    private static readonly string[] OptionNames = ["--seconds", "--picture", "--profile", "--lessons", "--invite", "--server", "--advise", "--friend", "--timed"];

    /// <summary>Whether <c>words</c> are only options of the game, each with its value. Otherwise, they are another command.</summary>
    public static bool Understands(string[] words) =>
        words.Length % 2 == 0 && words.Where(static (_, place) => place % 2 == 0).All(OptionNames.Contains);

    public static int Run(string[] words)
    {
        if (Read(words) is not { } options) return 1;
        if (!OffscreenDisplay.IsPossible)
        {
            Console.Error.WriteLine(string.IsNullOrEmpty(Environment.GetEnvironmentVariable("WAYLAND_DISPLAY"))
                ? "There is no screen to play on."
                : "The game needs Xwayland, which this desktop doesn't run. Install the package \"xwayland\", and log in again.");
            return 1;
        }

        if (!NativeWindow.HasLibrary)
        {
            NativeWindow.Complain("The game's graphics library doesn't run here. It needs a 64-bit processor by Intel or AMD, or one of Apple's.\n"
                + "Linux must have glibc 2.35 or newer, as Debian 12 and Ubuntu 22.04 do.");
            return 1;
        }

        SelfPlaySetup.PrintFaults(LogType.Warning);

        // If the player's files are locked, a window opens only to say so. Even then, the game saves something, so it gets a temporary folder.
        var locked = Files.FindLocked();
        if (locked != null) Files.Folder = Directory.CreateTempSubdirectory("draskel-").FullName;

        // Finds out whether this profile's game runs already, for example after a double click too many. Otherwise, the game that saves last would overwrite
        // the progress of the other one.
        var link = Publisher.Services.Link;
        var isFirst = locked != null || Files.TryClaim(string.IsNullOrEmpty(link) ? TimeToEnd : default);
        if (!isFirst && !string.IsNullOrEmpty(link))
        {
            QZAttribution.Attribution.AttributionService.HandOver(link);
            Console.WriteLine("The game that is running already follows the link.");
            return 0;
        }

        if (options.Lessons != null) Prefs.Set("avoid_ftue", options.Lessons == "off" ? 1 : 0);

        // A trial's accounts and ratings lie beside its profiles, not among those of this computer's real players.
        if (options.Friend != null || options.Timed != null) Server.ProgramOptions = ["--database", Path.Combine(Files.Folder, "..", "players.db")];

        // Starts slow work on other threads while the window opens. The server takes longest, since it may have to start first. `Content.Templates` reads all
        // designers' data, for which everything else waits.
        if (isFirst && locked == null) Server.LogIn(options.Server);
        _ = Task.Run(() => Content.Templates);
        _ = Task.Run(() => Catalogues.Models);
        _ = Task.Run(() => GameSettings.Instance);
        _ = Task.Run(CharacterView.ReadAhead);
        LoadingCover.ReadAhead();
        using var window = Window.Kept("Draskel");
        using var speaker = new AudioOutput("ui.", "");
        LogTolvanhex.Initialize();
        if (locked != null || !isFirst)
        {
            if (locked != null) StartupError.TellLocked(locked);
            else StartupError.TellSecond();
            window.Run(options.Seconds);
            if (options.Picture != null) window.Save(options.Picture);
            return 1;
        }
        Monetization.Init();
        if (StartupError.FindDamage() is { } damage) StartupError.TellDamage(damage);
        else Scenes.Load(GameScenes.Start);
        if (options.Friend != null) window.Hands = new TogetherPlayer(options.Friend, window, Console.In, Console.Out).Step;
        if (options.Timed != null) window.Hands = new StartupProbe(isNew: options.Timed == "new", Console.Out).Step;
        if (options.AdvisedRaid != null) Fingers.Stepped.Subscribe(null, new RobotInputWriter(options.AdvisedRaid, Console.Out).Step);
        window.Run(options.Seconds);
        if (options.Picture != null) window.Save(options.Picture);
        return 0;
    }

    /// <summary>Reads the options. Null: one of them is wrong, and an error was printed.</summary>
    private static Options? Read(string[] words)
    {
        var options = new Options();
        for (var i = 0; i + 1 < words.Length; i += 2)
        {
            var value = words[i + 1];
            if (words[i] == "--seconds" && float.TryParse(value, CultureInfo.InvariantCulture, out var seconds)) options.Seconds = seconds;
            else if (words[i] == "--seconds")
            {
                NativeWindow.Complain($"--seconds {value}: write a number.");
                return null;
            }
            else if (words[i] == "--picture") options.Picture = value;
            else if (words[i] == "--advise") options.AdvisedRaid = value;
            else if (words[i] == "--friend") options.Friend = value;
            else if (words[i] == "--timed") options.Timed = value;
            else if (words[i] == "--profile") Files.Folder = Files.Profile(value);
            else if (words[i] == "--lessons" && value is "on" or "off") options.Lessons = value;
            else if (words[i] == "--lessons")
            {
                NativeWindow.Complain($"--lessons {value}: write on or off.");
                return null;
            }
            else if (words[i] == "--invite" && AttributionService.Read(value).Parameter.Length > 0) Publisher.Services.Link = value;
            else if (words[i] == "--invite")
            {
                NativeWindow.Complain($"\"{value}\" is no friend's link. Copy all of it, and write it in quotes.");
                return null;
            }
            else if (words[i] == "--server" && (options.Server = Online.BackendSettings.ParseAddress(value)) == null)
            {
                NativeWindow.Complain($"\"{value}\" is no address of a server. Write HOST or HOST:PORT.");
                return null;
            }
        }
        return options;
    }

    private sealed class Options
    {
        public float Seconds { get; set; } = float.PositiveInfinity;
        public string? Picture { get; set; }
        public string? AdvisedRaid { get; set; }
        public string? Friend { get; set; }
        public string? Timed { get; set; }
        public string? Lessons { get; set; }
        public Uri? Server { get; set; }
    }
}
