using Draskel.Trials.Sync;

namespace Draskel.Trials.Cheating;

/// <summary>Raids between rivals, one of whom has a changed client: he changes the raid on his own machine, or sends its checksums too late or never. His
/// rivals must never see his changes, and only he may lose by them.</summary>
public sealed class RivalCheatTrial(int seed)
{
    /// <summary>The maximum health that the cheat gives to all players and some creatures. No honest raid has this value.</summary>
    private const int Strength = 77_777;

    /// <summary>How long after the raid's start other players can still join it.</summary>
    private const int SecondsToJoin = 60;

    private static readonly ConnectionQuality GoodQuality = new(40, 10, 1);
    private static readonly ConnectionQuality BadQuality = new(150, 40, 4);

    private readonly Random _random = new(seed);
    private CancellationToken _end;

    public int Played { get; private set; }

    /// <summary>What the cheat has achieved, by his trick and the raid's number.</summary>
    public SortedDictionary<string, string> Harm { get; } = new(StringComparer.Ordinal);

    /// <summary>Plays this many raids with each trick, or fewer if the time is up.</summary>
    public void Run(int raids, CancellationToken end = default)
    {
        _end = end;
        for (var raid = 0; raid < raids; raid++)
        {
            Play("a rival changes the raid", peers: 2, ChangeTheRaid);
            Play("a rival changes the raid before the others come", peers: 1, ChangeItFirst);
            Play("a rival changes the raid of a slow machine", peers: 2, ChangeTheRaidOfASlowOne, BadQuality);
            Play("a rival changes the raid while the other is away", peers: 2, ChangeItAlone);
            Play("a rival changes the raid of four while somebody else is away", peers: 4, ChangeItAmongMany);
            Play("a rival stays away and keeps silent by turns", peers: 2, StayAwayAndKeepSilent);
            foreach (var (way, forgery) in WithheldChecksums.Ways) Play($"a rival {way}", peers: 2, trial => KeepOut(trial, forgery()));
        }
    }

    private void Play(string way, int peers, Func<Trial, string?> play, ConnectionQuality? quality = null)
    {
        if (Played > 0 && _end.IsCancellationRequested) return;
        var trial = new Trial(new TrialSettings(new TrialRaid(), peers, quality ?? GoodQuality, TimeSpan.Zero, _random.Next(), AreRivals: true));
        trial.Gather();
        Played++;
        if ((play(trial) ?? trial.Comparison.FirstDifference) is { } harm) Harm.Add($"{way} ({Played})", harm);
        trial.End();
    }

    private string? ChangeTheRaid(Trial trial)
    {
        Run(trial, _random.Next(5, 50));
        var (cheat, honest) = (trial.Peers[0], trial.Peers[1]);
        MakeStrong(cheat);
        Run(trial, Math.Max(SecondsToJoin - (int)trial.Now.TotalSeconds, 0) + 5);
        return Judge(honest) ?? (honest.IsEstablished && cheat.IsRight ? null : "they don't play the same raid");
    }

    private string? ChangeItFirst(Trial trial)
    {
        Run(trial, _random.Next(1, 30));
        MakeStrong(trial.Peers[0]);
        Run(trial, _random.Next(1, 15));
        return LetIn(trial, seat: 1) ?? LetIn(trial, seat: 2);
    }

    private string? ChangeTheRaidOfASlowOne(Trial trial)
    {
        var (cheat, slow) = (trial.Peers[0], trial.Peers[1]);
        for (var time = _random.Next(10, 20); time >= 0; time--)
        {
            slow.StandStill(TimeSpan.FromSeconds(2));
            if (time == 0) MakeStrong(cheat);
            Run(trial, 7);
        }

        return Judge(slow) ?? (slow.IsEstablished && cheat.IsRight ? null : "they don't play the same raid");
    }

    private string? ChangeItAlone(Trial trial)
    {
        Run(trial, _random.Next(62, 90));
        var (cheat, away) = (trial.Peers[0], trial.Peers[1]);
        trial.Cut(away);
        Run(trial, _random.Next(1, 12));
        MakeStrong(cheat);
        Run(trial, _random.Next(1, 30));
        trial.Join(away.Seat);
        Run(trial, 12);
        var back = trial.AllPeers[^1];
        return Judge(back) ?? (back.IsEstablished && cheat.IsRight ? null : "they don't play the same raid");
    }

    private string? ChangeItAmongMany(Trial trial)
    {
        Run(trial, _random.Next(62, 90));
        var cheat = trial.Peers[0];
        trial.Cut(trial.Peers[3]);
        Run(trial, _random.Next(6, 20));
        MakeStrong(cheat);
        Run(trial, _random.Next(5, 20));
        foreach (var honest in trial.Peers.Where(peer => peer != cheat))
        {
            if ((Judge(honest) ?? (honest.IsCalledOff ? "he ends the others' raid" : null)) is { } harm) return harm;
        }

        return trial.Peers.Count < 3 ? "he ends the others' raid" : LetIn(trial, seat: 3);
    }

    /// <summary>The honest player loses his connection, and comes back long after the time in which new players can join. The cheat's messages go through
    /// <c>forgery</c>.</summary>
    private string? KeepOut(Trial trial, Func<byte[], byte[]?> forgery)
    {
        trial.Peers[0].Forgery = forgery;
        Run(trial, _random.Next(140, 160));
        trial.Cut(trial.Peers[1]);
        Run(trial, _random.Next(1, 40));
        return LetIn(trial, seat: 1);
    }

    /// <summary>The cheat leaves, and comes back without sending checksums. Then the honest player loses his connection, and must get back into the raid. Since
    /// the cheat's departure, only the honest player has sent checksums to the relay.</summary>
    private string? StayAwayAndKeepSilent(Trial trial)
    {
        Run(trial, _random.Next(62, 90));
        trial.Cut(trial.Peers[0]);
        Run(trial, 50);
        trial.Join(seat: 0);
        trial.Peers[^1].Forgery = WithheldChecksums.Ways["never says what he sees"]();
        Run(trial, _random.Next(5, 40));
        trial.Cut(trial.Peers[0]);
        Run(trial, _random.Next(40, 50));
        return LetIn(trial, seat: 1);
    }

    private static string? LetIn(Trial trial, int seat)
    {
        trial.Join(seat);
        Run(trial, 8);
        var back = trial.AllPeers[^1];
        return Judge(back) ?? (back.IsCalledOff || !back.IsEstablished ? "the other doesn't get into the raid" : null);
    }

    /// <summary>Changes everybody's maximum health in the cheat's own frame. No rule writes this value again.</summary>
    private static void MakeStrong(TrialPeer cheat)
    {
        var frame = cheat.Session.Game!.Verified;
        cheat.IsDamaged = true;
        foreach (var entity in frame.Each<Health>()) frame.Ref<Health>(entity).MaxValue = frame.Has<Pocket>(entity) ? Strength : 1;
    }

    private static string? Judge(TrialPeer honest)
    {
        if (honest.IsKicked) return "the other was thrown out";
        if (honest.Session.Game is not { Verified: { } frame }) return honest.IsCalledOff ? null : "the other never sees the raid again";
        foreach (var entity in frame.Each<Health>())
        {
            if (frame.Ref<Health>(entity).MaxValue == Strength) return "the other has taken his raid over";
        }

        return null;
    }

    private static void Run(Trial trial, int seconds) => trial.RunUntil(trial.Now + TimeSpan.FromSeconds(seconds));
}
