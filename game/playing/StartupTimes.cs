using System.Diagnostics;
using System.Numerics;
using Draskel.Engine;
using Draskel.Lockstep;

namespace Draskel.Client.Playing;

/// <summary>Starts the real game several times, and prints how long each part took to appear. The best of all starts counts: other programs use the machine, too.</summary>
internal static class StartupTimes
{
    private const int Usually = 5;

    public static int Run(string[] options)
    {
        var starts = SelfPlaySetup.Number(options, "--starts", Usually);
        var limit = new TimeLimit(options);
        foreach (var (who, isNew) in new[] { ("who has played before", false), ("a new player", true) })
        {
            var best = new Dictionary<string, (double Passed, double Worked)>();
            for (var start = 0; start < starts && (start == 0 || !limit.IsOver); start++)
                foreach (var (moment, passed, worked) in Time(isNew))
                {
                    limit.Begin();
                    var (least, leastWork) = best.GetValueOrDefault(moment, (double.MaxValue, double.MaxValue));
                    best[moment] = (Math.Min(passed, least), Math.Min(worked, leastWork));
                }
            Console.WriteLine(who);
            foreach (var (moment, (passed, worked)) in best) Console.WriteLine($"  {moment,-28} {passed,6:0.00} s {worked,6:0.00} s of work");
        }
        return 0;
    }

    private static List<(string Moment, double Passed, double Worked)> Time(bool isNew)
    {
        var home = Directory.CreateTempSubdirectory("draskel-starts-").FullName;
        var moments = new List<(string, double, double)>();
        var server = $"ws://127.0.0.1:{TwoPlayerRun.FreePort()}";
        var profile = Path.Combine(home, "player");
        var start = new ProcessStartInfo(TwoPlayerRun.Program, ["--profile", profile, "--server", server, "--timed", isNew ? "new" : "known"])
        {
            RedirectStandardOutput = true,
        };
        var clock = Stopwatch.StartNew();
        using var game = Process.Start(start)!;
        while (game.StandardOutput.ReadLine() is { } line)
            if (line.Split('\t') is [var moment, var worked]) moments.Add((moment, clock.Elapsed.TotalSeconds, double.Parse(worked)));
        game.WaitForExit();

        // Deletes the temporary folder if possible. The game's server keeps running for a while, and may still write there.
        try { Directory.Delete(home, recursive: true); }
        catch (IOException) { }
        return moments;
    }
}

/// <summary>Runs in the started game: reports what appears for the first time, walks as soon as a player would, and ends the program.</summary>
internal sealed class StartupProbe
{
    private const float FurthestSway = .1f;

    private readonly HashSet<string> _reported = [];
    private readonly TextWriter _news;
    private Vector3? _stoodAt;

    public StartupProbe(bool isNew, TextWriter news)
    {
        _news = news;
        Prefs.Set("avoid_ftue", isNew ? 0 : 1);
    }

    public void Step(WindowInput input)
    {
        if (Clock.Frame > 0) Report("first picture");

        // On a very busy machine the game's server starts too late, and the game asks. A player would press "Try Again".
        if (UIManager.Instance.OrNone()?.GetScreen<DialogScreen>() is { IsOpen: true } && Clock.Frame % 60 == 0) input.Keys.Add(Key.F);
        if (GameManager.Instance is not { LocalView: not null } || !Q.IsRunning || !Q.FP.TryGet(Q.Me, out Transform3D place)) return;
        Report(GameManager.IsAtHome ? "headquarters" : "first raid");
        if (UIManager.Instance!.LoadingScreen.Active) return;

        Report("nothing lies over it");
        input.Keys.Add(Key.W);
        var at = place.Position.ToVector();
        _stoodAt ??= at;
        if (Vector3.Distance(at, _stoodAt.Value) < FurthestSway) return;
        Report("a character that obeys");
        Environment.Exit(0);
    }

    private void Report(string moment)
    {
        if (_reported.Add(moment)) _news.WriteLine($"{moment}\t{Environment.CpuUsage.TotalTime.TotalSeconds}");
    }
}
