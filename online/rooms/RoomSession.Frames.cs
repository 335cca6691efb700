using Draskel.Lockstep;

namespace Draskel.Online;

// Bringing a frame to those who need one.
public sealed partial class RoomSession
{
    /// Ticks that a frame may take to get here, and then to help whoever needs it, before the next one is asked for.
    private const int Patience = 600;

    /// Ticks after which somebody else is asked as well, while copies still exist. Slow machines need most of it.
    private const int PatienceWithOne = 180;

    /// Whoever has got so many frames and took none gets a kept one.
    private const int MostUseless = 5;

    /// Ticks that a question may take to reach a session before its copy is gone.
    private const int LongestWay = 60;

    /// In ticks. Whoever goes on from a kept frame runs through all that came after it.
    private const int KeptFrameLifetime = 25 * SessionArguments.GameRate;

    /// Packed. Raids have an eighth of it.
    private const int MostFrameBytes = 400_000;

    /// Frames on their way here. The first one that is right helps everybody.
    private readonly List<Delivery> _deliveries = [];

    /// Whoever finds nobody else in the raid goes on from here.
    private readonly KeptFrames _kept = new();

    /// From these the raid can still be stepped to its newest tick.
    private IEnumerable<(Verdict Verdict, byte[] Frame)> UsefulFrames => _kept.After(_tick - KeptTicks);

    private Verdict? KeptFor(Slot slot) => UsefulFrames.Select(static kept => kept.Verdict).FirstOrDefault(kept => Helps(kept, slot));

    /// He can go on from its frame. What others have said while he was away he finds out for himself, as long as there is an older one: a minute
    /// of a raid is stepped in less than a second.
    private bool Helps(Verdict verdict, Slot slot) => verdict.IsFor(slot)
        && !(slot.IsBehind && verdict.Unaware.Contains(slot) && UsefulFrames.Any(kept => kept.Verdict.IsFor(slot) && !kept.Verdict.Unaware.Contains(slot)));

    /// On their way here.
    private IEnumerable<Verdict> Coming => _deliveries.Select(static delivery => delivery.Verdict).Where(coming => _tick - coming.Tick < KeptTicks);

    /// Here, or on their way.
    private IEnumerable<Verdict> Offered => UsefulFrames.Select(static kept => kept.Verdict).Concat(Coming);

    /// Whoever comes late gets a frame of this tick or of a later one: the kept one, the oldest that is on its way here, or the next.
    private Verdict? FrameFor(Slot slot) =>
        KeptFor(slot)
        ?? Coming.Where(coming => Helps(coming, slot)).MinBy(static coming => coming.Tick)
        ?? (_agreed != null && Helps(_agreed, slot) ? _agreed : null);

    /// From where he steps the raid. None: nobody can bring him into it.
    private Baseline? BeginningFor(Slot slot) =>
        IsStartKept && (IsOpen || KeptFor(slot) == null) ? Baseline.Empty(_slotCount) : FrameFor(slot)?.Baseline;

    /// How frames are hashed: here and now, unless somebody has other threads for it.
    internal Func<Func<ulong?>, Task<ulong?>> Hashing { get; init; } = static work => Task.FromResult(work());

    /// It needs a frame, and none is on its way.
    private bool IsWaiting(SessionMember member) => member.NeedsFrame && _tick >= member.NextFrame;

    /// Looks after polls that wait for somebody and members that wait for a frame.
    private void SettleFrames()
    {
        foreach (var poll in _polls.ToArray())
        {
            if (poll.Result != null || IsCalledOff) continue;
            EndForSilent(poll);
            Decide(poll);
        }

        // What was decided without them helps them no further.
        var leftOut = _members.FindAll(member => IsWaiting(member) && _agreed != null && !Helps(_agreed, member.Slot));
        if (leftOut.Count > 0 && !TryGiveKept()) leftOut.ForEach(CallOff);

        _deliveries.RemoveAll(delivery => delivery.Hash == null && _tick - delivery.Since >= Patience);
        var isKeptOld = _agreed?.Tick - _kept.Newest >= KeptFrameLifetime;
        if (!(isKeptOld || _members.Exists(IsWaiting)) || _agreed == null
            || _deliveries.Exists(delivery => delivery.Hash != null || _tick - delivery.Since < PatienceWithOne)) return;

        var isFresh = _tick - _agreed.Tick < NetworkedSession.CopyLifetime - LongestWay;
        var known = _members.Where(member => isFresh && member.AgreedTick == _agreed.Tick && member.Slot.AskedFor < _agreed.Tick
            && member is { NeedsFrame: false, Slot.IsLiar: false } && !_deliveries.Exists(delivery => delivery.From == member));

        // By turns, but whoever has left others waiting comes last.
        if (known.MinBy(member => (member.Slot.OwedFrames, member.Slot.AskedFor)) is { } from) Ask(from, _agreed);
        else if (_deliveries.Count > 0) TryGiveKept();
        else if (!HasVoters && _members.Exists(IsWaiting)) TrustFurthest();
        else if (!TryGiveKept() && !isFresh) _members.FindAll(IsWaiting).ForEach(Disappoint);
    }

