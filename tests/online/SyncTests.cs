using Draskel.Simulation;
using Draskel.Trials.Cheating;
using Draskel.Trials.Sync;
using Draskel.Trials.Sync.Raids;

using Health = Draskel.Trials.Sync.Health;

namespace Draskel.Online.Tests;

/// <summary>Short trials of raids over simulated connections. <c>headless -- sync</c> plays longer ones.</summary>
public sealed class SyncTests
{
    [Theory]
    [InlineData(2, 0, 0, 0, 0)]
    [InlineData(3, 120, 60, 5, 0)]
    [InlineData(9, 100, 40, 5, 500)]
    [InlineData(3, 25, 5, 0, 1000)]
    [InlineData(3, 100, 40, 5, 3000)]
    public void Peers_on_bad_connections_see_the_same_raid(int peers, int latency, int jitter, int loss, int blackout)
    {
        var trial = Play(peers, 15, new ConnectionQuality(latency, jitter, loss, blackout));
        Assert.InRange(trial.Comparison.Ticks, 840, 900);
        Assert.All(trial.AllPeers, peer =>
        {
            Assert.InRange(peer.Hands.Latest, 0, 5);
            Assert.Empty(peer.Hands.Reports);
            Assert.InRange(peer.Up.SteadyBytes / 15, 1, 4000);
            Assert.InRange(peer.Down.SteadyBytes / 15, 1, 8000);
        });
    }

    /// <summary>The players also send random commands, which must have the same effect on every machine.</summary>
    [Fact]
    public void A_true_raid_is_the_same_for_all()
    {
        var raid = new RaidForSeveral("desert", players: 3, bots: 4, hasNonsense: true);
        Play(raid, 3, 20, new ConnectionQuality(60, 20, 2));
    }

    [Fact]
    public void Whoever_leaves_comes_back_or_joins_late_sees_it_too()
    {
        var chaos = new PlayerChurn(peers: 6, seed: 4);
        var trial = Play(6, 60, new ConnectionQuality(30, 10, 2), chaos);
        Assert.True(chaos.Arrivals > 5);
        Assert.Contains(trial.AllPeers, peer => peer.Hands.Resyncs > 0);
    }

    /// <summary>The player's connection has broken. While he was away, the last other player has gone home.</summary>
    [Theory]
    [InlineData(12)]
    [InlineData(70)]
    public void Whoever_comes_back_to_an_empty_raid_goes_on_with_it(int seconds)
    {
        var raid = new RaidForSeveral("desert", players: 2, bots: 4, hasNonsense: false);
        var trial = new Trial(new TrialSettings(raid, 2, new ConnectionQuality(30, 10, 1), TimeSpan.Zero, Seed: 3));
        trial.Gather();
        Run(seconds);
        var (stays, breaks) = (trial.Peers[1], trial.Peers[0]);
        trial.Cut(breaks);
        Run(6);
        var last = stays.Session.Game!.Verified.Number;
        trial.Leave(stays);
        Run(30);

        trial.Join(0);
        Run(5);
        var back = trial.Peers.Single();
        Assert.Null(trial.Comparison.FirstDifference);
        Assert.InRange(back.Session.Game!.Verified.Number, last + 240, last + 310);
        Assert.True(back.Session.Game.Verified.IsPresent(0));
        Assert.Equal(1, back.Hands.Resyncs);
        Assert.False(back.IsKicked);
        trial.End();

        void Run(int length) => trial.RunUntil(trial.Now + TimeSpan.FromSeconds(length));
    }

    /// <summary>Only a dead rival is left, who watches. If the raid went on for him, the absent player's character would stand there for everybody to
    /// hit.</summary>
    [Fact]
    public void The_last_ones_raid_stands_still_while_his_connection_is_broken_though_a_dead_rival_is_there()
    {
        var raid = new RaidForSeveral("desert", players: 2, bots: 4, hasNonsense: false);
        var trial = new Trial(new TrialSettings(raid, 2, new ConnectionQuality(30, 10, 1), TimeSpan.Zero, Seed: 3));
        trial.Gather();
        Run(12);
        StrikeRival();
        Run(1);   // the first strike only brings him down
        StrikeRival();
        Run(2);

        trial.Cut(trial.Peers[0]);
        var rival = trial.Peers.Single().Session.Game!.Verified;
        Run(6);
        var stopped = rival.Number;
        Run(30);
        Assert.Equal(stopped, rival.Number);
        trial.End();

        void Run(int length) => trial.RunUntil(trial.Now + TimeSpan.FromSeconds(length));

        void StrikeRival()
        {
            var frame = trial.Truth;
            var victim = EntityHandle.None;
            foreach (var character in frame.Each<PlayerLink>()) victim = frame.Ref<PlayerLink>(character).Player.Slot == 1 ? character : victim;
            frame.Signals.OnDamage(new DamageInfo { Target = victim, Value = 10_000, IsDirectDamage = true });
        }
    }

