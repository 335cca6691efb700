using Draskel.Lockstep;

namespace Draskel.Online;

// Comparing the peers' frames, and bringing a frame to those who need one.
public sealed partial class RoomSession
{
    private const int MostPolls = 16;

    /// Ticks after which a checksum counts that not everybody has sent.
    private const int LatestVote = 120;

    /// Ticks that a frame may take to get here, and then to help whoever needs it, before the next one is asked for.
    private const int Patience = 600;

    private const int MostRefusals = 4;

    /// In ticks. Whoever goes on from a kept frame runs through all that came after it.
    private const int KeptFrameLifetime = 25 * SessionArguments.GameRate;

    /// Raids have a tenth of it.
    private const int MostKeptBytes = 400_000;

    private const int MostFrameBytes = 16 << 20;

    private readonly List<ChecksumPoll> _polls = [];

    /// The newest tick whose checksum is known.
    private Baseline? _agreed;

    /// Whose frame is on its way here, of which tick and since when.
    private (SessionMember From, Baseline Baseline, int Since)? _wanted;

    /// As much of it as is here.
    private readonly List<byte> _arrived = [];

    /// Who was asked last. Next time it is somebody else's turn, if there is anybody.
    private SessionMember? _frameFrom;

    /// Whoever finds nobody else in the raid goes on from here.
    private (Baseline Baseline, byte[] Frame)? _kept;

    /// Of the last frame that came, kept or not.
    private int _frameTick;

    /// From which the raid can still be stepped to its newest tick.
    private Baseline? KeptBaseline => _kept is { Baseline: var kept } && _tick - kept.Tick < KeptTicks ? kept : null;

    /// Whoever comes late gets a frame of this tick or of a later one: the kept one, that on its way here, or the next.
    private Baseline? OldestFrame => KeptBaseline ?? (_wanted is { Baseline: var coming } && _tick - coming.Tick < KeptTicks ? coming : _agreed);

    private int Voters => _members.Count(member => member.IsPlaying && !member.NeedsFrame);

    /// It needs a frame, and none is on its way.
    private bool IsWaiting(SessionMember member) => member.NeedsFrame && _tick >= member.NextFrame;

    private void OpenPoll()
    {
        if (_polls.Count == MostPolls) _polls.RemoveAt(0);
        int[] CountItems(Func<Slot, SentItems> items) =>
        [
            .. Enumerable.Range(0, _slotCount).Select(i => i < _slots.Count ? items(_slots[i]).Taken : 0),
        ];
        _polls.Add(
            new ChecksumPoll(new Baseline(_tick, 0, [.. _inputs], CountItems(slot => slot.Commands), CountItems(slot => slot.PlayerData))));
    }

    private void TakeChecksum(SessionMember member, int tick, ulong value)
    {
        // It has something to hash.
        member.HasFrame = true;

        // The second copy of one that has been answered. It may say what was wrong before the member was helped.
        if (tick <= member.AgreedTick) return;
        if (_polls.Find(poll => poll.Tick == tick) is not { } poll) return;
        if (poll.Result != null)
        {
            Answer(poll, member, value);
            return;
        }

        // Who waits for a frame, or still runs the wrong one, has no say.
        if (member.NeedsFrame) return;
        poll.Add(member, value);
        Decide(poll);
    }

    private void Decide(ChecksumPoll poll)
    {
        if (!poll.TryDecide(Voters, isLate: _tick - poll.Tick > LatestVote)) return;
        if (_agreed == null || poll.Tick > _agreed.Tick) Agree(poll.Result!);
        foreach (var (member, value) in poll.Votes) Answer(poll, member, value);
    }

    private void Agree(Baseline result)
    {
        _agreed = result;
        if (IsEarly) return;
        foreach (var slot in _slots)
        {
            slot.Commands.Forget(OldestFrame!.Commands[slot.Index]);
            slot.PlayerData.Forget(OldestFrame.Players[slot.Index]);
        }
    }

    private void Answer(ChecksumPoll poll, SessionMember member, ulong value)
    {
        if (value == poll.Result!.Checksum)
        {
            member.NeedsFrame = false;
            member.HasFrame = true;
            member.AgreedTick = Math.Max(member.AgreedTick, poll.Tick);
            member.Line.Send(_out.Begin(MessageKind.Agreed).Tick(poll.Tick).Written, Lane.Certain);
        }
        else if (!member.NeedsFrame)
        {
            member.NeedsFrame = true;
            member.OwesReport = true;
            member.NextFrame = _tick;
            member.Line.Send(_out.Begin(MessageKind.Differs).Tick(poll.Tick).Written, Lane.Certain);
        }
    }

    /// Looks after polls that wait for somebody and members that wait for a frame.
    private void SettleFrames()
    {
        foreach (var poll in _polls)
        {
            if (poll.Result == null) Decide(poll);
        }

        var isKeptOld = _agreed?.Tick - _frameTick >= KeptFrameLifetime;
        if (!(isKeptOld || _members.Exists(IsWaiting)) || _agreed == null || (_wanted is { } wanted && _tick - wanted.Since < Patience)) return;

        var known = _members.FindAll(member => member.AgreedTick == _agreed.Tick && !member.NeedsFrame);
        var from = known.Find(member => member != _frameFrom) ?? known.FirstOrDefault();
        if (from != null)
        {
            _wanted = (from, _agreed, _tick);
            _arrived.Clear();
            _frameFrom = from;
            from.Line.Send(_out.Begin(MessageKind.SnapshotWanted).Tick(_agreed.Tick).Written, Lane.Certain);
        }
        else if (Voters == 0 && _members.Exists(IsWaiting))
        {
            TrustFurthest();
        }
    }

    /// Nobody is left whose frame was right. The one who has come furthest is right from now on: better another raid than none.
    /// Who has come back to an empty room has no frame yet.
    private void TrustFurthest()
    {
        var able = _members.FindAll(member => member.IsPlaying && member.HasFrame && _tick - member.Have < KeptTicks);
        if (able.MaxBy(member => member.Have) is { } furthest) furthest.NeedsFrame = false;
        else if (KeptBaseline != null) GiveFrame(_kept!.Value.Baseline, _kept.Value.Frame);
        else _members.ToList().ForEach(Kick);
    }

    private void TakeSlice(SessionMember member, int tick, int left, ReadOnlySpan<byte> slice)
    {
        if (_wanted is not { } wanted || wanted.From != member || wanted.Baseline.Tick != tick || _arrived.Count + slice.Length > MostFrameBytes) return;
        _arrived.AddRange(slice);
        if (left > 0) return;

        byte[] frame = [.. _arrived];
        _arrived.Clear();
        _wanted = null;
        _frameTick = tick;
        if (frame.Length <= MostKeptBytes) _kept = (wanted.Baseline, frame);
        GiveFrame(wanted.Baseline, frame);
    }

    private void GiveFrame(Baseline baseline, ReadOnlySpan<byte> frame)
    {
        _out.Begin(MessageKind.SnapshotArrived);
        baseline.Write(_out);
        _out.Bytes(frame);
        foreach (var waiting in _members.Where(member => IsWaiting(member) && member.Start <= baseline.Tick))
        {
            waiting.Line.Send(_out.Written, Lane.Bulk);
            waiting.NextFrame = _tick + Patience;
        }
    }

    private void TakeRefusal(SessionMember member)
    {
        if (!member.NeedsFrame) return;
        if (++member.Refusals > MostRefusals) Kick(member);
        else member.NextFrame = _tick;
    }
}
