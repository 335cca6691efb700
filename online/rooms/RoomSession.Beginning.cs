using Draskel.Lockstep;

namespace Draskel.Online;

// Whether the raid has begun: before that nobody can take anything from another one. Players' machines say so, and one of them may lie. But the relay
// sees by itself who has confirmed the start, and knows how long a raid waits for those who don't.
public sealed partial class RoomSession
{
    /// In ticks. Unless everybody there confirms its start, a raid begins between the two: it waits up to 15 seconds for whoever may still come,
    /// and then 30 for those who load it.
    private const int ShortestWait = 30 * SessionArguments.GameRate;
    private const int LongestWait = 48 * SessionArguments.GameRate;

    /// In this tick somebody came and found nobody: the raid waits anew from there on.
    private int _waitsSince;

    /// From this tick on it can have begun.
    private int? _mayBeginAt;

    /// Most squads have seen it.
    private bool _isSeenToHaveBegun;

    /// Most squads have seen it, nobody waits that long, or those say so who are left to say anything. Who still waited before it could begin
    /// denies nothing: he may have left since, or lost his line. At a tie the older word counts: whoever is away gains nothing by it, and the other
    /// one might.
    public bool HasBegun
    {
        get
        {
            if (_isSeenToHaveBegun || _tick - _waitsSince > LongestWait) return true;
            if (_mayBeginAt is not { } from) return false;
            var words = _slots.Select(static slot => slot.Says).OfType<(int Tick, Sight Sight)>()
                .Where(said => !said.Sight.IsWaiting || said.Tick >= from).OrderBy(static said => said.Tick).ToList();
            var lead = words.Sum(static said => said.Sight.IsWaiting ? -1 : 1);
            return lead > 0 || (lead == 0 && words is [{ Sight.IsWaiting: false }, ..]);
        }
    }

    /// Whoever comes before it has begun has to confirm it, too.
    private void SeeWhetherItMayBegin()
    {
        if (_isSeenToHaveBegun) return;
        if (_tick <= ShortestWait && !HaveAllConfirmed) _mayBeginAt = null;
        else _mayBeginAt ??= _tick;
    }

    /// Whoever is there first may have to wait for others of whom nobody knows here.
    private bool HaveAllConfirmed => _slots.Count(static slot => slot.IsPresent) > 1 && _slots.TrueForAll(static slot => slot.HasConfirmed || !slot.IsPresent);
}
