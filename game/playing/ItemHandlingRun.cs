using Draskel.Engine;
using Draskel.Engine.Display;

namespace Draskel.Client.Playing;

/// <summary>Lets a robot do all that players do with items (<c>ItemsRobot</c>), by mouse or by touch. It opens no window, and saves a picture of each new
/// moment.</summary>
internal static class ItemHandlingRun
{
    private const float Step = 1f / 60;
    private const int LongestRun = 60 * 60 * 10, PictureFrames = 3;

    public static int Run(string folder, string[] words)
    {
        Directory.CreateDirectory(folder);
        SelfPlaySetup.Begin("errand");

        using var still = new OffscreenDisplay(1280, 720);
        var errand = new ItemsRobot(still.Input, byTouch: words.Contains("touch"));
        var seen = new List<string>();
        var screen = FrameOutput.Screen;
        var limit = new TimeLimit(words);
        Scenes.Load(GameScenes.Start);
        for (var frame = 0; frame < LongestRun && !errand.IsOver && !limit.IsOver; frame++)
        {
            Scenes.AwaitLoading();
            errand.Step();

            // Takes the picture a little later, when flying items have landed.
            var isNew = errand.Doing.Length > 0 && !seen.Contains(errand.Doing) && errand.SecondsAtIt > .6f;
            FrameOutput.Screen = isNew ? screen : null;
            for (var i = 0; i < (isNew ? PictureFrames : 1); i++) still.Frame(Step);
            if (!isNew) continue;
            seen.Add(errand.Doing);
            limit.Begin();
            WalkthroughRun.Save(still, Path.Combine(folder, $"{seen.Count:00} {errand.Doing}.png"));
        }
        var owned = PlayerDataManager.Instance!.Stash.Items.Select(static item => ItemConfigs.ConfigOf(item)!.ItemId);
        Console.WriteLine($"{seen.Count} moments{(errand.IsOver ? "" : ", and no end")}. At home: {string.Join(", ", owned)}");
        return errand.IsOver || limit.IsOver ? 0 : 1;
    }
}
