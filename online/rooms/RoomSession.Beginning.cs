using Draskel.Lockstep;

namespace Draskel.Online;

// Whether the raid has begun: before that nobody can take anything from another one. Players' machines say so, and one of them may lie. But the relay
// sees by itself who has confirmed the start, and knows how long a raid waits for those who don't.
public sealed partial class RoomSession
{
    /// A raid waits no longer for those who are expected, and then for those who load it.
    public const int SecondsForPlayers = 15, SecondsForMachines = 30;

    /// The same in ticks. Between the two the raid is made, which takes a moment.
    private const int WaitForPlayers = SecondsForPlayers * SessionArguments.GameRate;
    private const int WaitForMachines = SecondsForMachines * SessionArguments.GameRate;
    private const int LongestWait = WaitForPlayers + WaitForMachines + (3 * SessionArguments.GameRate);

    /// In this tick somebody came and found nobody: the raid waits anew from there on.
    private int _waitsSince;

    /// From this tick on it can have begun.
    private int? _mayBeginAt;

    /// In the last tick.
    private bool _haveAllConfirmed;

    /// Most squads have seen it.
    private bool _isSeenToHaveBegun;

    /// Most squads have seen it, nobody waits that long, or those say so who are left to say anything.
    public bool HasBegun => _isSeenToHaveBegun || _tick - _waitsSince > LongestWait || IsSaidToHaveBegun;

    /// More players' machines say so than say that they still wait. At a tie who is away decides it: he would gain by the opposite.
    private bool IsSaidToHaveBegun
    {
        get
        {
            if (_mayBeginAt is not { } from || _slots.Min(static slot => slot.PlaysSince) is not { } since) return false;

            // Who still waited before it began denies nothing: he may have left since, or lost his line.
            if (_tick > WaitForMachines) from = since;
            var waiting = _slots.Count(slot => slot.Says is { Sight.IsWaiting: true, Tick: var tick } && tick >= from);
            var playing = _slots.Count(static slot => slot.PlaysSince != null);
            return playing > waiting || (playing == waiting && _slots.Exists(static slot => slot is { PlaysSince: not null, Member: null }));
        }
    }

    /// Somebody may come just before it begins, and has to confirm it, too. Or just after that, and changes nothing any more.
    private void SeeWhetherItMayBegin()
    {
        var hadAllConfirmed = _haveAllConfirmed;
        _haveAllConfirmed = HaveAllConfirmed;
        if (_haveAllConfirmed && !hadAllConfirmed && _tick <= WaitForMachines) _mayBeginAt = _tick;
        else if (_tick > WaitForMachines) _mayBeginAt ??= _tick;
    }

    private bool HaveAllConfirmed =>
        _slots.Count(static slot => slot.IsPresent) >= FewestToBegin && _slots.TrueForAll(static slot => slot.HasConfirmed || !slot.IsPresent);

    /// Who was matched with others waits for them at first.
    private int FewestToBegin => Matched > 0 && _tick <= WaitForPlayers ? 2 : 1;
}