    private void Ask(SessionMember from, Verdict verdict)
    {
        _deliveries.Add(new Delivery(from, verdict, _tick));
        from.Slot.AskedFor = verdict.Tick;
        from.Slot.OwedFrames++;
        from.Line.Send(_out.Begin(MessageKind.SnapshotWanted).Tick(verdict.Tick).Written, Lane.Certain);
    }

    /// Nobody is left whose frame was right. The one who has come furthest is right from now on: better another raid than none.
    /// Who has come back to an empty room has no frame yet.
    private void TrustFurthest()
    {
        var able = _members.FindAll(member => member is { IsPlaying: true, HasFrame: true } && HasSay(member.Slot) && _tick - member.Have < KeptTicks);
        if (able.MaxBy(member => member.Have) is { } furthest) furthest.NeedsFrame = false;
        else if (!TryGiveKept()) _members.FindAll(IsWaiting).ForEach(CallOff);
    }

    /// False: there is none that anybody could go on from.
    private bool TryGiveKept()
    {
        var isGiven = false;
        foreach (var (verdict, frame) in UsefulFrames) isGiven |= TryGiveFrame(verdict, frame);
        return isGiven;
    }

    private void TakeSlice(SessionMember member, int tick, int left, ReadOnlySpan<byte> slice)
    {
        if (_deliveries.Find(delivery => delivery.From == member && delivery.Verdict.Tick == tick && delivery.Hash == null) is not { } wanted) return;
        if (wanted.Arrived.Length + slice.Length + left > MostFrameBytes)
        {
            _deliveries.Remove(wanted);
            member.Slot.IsLiar = true;
            return;
        }

        wanted.Add(slice);
        if (left > 0) return;

        member.Slot.OwedFrames--;
        wanted.End(Hashing);
        JudgeFrames();
    }

    private void JudgeFrames()
    {
        while (_deliveries.Find(delivery => delivery.Hash is { IsCompleted: true }) is { } judged)
        {
            _deliveries.Remove(judged);
            JudgeFrame(judged);
        }
    }

    /// Nobody gets a frame that isn't the one on which all have agreed. That is its giver's fault, and the next one is asked.
    private void JudgeFrame(Delivery judged)
    {
        if (judged.Hash!.Result != judged.Verdict.Baseline.Checksum)
        {
            judged.From.Slot.IsLiar = true;
            return;
        }

        // The kept one stays for its time: somebody may be able to read it who can't read this one.
        if (judged.Verdict.Tick - _kept.Newest >= KeptFrameLifetime || !UsefulFrames.Any()) _kept.Keep(judged.Verdict, judged.Arrived.ToArray());

        TryGiveFrame(judged.Verdict, judged.Arrived);
    }

    /// To whoever waits for one. False: it helps nobody.
    private bool TryGiveFrame(Verdict verdict, ReadOnlySpan<byte> frame)
    {
        var helped = _members.FindAll(member => IsWaiting(member) && member.Start <= verdict.Tick && Helps(verdict, member.Slot));
        if (helped.Count == 0) return false;
        _out.Begin(MessageKind.SnapshotArrived);
        verdict.Baseline.Write(_out);
        _out.Bytes(frame);
        foreach (var waiting in helped)
        {
            waiting.NextFrame = _tick + Patience;
            if (++waiting.Useless > MostUseless + 1) CallOff(waiting);
            else waiting.Line.Send(_out.Written, Lane.Bulk);
        }

        return true;
    }

    /// Somebody has to send his whole frame for this member: a few times at once, then not so often.
    private void Queue(SessionMember member) => member.NextFrame = _tick + (member.Slot.TryGetFrame(_now) ? 0 : Patience);

    /// It may be the member's own fault, so it counts against nobody.
    private void TakeRefusal(SessionMember member, int tick)
    {
        if (!member.NeedsFrame) return;
        if (member.Useless < MostUseless)
        {
            Queue(member);
            return;
        }

        member.NextFrame = _tick;
        if (member.Useless > MostUseless || KeptFor(member.Slot)?.Tick == tick || !TryGiveKept()) CallOff(member);
    }

    /// On its way back to the present it needs no further frame, which would set it back.
    private void TakeThanks(SessionMember member) =>
        (member.HelpedAt, member.Useless, member.NextFrame) = (_tick, 0, _tick + LongestSilence);

    /// There is no frame for the member now. One that can't come for long can't take part.
    private void Disappoint(SessionMember member)
    {
        member.NextFrame = _tick + (Patience / 2);
        if (++member.Useless > MostUseless) CallOff(member);
    }

    /// He goes home with all that he had brought. The others play on.
    internal void CallOff(SessionMember member)
    {
        Leave(member);
        member.Line.CallOff();
    }
}
