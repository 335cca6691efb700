using Draskel.Lockstep;

namespace Draskel.Online;

/// What a player's machine says of its frame: its hash, and one bit for each player for whom the raid is over.
internal readonly record struct Sight(ulong Checksum, int Over)
{
    public bool IsOver(Slot slot) => (Over & (1 << slot.Index)) != 0;
}

/// A tick of which players have seen the same. `Squads`: those that had a say in it, where so many said nothing that they could
/// have changed it. For the others it decides nothing. None: it counts for all but those that have yet to see how the raid has `Ended` for them.
internal sealed record Verdict(Baseline Baseline, int Over, IReadOnlyCollection<string>? Squads, IReadOnlyCollection<string> Ended)
{
    public int Tick => Baseline.Tick;
    public Sight Sight => new(Baseline.Checksum, Over);

    /// Whoever hasn't said the same yet, away or not: the others could have made it up.
    public List<Slot> Unaware { get; } = [];

    public bool IsForAll => Squads == null && Ended.Count == 0 && Unaware.Count == 0;

    public bool IsFor(Slot slot) => Squads?.Contains(slot.Squad) != false && !Ended.Contains(slot.Squad);
}

/// From here those go on who come late or back: the newest frame that counts for all, and perhaps a later one for those who had a say in it.
internal sealed class KeptFrames
{
    private readonly List<(Verdict Verdict, byte[] Frame)> _frames = [];

    /// Their ticks. 0: there is none.
    public int Newest => _frames is [.., var (verdict, _)] ? verdict.Tick : 0;
    public int NewestForAll => _frames.FindLast(static kept => kept.Verdict.IsForAll).Verdict?.Tick ?? 0;

    public void Keep(Verdict verdict, byte[] frame)
    {
        var newest = NewestForAll;
        _frames.RemoveAll(old => verdict.IsForAll || old.Verdict.Tick != newest);
        _frames.Add((verdict, frame));
    }

    /// The newest one first.
    public IEnumerable<(Verdict Verdict, byte[] Frame)> After(int tick) => _frames.Where(kept => kept.Verdict.Tick > tick).Reverse();
}
