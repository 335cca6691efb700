using Draskel.Lockstep;

namespace Draskel.Online;

// Comparing the peers' frames, and bringing a frame to those who need one.
public sealed partial class RoomSession
{
    private const int MostPolls = 16;

    /// Ticks after which a checksum counts that not everybody has sent.
    private const int LatestVote = 120;

    /// In ticks. Whoever plays and says nothing of his raid for so long has no say: otherwise there would never be a frame for who comes
    /// back. Until then he may be on his own way back, and catch up.
    private const int LongestSilence = 45 * SessionArguments.GameRate;

    /// Ticks that a frame may take to get here, and then to help whoever needs it, before the next one is asked for.
    private const int Patience = 600;

    /// Whoever has found so many frames to be of no use gets a kept one.
    private const int MostRefusals = 5;

    /// In ticks. Sessions keep no copy for longer.
    private const int FrameLifetime = 8 * NetworkedSession.ChecksumInterval;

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

    /// All of it is here, and is being compared with what was agreed on.
    private (SessionMember From, Baseline Baseline, byte[] Frame, Task<ulong?> Hash)? _judged;

    /// Who was asked last, and for which tick. Next time it is somebody else's turn, if there is anybody.
    private (SessionMember? From, int Tick) _asked;

    /// Squads have seen different raids. Nobody goes on with it, nor comes back to it.
    private bool _isCalledOff;

    /// Whoever finds nobody else in the raid goes on from here.
    private (Baseline Baseline, byte[] Frame)? _kept;

    /// Of the last frame that came to be kept, or was too large for it.
    private int _frameTick;

    /// From which the raid can still be stepped to its newest tick.
    private Baseline? KeptBaseline => _kept is { Baseline: var kept } && _tick - kept.Tick < KeptTicks ? kept : null;

    /// Whoever comes late gets a frame of this tick or of a later one: the kept one, that on its way here, or the next.
    private Baseline? OldestFrame =>
        KeptBaseline ?? ((_judged?.Baseline ?? _wanted?.Baseline) is { } coming && _tick - coming.Tick < KeptTicks ? coming : _agreed);

    private List<SessionMember> Voters => _members.FindAll(member => member is { IsPlaying: true, NeedsFrame: false, Slot.IsLiar: false });

    /// Also those who are away and may come back.
    private int Squads =>
        _slots.Where(slot => !slot.IsLiar && !IsSilent(slot) && (slot.Member != null || slot.GoneAt != null)).DistinctBy(slot => slot.Squad).Count();

    /// While somebody is away his time stands still, unless he had said nothing before.
    private bool IsSilent(Slot slot) => (slot.Member != null || !slot.HasVoted) && _tick - slot.VotedAt > LongestSilence;

