using Draskel.Client.Gallery.Samples;
using Draskel.Engine;
using Draskel.Engine.Display;

namespace Draskel.Client.Playing;

/// <summary>Plays the script of a <c>Showground</c> to its end, and draws only the frames that the script asks for.</summary>
internal static class SceneScriptRun
{
    private const int LongestRun = 60 * 60 * 10;

    public static int Run(string name, string folder, string[] words)
    {
        Directory.CreateDirectory(folder);
        using var still = new OffscreenDisplay(1280, 720);
        var screen = FrameOutput.Screen;
        var count = 0;
        string? wanted = null;
        var limit = new TimeLimit(words);
        SelfPlaySetup.PrintFaults(LogType.Warning);
        Showground.Moment.Subscribe(null, moment =>
        {
            wanted = moment;
            FrameOutput.Screen = screen;
        });
        Scenes.Load($"look/{name}");
        for (var frame = 0; frame < LongestRun && !limit.IsOver && Scenes.Find<Showground>() is not { IsOver: true }; frame++)
        {
            FrameOutput.Screen = null;
            still.Frame();
            if (wanted == null) continue;
            WalkthroughRun.Save(still, Path.Combine(folder, $"{++count:00} {wanted}.png"));
            wanted = null;
            limit.Begin();
        }
        Console.WriteLine($"{count} pictures");
        return count > 0 ? 0 : 1;
    }
}
