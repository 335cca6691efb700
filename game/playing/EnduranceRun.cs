using Draskel.Engine;
using Draskel.Engine.Display;

namespace Draskel.Client.Playing;

/// <summary>Plays raids on all maps in one process without drawing them, and measures the garbage of each frame and the memory that isn't freed. Fails if the
/// memory has grown by more than a tenth since the fifth raid. "--drawn" draws one frame a second, which uses as much memory as a game in a window.</summary>
internal static class EnduranceRun
{
    private const float Step = 1f / 60, LongestRaid = 60, SecondsOfEnd = 2, LongestWait = 120;
    private const int Settled = 5;
    private const double MostGrowth = 1.1;

    private const int FramesUntilDrawn = 60;

    private static IFrameDisplay? _screen;

    /// <summary>The most memory that the process had in the current raid, in bytes.</summary>
    private static long _mostMemory;

    private static readonly string[] Maps = ["desert", "apo", "rome", "constru", "resi", "scifi"];

    public static int Run(string[] options)
    {
        var raids = SelfPlaySetup.Number(options, "--raids", 60);
        var limit = new TimeLimit(options);
        var played = 0;
        if (options.Contains("--drawn")) _screen = new OffscreenDisplay(1280, 720);
        SelfPlaySetup.Begin("endurance");
        SelfPlaySetup.PrintFaults(LogType.Error);

        var input = new WindowInput();
        var garbage = Maps.ToDictionary(static map => map, static _ => new Garbage());
        var settled = 0L;
        var last = 0L;
        Scenes.Load(GameScenes.Start);
        for (var raid = 1; raid <= raids && !limit.IsOver; raid++)
        {
            var map = Maps[(raid - 1) % Maps.Length];
            Engine.ClientRandom.Seed(raid);
            Play(input, map, garbage[map], limit);
            played++;
            last = GC.GetTotalMemory(forceFullCollection: true);
            if (raid == Settled) settled = last;
            Console.Error.WriteLine($"{raid} {map}: {last / 1e6:0.0} MB in use, "
                + $"{Environment.WorkingSet / 1e6:0} MB of the machine's, at most {_mostMemory / 1e6:0} in the raid");
            _mostMemory = 0;
        }

        foreach (var (map, frames) in garbage)
            if (frames.Count > 0) Console.WriteLine($"{map,-8} {frames}");
        Console.WriteLine($"{played} raids: {settled / 1e6:0.0} MB after {Settled} of them, {last / 1e6:0.0} MB at the end");
        return played <= Settled || last <= settled * MostGrowth ? 0 : 1;
    }

    /// <summary>Plays one raid, from the headquarters until the player is back there.</summary>
    private static void Play(WindowInput input, string map, Garbage garbage, TimeLimit limit)
    {
        var robot = new Robot(input);
        var played = 0f;
        var left = SecondsOfEnd;
        var waited = 0f;
        while (played < LongestRaid && left > 0 && !limit.IsOver)
        {
            Robot.Choose(map);
            robot.Step();
            if (robot.Doing is "extracted" or "dead") left -= Step;
            var isPlaying = Q.IsPlaying;
            var bytes = Frame(input);
            if (isPlaying)
            {
                played += Step;
                waited = 0;
                garbage.Add(bytes);
                limit.Begin();
            }

            if ((waited += Step) > LongestWait) throw new TimeoutException($"No raid on {map} began: {robot.Doing}.");
        }
        input.Keys.Clear();
        input.LeftButton = false;
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        for (waited = 0; !Robot.StandsAtHome; waited += Step)
        {
            if (waited > LongestWait) throw new TimeoutException($"There was no way home from {map}.");
            Frame(input);
        }
    }

    private static long Frame(WindowInput input)
    {
        Scenes.AwaitLoading();
        var isDrawn = Clock.Frame % FramesUntilDrawn == 0;
        FrameOutput.Screen = isDrawn ? _screen : null;
        if (isDrawn) _mostMemory = Math.Max(_mostMemory, Environment.WorkingSet);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Engine.Engine.Frame(input, Step);
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }

    /// <summary>The garbage of all frames on one map. It only counts how many frames left how much garbage: a list of all frames would grow more than anything
    /// it measures.</summary>
    private sealed class Garbage
    {
        private const int Step = 8;

        private readonly int[] _frames = new int[1024];
        private long _sum;

        public int Count { get; private set; }

        public void Add(long bytes)
        {
            _frames[Math.Min(bytes / Step, _frames.Length - 1)]++;
            Count++;
            _sum += bytes;
        }

        public override string ToString()
        {
            var median = 0;
            var passed = _frames[0];
            while (passed * 2 < Count) passed += _frames[++median];
            return $"{median * Step,6} bytes in the median frame, {_sum / Count,6} on average, {100 * _frames[0] / Count} % of the frames leave none";
        }
    }
}