    /// How frames are hashed: here and now, unless somebody has other threads for it.
    internal Func<Func<ulong?>, Task<ulong?>> Hashing { get; init; } = static work => Task.FromResult(work());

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
            member.Slot.Vote(_tick);
            Answer(poll, member, value);
            return;
        }

        // Who waits for a frame, or still runs the wrong one, has no say.
        if (member.Slot.IsLiar || (member.NeedsFrame && tick <= member.HelpedAt)) return;
        member.NeedsFrame = false;
        member.Slot.Vote(_tick);
        poll.Add(member, value);
        Decide(poll);
    }

    private void Decide(ChecksumPoll poll)
    {
        var isDecided = poll.TryDecide(Voters.FindAll(voter => !IsSilent(voter.Slot)), Squads, isLate: _tick - poll.Tick > LatestVote);
        if (poll.IsSplit) CallOff();
        if (!isDecided) return;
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
            member.HelpedAt = int.MaxValue;
            member.OwesReport = true;
            member.NextFrame = _tick;
            member.Line.Send(_out.Begin(MessageKind.Differs).Tick(poll.Tick).Written, Lane.Certain);
        }
    }

    /// Looks after polls that wait for somebody and members that wait for a frame.
    private void SettleFrames()
    {
        foreach (var poll in _polls.ToArray())
        {
            if (poll.Result == null && !_isCalledOff) Decide(poll);
        }

        var isKeptOld = _agreed?.Tick - _frameTick >= KeptFrameLifetime;
        if (!(isKeptOld || _members.Exists(IsWaiting)) || _agreed == null || _judged != null || (_wanted is { } wanted && _tick - wanted.Since < Patience)) return;

        // Whoever was asked for a frame has sent it, or never will.
        var isFresh = _tick - _agreed.Tick < FrameLifetime;
        var known = _members.FindAll(member => isFresh && member.AgreedTick == _agreed.Tick
            && member is { NeedsFrame: false, Slot.IsLiar: false } && _asked != (member, _agreed.Tick));
        if ((known.Find(member => member != _asked.From) ?? known.FirstOrDefault()) is { } from) Ask(from, _agreed);
        else if (Voters.Count == 0 && _members.Exists(IsWaiting)) TrustFurthest();
        else if (!TryGiveKept() && !isFresh) _members.FindAll(IsWaiting).ForEach(Disappoint);
    }

    private void Ask(SessionMember from, Baseline baseline)
    {
        _wanted = (from, baseline, _tick);
        _asked = (from, baseline.Tick);
        _arrived.Clear();
        from.Line.Send(_out.Begin(MessageKind.SnapshotWanted).Tick(baseline.Tick).Written, Lane.Certain);
    }

    /// Nobody is left whose frame was right. The one who has come furthest is right from now on: better another raid than none.
    /// Who has come back to an empty room has no frame yet.
    private void TrustFurthest()
    {
        var able = _members.FindAll(member => member is { IsPlaying: true, HasFrame: true, Slot.IsLiar: false } && _tick - member.Have < KeptTicks);
        if (able.MaxBy(member => member.Have) is { } furthest) furthest.NeedsFrame = false;
        else if (!TryGiveKept()) _members.FindAll(IsWaiting).ForEach(CallOff);
    }

    /// False: there is none that anybody could go on from.
    private bool TryGiveKept()
    {
        if (KeptBaseline is not { } kept || !_members.Exists(member => IsWaiting(member) && member.Start <= kept.Tick)) return false;
        GiveFrame(kept, _kept!.Value.Frame);
        return true;
    }

    private void TakeSlice(SessionMember member, int tick, int left, ReadOnlySpan<byte> slice)
    {
        if (_wanted is not { } wanted || wanted.From != member || wanted.Baseline.Tick != tick) return;
        if (_arrived.Count + slice.Length + left > MostFrameBytes)
        {
            _wanted = null;
            member.Slot.IsLiar = true;
            return;
        }

        _arrived.AddRange(slice);
        if (left > 0) return;

        byte[] frame = [.. _arrived];
        _arrived.Clear();
        _wanted = null;
        _judged = (member, wanted.Baseline, frame, Hashing(() => SnapshotHash.OfPacked(frame)));
        JudgeFrame();
    }

    /// Nobody gets a frame that isn't the one on which all have agreed. That is its giver's fault, and the next one is asked.
    private void JudgeFrame()
    {
        if (_judged is not { Hash.IsCompleted: true } judged) return;
        _judged = null;
        if (judged.Hash.Result != judged.Baseline.Checksum)
        {
            judged.From.Slot.IsLiar = true;
            return;
        }

        // The kept one stays for its time: somebody may be able to read it who can't read this one.
        if (judged.Baseline.Tick - _frameTick >= KeptFrameLifetime || KeptBaseline == null)
        {
            _frameTick = judged.Baseline.Tick;
            if (judged.Frame.Length <= MostKeptBytes) _kept = (judged.Baseline, judged.Frame);
        }

        GiveFrame(judged.Baseline, judged.Frame);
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

    /// It may be the member's own fault, so it counts against nobody.
    private void TakeRefusal(SessionMember member, int tick)
    {
        if (!member.NeedsFrame) return;
        member.NextFrame = _tick;
        if (++member.Refusals < MostRefusals) return;
        if (member.Refusals > MostRefusals || KeptBaseline?.Tick == tick || !TryGiveKept()) CallOff(member);
    }

    /// There is no frame for the member now. One that can't come for long can't take part.
    private void Disappoint(SessionMember member)
    {
        member.NextFrame = _tick + (Patience / 2);
        if (++member.Refusals > MostRefusals) CallOff(member);
    }

    private void CallOff(SessionMember member)
    {
        Leave(member);
        member.Line.CallOff();
    }

    /// For everybody. Their places stay for a while: whose line breaks before he hears it can ask again.
    private void CallOff()
    {
        _isCalledOff = true;
        foreach (var member in _members.ToArray())
        {
            Lose(member);
            member.Line.CallOff();
        }
    }
}
