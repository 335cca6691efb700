using System.Diagnostics;
using Draskel.Client.Gallery;
using Draskel.Engine;
using Draskel.Engine.Display;

namespace Draskel.Client.Playing;

/// <summary>Measures how long screens take to open. It opens each screen that fills the window, and later opens it again. Both times it prints how long the
/// slowest frame took, drawn as on a machine without a graphics card. Screens that can't be closed are left out.</summary>
internal static class ScreenOpeningTimes
{
    private const int UntilCalm = 120, Frames = 15;

    /// <summary><c>words</c>: the options. The first word may be a part of a screen's name instead. Then only screens with this part in their names are
    /// opened.</summary>
    public static int Run(string[] words)
    {
        var name = words.FirstOrDefault() is { } part && !part.StartsWith("--") ? part : "";
        var limit = new TimeLimit(words);
        FrameOutput.Quality = Engine.Rendering.Quality.Cheap;
        using var still = new OffscreenDisplay((int)DrawTimeMeasurement.Size.X, (int)DrawTimeMeasurement.Size.Y);
        Scenes.Load("look/headquarters");
        while (!IsAtHome()) Pass(still, 1);

        // Draws some frames first, since everything is slow when it is drawn for the first time.
        Draw(still, Frames);
        Console.WriteLine($"{"slowest frame, ms (CPU)",-28} {"before",12} {"first time",12} {"again",12}");
        var screens = Scenes.FindAll<UIScreen>(inactive: true).Where(static screen => screen is { FillsWindow: true, CanClose: true });
        foreach (var screen in screens)
        {
            if (limit.IsOver || !screen.GetType().Name.Contains(name, StringComparison.OrdinalIgnoreCase)) continue;
            Pass(still, UntilCalm);
            var before = Slowest(still);
            var first = Open(still, screen);
            var again = Open(still, screen);
            Console.WriteLine($"{screen.GetType().Name,-28} {before,12} {first,12} {again,12}");
            limit.Begin();
        }
        return 0;

        static bool IsAtHome() =>
            UIManager.Instance is { LoadingScreen.Active: false, IsCovered: false } && Q.IsRunning && Q.FP.Exists(Q.Me);
    }

    private static Cost Open(OffscreenDisplay still, UIScreen screen)
    {
        var cost = Slowest(still, screen.Show);
        screen.Hide();
        Pass(still, UntilCalm);
        return cost;
    }

    /// <summary>Measures the slowest of the next frames. <c>begin</c>: is called in the first one, and is part of its time.</summary>
    private static Cost Slowest(OffscreenDisplay still, Action? begin = null)
    {
        var slowest = default(Cost);
        for (var frame = 0; frame < Frames; frame++)
        {
            var start = Stopwatch.GetTimestamp();
            var worked = Environment.CpuUsage.TotalTime;
            if (frame == 0) begin?.Invoke();
            still.Frame();
            DrawTimeMeasurement.WaitUntilDrawn(still.Target);
            var cost = new Cost(Stopwatch.GetElapsedTime(start), Environment.CpuUsage.TotalTime - worked);
            if (cost.Worked > slowest.Worked) slowest = cost;
        }
        return slowest;
    }

    /// <summary>Lets frames pass without drawing them, which would take most of the time.</summary>
    private static void Pass(OffscreenDisplay still, int frames)
    {
        FrameOutput.Screen = null;
        Draw(still, frames);
        FrameOutput.Screen = still;
    }

    private static void Draw(OffscreenDisplay still, int frames)
    {
        for (var frame = 0; frame < frames; frame++)
        {
            Scenes.AwaitLoading();
            still.Frame();
        }
    }

    /// <summary>What a frame costs. <c>Worked</c>: the time of all processors together. On a busy computer, it says more than <c>Passed</c>.</summary>
    private readonly record struct Cost(TimeSpan Passed, TimeSpan Worked)
    {
        public override string ToString() => $"{Passed.TotalMilliseconds:F0} ({Worked.TotalMilliseconds:F0})";
    }
}
