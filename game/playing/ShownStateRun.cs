using Draskel.Engine;
using Draskel.Trials.Sync;
using Draskel.Trials.Sync.Raids;

namespace Draskel.Client.Playing;

/// <summary>Plays raids with one real client, which draws nothing, and several headless ones, all on bad connections. The last line is JSON: for how many
/// seconds a wrong state was shown at most, how many counts were wrong, and how many events were reported twice.</summary>
internal static class ShownStateRun
{
    private const int Peers = 4, Bots = 3;
    private const float Step = 1f / 60, LongestRaid = 150, SecondsOfEnd = 1;

    /// <summary>How long a raid may take to begin, in simulated time.</summary>
    private static readonly TimeSpan LongestWait = TimeSpan.FromMinutes(2);

    private static readonly ConnectionQuality Quality = new(Latency: 120, Jitter: 40, Loss: 4);

    public static int Run(string[] options)
    {
        var raids = SelfPlaySetup.Number(options, "--raids", 6);
        var seed = SelfPlaySetup.Number(options, "--seed", 1);
        var mode = SelfPlaySetup.Option(options, "--mode") ?? "desert";
        var limit = new TimeLimit(options);
        var played = 0;
        SelfPlaySetup.Begin("told");
        SelfPlaySetup.DemandRaid(mode);
        SelfPlaySetup.PrintFaults(LogType.Error);
        var input = new WindowInput();
        var states = new DisplayedStateCheck();
        var counts = new EventCountCheck();
        Scenes.Load(GameScenes.Start);
        for (var raid = 0; raid < raids && !limit.IsOver; raid++)
        {
            Until(input, static () => Robot.StandsAtHome);
            Engine.ClientRandom.Seed(seed + raid);
            SocialManager.Instance!.Choice.SelectRaid(mode);
            var players = new RaidForSeveral(mode, Peers + 1, Bots, hasNonsense: false);
            var trial = new Trial(new(players, Peers, Quality, TimeSpan.FromMinutes(10), seed + raid));
            trial.Gather();
            var own = trial.Invite(Peers);
            MultiplayerManager.Instance!.ConnectToSessionGame(own, Peers + 1);
            var robot = new Robot(input);
            var now = TimeSpan.Zero;
            var spent = 0f;
            var left = SecondsOfEnd;
            while (spent < LongestRaid && left > 0 && !limit.IsOver)
            {
                if (spent == 0 && now > LongestWait) throw new TimeoutException($"Raid {raid + 1} never began.");
                if (Q.IsPlaying)
                {
                    limit.Begin();
                    robot.Step();
                    spent += Step;
                }
                if (robot.Doing is "extracted" or "dead") left -= Step;
                own.Up.Now = now;
                Frame(input);
                own.DropRead();
                now += TimeSpan.FromSeconds(Step);
                trial.RunUntil(now);
                counts.Listen(trial);
                states.Compare(Step);
            }

            // Lets the headless clients go on until the first of them has reached the real client's last tick. The events of this first one are compared with
            // those of the real client.
            var last = Q.FV.Number;
            while (trial.Peers.Count > 0 && trial.Peers[0].Session.Game!.Verified.Number < last)
                trial.RunUntil(now += TimeSpan.FromSeconds(Step));
            counts.Close(last);
            Console.Error.WriteLine($"Raid {raid + 1}: {robot.Doing} after {spent:0} s; {states.MostTicksPredicted} ticks guessed at once; "
                + $"{states.WrongForAMoment} of {states.Compared} states wrong, {states.Worst}; {counts.Report}");
            trial.End();
            played++;
            input.Keys.Clear();
            MultiplayerManager.Instance.DisconnectAndReturnToLobby();
        }
        Console.WriteLine($$"""
            {"raids":{{played}},"longestWrongState":{{states.Longest:0.0#}},"wrongCounts":{{counts.Wrong}},"toldTwice":{{counts.CountedTwice}}}
            """);
        return states.Longest <= .5f && counts.Wrong + counts.CountedTwice == 0 ? 0 : 1;
    }

    private static void Until(WindowInput input, Func<bool> happened)
    {
        for (var frame = 0; !happened(); frame++)
        {
            if (frame > 60 * 60) throw new TimeoutException("The headquarters never came.");
            Frame(input);
        }
    }

    private static void Frame(WindowInput input)
    {
        Scenes.AwaitLoading();
        Engine.Engine.Frame(input, Step);
    }
}
