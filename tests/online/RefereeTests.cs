using System.Runtime.InteropServices;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Sync;
using Draskel.Trials.Sync.Raids;

namespace Draskel.Online.Tests;

/// <summary>The relay steps the raid itself, so it knows which machine's frame is right.</summary>
public sealed class RefereeTests : IDisposable
{
    private readonly Trial _trial = new(new TrialSettings(
        new RaidForSeveral("desert", players: 3, bots: 4, hasNonsense: false), 3, new ConnectionQuality(40, 10, 1), TimeSpan.Zero, Seed: 3, AreRivals: true));

    public RefereeTests() => _trial.Gather();

    public void Dispose() => _trial.End();

    [Fact]
    public void Whoever_has_another_raid_gets_the_true_one_and_whoever_comes_back_too()
    {
        Run(20);
        var wrong = _trial.Peers[0];
        wrong.IsDamaged = true;
        var frame = wrong.Session.Game!.Verified;
        foreach (var entity in frame.Each<Simulation.Health>()) frame.Ref<Simulation.Health>(entity).MaxValue += 1;
        Run(2);
        Assert.Equal(1, wrong.Hands.Resyncs);
        Assert.True(wrong.IsRight);
        wrong.IsDamaged = false;

        _trial.Cut(_trial.Peers[2]);
        Run(60);
        _trial.Join(seat: 2);
        Run(2);
        var back = _trial.Peers[^1];
        Assert.True(back.IsEstablished);
        Assert.InRange(_trial.Peers[0].Session.Game!.Verified.Number - back.Session.Game!.Verified.Number, -20, 20);
        Assert.True(back.Session.Game.Verified.IsPresent(2));
        Assert.Null(_trial.Comparison.FirstDifference);
    }

    /// <summary>Two machines disagree, and no third one is there to outvote either. The relay's own simulation says which of them is right.</summary>
    [Fact]
    public void Of_two_the_wrong_one_is_set_right_and_the_raid_goes_on()
    {
        Run(70);
        _trial.Leave(_trial.Peers[2]);
        Run(1);
        var wrong = _trial.Peers[0];
        wrong.IsDamaged = true;
        var frame = wrong.Session.Game!.Verified;
        foreach (var entity in frame.Each<Simulation.Health>()) frame.Ref<Simulation.Health>(entity).MaxValue += 1;
        Run(2);
        Assert.True(wrong.IsRight);
        wrong.IsDamaged = false;
        Assert.All(_trial.Peers, static peer => Assert.True(peer.IsEstablished));
    }

    /// <summary>What differs is only reported to engineers. The game mustn't end because a damaged frame can't be reported.</summary>
    [Fact]
    public void Whoever_has_a_frame_that_cant_be_read_gets_the_true_one()
    {
        Run(12);
        var wrong = _trial.Peers[0];
        wrong.IsDamaged = true;
        var frame = wrong.Session.Game!.Verified;
        foreach (var character in frame.Each<PlayerLink>())
            MemoryMarshal.AsBytes(new Span<QString64>(ref frame.Ref<PlayerLink>(character).Username))[1] = byte.MaxValue;
        Run(2);
        Assert.True(wrong.IsRight);
        Assert.Contains("can't be read", Assert.Single(wrong.Hands.Reports));
    }

    private void Run(int seconds) => _trial.RunUntil(_trial.Now + TimeSpan.FromSeconds(seconds));
}
