using System.Diagnostics;
using Draskel.Client.Gallery;
using Draskel.Engine;
using Draskel.Engine.Display;
using Draskel.Simulation;
using Raylib_cs;

namespace Draskel.Client.Playing;

/// <summary>Plays raids by itself until it gets out of one, and saves a picture of each new moment.</summary>
internal static class WalkthroughRun
{
    private const float Step = 1f / 60;
    private const int LongestRun = 60 * 60 * 40, PictureFrames = 3, CountingFrames = 90, MeasuredAfter = 600;

    public static int Run(string folder, string[] words)
    {
        var mode = words.FirstOrDefault() is { } raid && !raid.StartsWith("--") ? raid : "desert_FTUE";
        var limit = new TimeLimit(words);
        Directory.CreateDirectory(folder);
        SelfPlaySetup.Begin("walkthrough");
        SelfPlaySetup.DemandRaid(mode);

        using var still = new OffscreenDisplay(1280, 720);
        var robot = new Robot(still.Input);
        var seen = new HashSet<string>();
        var screen = FrameOutput.Screen;
        var inRaid = 0;
        Scenes.Load(GameScenes.Start);
        for (var frame = 0; frame < LongestRun; frame++)
        {
            Scenes.AwaitLoading();
            Robot.Choose(mode);
            robot.Step();

            if (Q.IsPlaying && ++inRaid == MeasuredAfter) Measure(still, screen!);
            if (Q.IsPlaying) limit.Begin();
            if (limit.IsOver)
            {
                Console.WriteLine($"{seen.Count} moments, {Q.FP.Global.TimeSpentInRaid} s in the raid.");
                return 0;
            }

            // Only frames that are saved are drawn, so the raid runs many times faster than in real time.
            var isNew = robot.Doing.Length > 0 && frame > 120 && !seen.Contains(robot.Doing);
            FrameOutput.Screen = isNew ? screen : null;
            for (var i = 0; i < (isNew ? PictureFrames : 1); i++) still.Frame(Step);
            if (isNew) Save(still, Path.Combine(folder, $"{seen.Count + 1:00} {robot.Doing}.png"));
            if (isNew) seen.Add(robot.Doing);
            if (robot.Doing is not ("extracted" or "dead")) continue;

            // Waits until the numbers on the last screen have counted up.
            FrameOutput.Screen = screen;
            for (var i = 0; i < CountingFrames; i++) still.Frame(Step);
            Save(still, Path.Combine(folder, $"{seen.Count + 1:00} {robot.Doing} at last.png"));
            Console.WriteLine($"{robot.Doing} after {Q.FP.Global.TimeSpentInRaid} s");
            if (robot.Doing == "extracted") return 0;
            MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        }
        Console.WriteLine($"No way out in {LongestRun / 3600} minutes of play.");
        return 1;
    }

    /// <summary>What a frame of this raid costs, with and without its picture.</summary>
    private static void Measure(OffscreenDisplay still, IFrameDisplay screen)
    {
        const int frames = 120;
        still.Input.Keys.Clear();
        FrameOutput.Screen = null;
        var (unseen, garbage) = Time();
        FrameOutput.Screen = screen;
        var (seen, _) = Time();
        Console.WriteLine($"A frame takes {unseen:0.0} ms without its picture and {seen:0.0} ms with it; "
            + $"{garbage:N0} bytes are allocated in the median one. The world takes {still.WorldCount.Draws} draw calls, the interface {still.InterfaceDraws}.");

        (double Milliseconds, long Bytes) Time()
        {
            var start = Stopwatch.GetTimestamp();
            var bytes = new long[frames];
            for (var i = 0; i < frames; i++)
            {
                var before = GC.GetAllocatedBytesForCurrentThread();
                still.Frame(Step);
                bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
            }
            Array.Sort(bytes);
            return (Stopwatch.GetElapsedTime(start).TotalMilliseconds / frames, bytes[frames / 2]);
        }
    }

    public static void Save(OffscreenDisplay still, string file)
    {
        var picture = Snapshot.Read(still.Target);
        Raylib.ExportImage(picture, file);
        Raylib.UnloadImage(picture);
    }
}