    /// <summary>Both players lose their connections at the same moment, as when they live in one house.</summary>
    [Fact]
    public void Two_who_lose_their_connections_together_meet_in_the_same_raid_again()
    {
        var trial = new Trial(new TrialSettings(new TrialRaid(), 2, new ConnectionQuality(30, 10, 1), TimeSpan.Zero, Seed: 3));
        trial.Gather();
        Run(70);
        foreach (var peer in trial.Peers.ToArray()) trial.Cut(peer);
        Run(20);
        trial.Join(0);
        Run(3);
        trial.Join(1);
        Run(40);
        Assert.Null(trial.Comparison.FirstDifference);
        Assert.All(trial.Peers, static peer => Assert.InRange(peer.Session.Game!.Verified.Number, (70 + 43) * 60, (70 + 5 + 43) * 60));
        Assert.All(trial.Peers, static peer => Assert.True(peer.Session.Game!.Verified is var frame && frame.IsPresent(0) && frame.IsPresent(1)));
        Assert.Equal(4, trial.AllPeers.Count);
        trial.End();

        void Run(int length) => trial.RunUntil(trial.Now + TimeSpan.FromSeconds(length));
    }

    /// <summary>While the machine hung, the relay went on. If the session took the missed ticks for ticks to predict, all that the player does would count a second
    /// late.</summary>
    [Fact]
    public void A_machine_that_has_hung_for_a_second_predicts_as_far_as_before()
    {
        var trial = new Trial(new TrialSettings(new TrialRaid(), 2, new ConnectionQuality(30, 10, 1), TimeSpan.Zero, Seed: 3));
        trial.Gather();
        trial.RunUntil(TimeSpan.FromSeconds(10));
        trial.Peers[0].StandStill(TimeSpan.FromSeconds(1));
        trial.RunUntil(TimeSpan.FromSeconds(11.5));
        var raid = trial.Peers[0].Session.Game!;
        Assert.InRange(raid.Predicted.Number - raid.Verified.Number, 1, 12);
        trial.End();
    }

    /// <summary>A short trial with a changed client. <c>headless -- cheat</c> plays more of them.</summary>
    [Fact]
    public void A_changed_client_among_rivals_changes_nobody_elses_raid()
    {
        var trial = new RivalCheatTrial(seed: 2);
        trial.Run(raids: 1);
        Assert.Empty(trial.Harm);
    }

    [Fact]
    public void A_flipped_bit_is_noticed_named_and_mended()
    {
        var flips = new FlippedBits(count: 3, seed: 2);
        var trial = Play(3, 30, new ConnectionQuality(30, 10, 1), flips);
        Assert.Equal(3, flips.Damages.Count());
        Assert.Empty(flips.Complaints(trial));
        Assert.All(flips.Damages, damage => Assert.Contains($"Health #{damage.Entity.Index}   MaxValue   ", damage.Report));
    }

    /// <summary>In these trials nothing happens that could be checked. They have to say so, or they would pass.</summary>
    [Fact]
    public void A_trial_says_when_it_has_seen_nothing()
    {
        var flips = new FlippedBits(count: 1, seed: 2);
        Assert.Single(flips.Complaints(Play(3, 5, new ConnectionQuality(30, 10, 1), flips)));
        Assert.Equal(0, Play(1, 5, new ConnectionQuality(30, 10, 1)).Comparison.Compared);
    }

    [Fact]
    public void Ticks_that_are_stepped_again_give_the_same_frames()
    {
        var check = new RollbackCheck(12);
        var raid = new TrialRaid();
        var session = new LocalSession(new SessionArguments
        {
            Definition = raid.Definition,
            Config = raid.CreateConfig(5),
            Assets = raid.Assets,
            Callbacks = new SeededInput(raid.CreatePlayer(5), 5),
            Recorder = check,
        });
        session.Step(600);
        Assert.Null(check.FirstDifference);
        Assert.Equal(600, check.Ticks);
    }

    [Fact]
    public void A_system_that_remembers_something_is_found_and_its_field_named()
    {
        var raid = new TrialRaid(() => [new Remembering()]);
        var trial = new Trial(new TrialSettings(raid, 3, new ConnectionQuality(30, 10, 1), TimeSpan.FromMinutes(1), Seed: 3));
        trial.Run();
        Assert.Matches(@"^tick \d+   Health #\d+   CurrentValue   \S+ \| \S+$", trial.Comparison.FirstDifference);
        Assert.InRange(trial.Comparison.Ticks, 1, 1000);
    }

    private static Trial Play(int peers, int seconds, ConnectionQuality quality, params IMishap[] mishaps) =>
        Play(new TrialRaid(), peers, seconds, quality, mishaps);

    private static Trial Play(ITrialRaid raid, int peers, int seconds, ConnectionQuality quality, params IMishap[] mishaps)
    {
        var trial = new Trial(new TrialSettings(raid, peers, quality, TimeSpan.FromSeconds(seconds), Seed: 3), mishaps);
        trial.Run();
        Assert.Null(trial.Comparison.FirstDifference);
        Assert.DoesNotContain(trial.AllPeers, peer => peer.IsKicked);
        Assert.True(trial.IsFluent, $"Somebody stood still for {trial.FurthestBehind}.");
        return trial;
    }

    private sealed class Remembering : TickSystem
    {
        private int _updates;

        public override void Update(Frame frame)
        {
            if (++_updates % 500 != 0) return;
            foreach (var entity in frame.Each<Health>()) frame.Ref<Health>(entity).CurrentValue += 1;
        }
    }
}
