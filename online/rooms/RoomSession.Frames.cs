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

    /// One comes every ten seconds, and a slow machine may take a minute and a half until it can read any.
    private const int MostUnanswered = 10;

    /// Ticks that a question may take to reach a session before its copy is gone.
    private const int LongestWay = 60;

    /// In ticks. Whoever goes on from a kept frame runs through all that came after it.
    private const int KeptFrameLifetime = 25 * SessionArguments.GameRate;

    /// Packed. Raids have an eighth of it. A room keeps one for each place at most, and the common one: players who see the same share theirs.
    private const int MostFrameBytes = 400_000;

    /// Frames on their way here. The first one that is right helps everybody.
    private readonly List<Delivery> _deliveries = [];

    /// The newest one here on which most agree: for all who have none of their own.
    private KeptFrame? _common;

    /// From here he steps the raid. What has become of him while he was away he finds out for himself, whatever others say: a minute of a raid is
    /// stepped in less than a second.
    private KeptFrame? FrameFor(Slot slot) => slot.Own ?? _common;

    /// None: nobody can bring him into the raid.
    private Baseline? BeginningFor(Slot slot) => FrameFor(slot)?.Baseline ?? _agreed?.Baseline;

    private KeptFrame? FindFrame(int tick, ulong checksum) => _slots.Select(static slot => slot.Own).Append(_common)
        .FirstOrDefault(kept => kept != null && kept.Tick == tick && kept.Baseline.Checksum == checksum);

    private void ForgetOld()
    {
        // They have to last until this is asked again.
        const int Oldest = KeptTicks - NetworkedSession.ChecksumInterval;
        foreach (var slot in _slots.Where(slot => _tick - slot.Own?.Tick >= Oldest)) slot.Own = null;
        if (_tick - _common?.Tick >= Oldest) _common = null;
        if (IsOpen) return;

        // Of all from which anybody may have to go on, here or still to come.
        var oldest = _slots.Select(static slot => slot.Own).Append(_common).Select(static kept => kept?.Baseline)
            .Concat(_deliveries.Select(static delivery => delivery.Poll.Baseline)).Append(_agreed?.Baseline).Append(_polls[0].Baseline)
            .OfType<Baseline>().MinBy(static baseline => baseline.Tick)!;
        foreach (var slot in _slots)
        {
            slot.Commands.Forget(oldest.Commands[slot.Index]);
            slot.PlayerData.Forget(oldest.Players[slot.Index]);
        }
    }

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

        _deliveries.RemoveAll(delivery => delivery.Hash == null && _tick - delivery.Since >= Patience);
        foreach (var member in _members.FindAll(static member => !member.NeedsFrame)) AskForOwn(member.Slot);
        foreach (var member in _members.FindAll(member => IsWaiting(member) && GoesOnFromOwn(member))) Give(member, member.Slot.Own!);
        var isAnybodyWaiting = _members.Exists(IsWaiting);
        if (_agreed == null || !(isAnybodyWaiting || _agreed.Tick - (_common?.Tick ?? 0) >= KeptFrameLifetime)) return;

        var coming = _deliveries.FindAll(static delivery => delivery.IsCommon);
        if (coming.Exists(IsOnTime) || TryAsk(_agreed, _agreed.Result!.Sight.Checksum)) return;
        if (coming.Count > 0) TryGiveKept();
        else if (!HasVoters && isAnybodyWaiting) TrustFurthest();
        else if (!TryGiveKept() && !IsFresh(_agreed)) _members.FindAll(IsWaiting).ForEach(Disappoint);
    }

    /// He may have to go on from it one day, so it doesn't matter what others have said of that tick.
    private void AskForOwn(Slot slot)
    {
        if (_tick - slot.Own?.Tick < KeptFrameLifetime) return;
        if (_polls.FindLast(poll => poll.HasVoteOf(slot)) is { } poll && poll.Tick - (slot.Own?.Tick ?? 0) >= KeptFrameLifetime
            && !_deliveries.Exists(delivery => IsOnTime(delivery) && delivery.MayBeOf(slot))) TryAsk(poll, poll.SeenBy(slot)!.Value);
    }

    private bool IsOnTime(Delivery delivery) => delivery.Hash != null || _tick - delivery.Since < PatienceWithOne;

    /// Sessions still have copies of that tick.
    private bool IsFresh(ChecksumPoll poll) => _tick - poll.Tick < NetworkedSession.CopyLifetime - LongestWay;

    /// False: nobody is left who could give it.
    private bool TryAsk(ChecksumPoll poll, ulong checksum)
    {
        var known = poll.WhoSaw(checksum).Where(member => IsFresh(poll) && _members.Contains(member) && member.Slot.AskedFor < poll.Tick
            && member is { NeedsFrame: false, Slot.IsLiar: false } && !_deliveries.Exists(delivery => delivery.From == member));

        // By turns, but whoever has left others waiting comes last.
        if (known.MinBy(static member => (member.Slot.OwedFrames, member.Slot.AskedFor)) is not { } from) return false;
        _deliveries.Add(new Delivery(from, poll, checksum, _tick));
        from.Slot.AskedFor = poll.Tick;
        from.Slot.OwedFrames++;
        from.Line.Send(_out.Begin(MessageKind.SnapshotWanted).Tick(poll.Tick).Written, Lane.Certain);
        return true;
    }

    /// Nobody is left whose frame was right. The one who has come furthest is right from now on: better another raid than none.
    /// Who has come back to an empty room has no frame yet.
    private void TrustFurthest()
    {
        var able = _members.FindAll(member => member is { IsPlaying: true, HasFrame: true } && HasSay(member.Slot) && _tick - member.Have < KeptTicks);
        if (able.MaxBy(member => member.Have) is { } furthest) furthest.NeedsFrame = false;
        else if (!TryGiveKept()) _members.FindAll(IsWaiting).ForEach(GoOnWithout);
    }

    private static bool GoesOnFromOwn(SessionMember member) => member is { TrustsItself: true, Slot.Own: not null };

    /// False: there is none that anybody could go on from.
    private bool TryGiveKept()
    {
        var isGiven = false;
        foreach (var member in _members.FindAll(IsWaiting))
        {
            if ((GoesOnFromOwn(member) ? member.Slot.Own : _common) is not { } kept || member.Start > kept.Tick) continue;
            Give(member, kept);
            isGiven = true;
        }

        return isGiven;
    }

    private void TakeSlice(SessionMember member, int tick, int left, ReadOnlySpan<byte> slice)
    {
        if (_deliveries.Find(delivery => delivery.From == member && delivery.Poll.Tick == tick && delivery.Hash == null) is not { } wanted) return;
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

    /// Nobody gets a frame that isn't what its giver has said. That is his fault, and the next one is asked.
    private void JudgeFrame(Delivery judged)
    {
        if (judged.Hash!.Result != judged.Checksum)
        {
            judged.From.Slot.IsLiar = true;
            return;
        }

        var kept = new KeptFrame(judged.Poll.Baseline with { Checksum = judged.Checksum }, judged.Arrived.ToArray());
        foreach (var slot in judged.Poll.WhoSaw(judged.Checksum).Select(static member => member.Slot))
        {
            if (kept.Tick > (slot.Own?.Tick ?? 0)) slot.Own = kept;
        }

        if (!judged.IsCommon) return;
        if (kept.Tick > (_common?.Tick ?? 0)) _common = kept;
        foreach (var member in _members.FindAll(member => IsWaiting(member) && !GoesOnFromOwn(member) && member.Start <= kept.Tick)) Give(member, kept);
    }

    private void Give(SessionMember member, KeptFrame frame)
    {
        member.NextFrame = _tick + Patience;
        if (++member.Useless > MostUnanswered)
        {
            // He would have refused them, if he couldn't read them.
            GoOnWithout(member);
            return;
        }

        _out.Begin(MessageKind.SnapshotArrived);
        frame.Baseline.Write(_out);
        member.Line.Send(_out.Bytes(frame.Packed).Written, Lane.Bulk);
    }

    /// Somebody has to send his whole frame for this member: a few times at once, then not so often.
    private void Queue(SessionMember member) => member.NextFrame = _tick + (member.Slot.TryGetFrame(_now) ? 0 : Patience);

    /// It may be the member's own fault, so it counts against nobody.
    private void TakeRefusal(SessionMember member, int tick)
    {
        if (!member.NeedsFrame) return;
        member.TrustsItself = false;
        if (member.Useless < MostUseless)
        {
            Queue(member);
            return;
        }

        member.NextFrame = _tick;
        if (member.Useless > MostUseless || _common?.Tick == tick || !TryGiveKept()) CallOff(member);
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
