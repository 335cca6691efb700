using Draskel.Engine;
using Draskel.Engine.Display;
using Draskel.Simulation;

namespace Draskel.Client.Playing;

/// <summary>Plays a raid by itself, and saves 20 pictures of each second of some scenes. A seed gives the same raid until its rules or its map change.</summary>
internal static class FilmRun
{
    /// <summary>The scenes of the README's film: from which second of the raid to which.</summary>
    private const string ReadmeScenes = "31-33.5,9.1-10.7,103-106.2,121.1-124.3,125.9-127.2";
    private const int StepsPerSecond = 60, StepsPerPicture = 3;

    public static int Run(string folder, string[] words)
    {
        var seed = SelfPlaySetup.Number(words, "--seed", 1);
        var scenes = Array.ConvertAll((SelfPlaySetup.Option(words, "--scenes") ?? ReadmeScenes).Split(','), Read);
        Directory.CreateDirectory(folder);
        SelfPlaySetup.Begin("film");
        using var still = new OffscreenDisplay(800, 450);
        var (screen, robot, count) = (FrameOutput.Screen, new Robot(still.Input), 0);

        // Draws the world twice as large and shrinks it, which smooths its edges.
        FrameOutput.Scale = 2;
        Scenes.Load(GameScenes.Start);
        for (var played = 0; played < scenes.Max(static scene => scene.To) * StepsPerSecond;)
        {
            Scenes.AwaitLoading();
            if (played == 0) Engine.ClientRandom.Seed(seed);
            if (Robot.StandsAtHome)
            {
                FriendRobot.Equip();
                PlayerDataManager.Instance!.Belongings.EquipBest(EquipmentSlotType.Weapon, EquipmentSlotType.Armor);
            }
            Robot.Choose("desert");
            robot.Step();
            if (Q.IsPlaying) played++;
            var second = (float)played / StepsPerSecond;
            var scene = played % StepsPerPicture == 0 ? Array.FindIndex(scenes, scene => second > scene.From && second <= scene.To) : -1;
            FrameOutput.Screen = scene < 0 ? null : screen;
            still.Frame(1f / StepsPerSecond);
            if (scene < 0) continue;
            WalkthroughRun.Save(still, Path.Combine(folder, $"{scene + 1:00} {second:000.00}.png"));
            count++;
        }
        Console.WriteLine($"{count} pictures");
        return 0;
    }

    private static (float From, float To) Read(string scene)
    {
        if (scene.Split('-') is [var from, var to] && float.TryParse(from, out var start) && float.TryParse(to, out var end)) return (start, end);
        SelfPlaySetup.Refuse($"\"{scene}\" is no scene. Write from which second to which, like 31-33.5.");
        return default;
    }
}
