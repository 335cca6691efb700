using Draskel.Lockstep;

namespace Draskel.Online;

// Comparing the peers' frames, and bringing a frame to those who need one.
public sealed partial class RoomSession
{
    /// So long a tick can be voted on. What comes later counts as silence: sessions keep their copies for twice that time, and who has
    /// them may have to be asked one after the other.
    private const int MostPolls = NetworkedSession.CopyLifetime / NetworkedSession.ChecksumInterval / 2;

    /// Ticks after which a checksum counts that not everybody has sent.
    private const int LatestVote = 120;

    /// In ticks. Whoever plays and says nothing of his raid for so long may have no say. Until then he may be on his own way back, and catch up.
    private const int LongestSilence = 45 * SessionArguments.GameRate;

    /// In ticks. Whoever is there and says nothing for so long doesn't deny that the raid is over for him.
    private const int LongestDenial = 20 * SessionArguments.GameRate;

    /// In ticks. So long the kept frame serves whoever comes back: time is left for a dead line. Only then is a later one needed, and decided
    /// without the silent. Before that, a single rival would say what they find.
    private const int KeptFrameServes = 120 * SessionArguments.GameRate;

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

    private readonly List<ChecksumPoll> _polls = [];

    /// The newest tick whose checksum is known.
    private Verdict? _agreed;

    /// Frames on their way here. The first one that is right helps everybody.
    private readonly List<Delivery> _deliveries = [];

    /// Whoever finds nobody else in the raid goes on from here.
    private readonly KeptFrames _kept = new();

    /// From these the raid can still be stepped to its newest tick.
    private IEnumerable<(Verdict Verdict, byte[] Frame)> UsefulFrames => _kept.After(_tick - KeptTicks);

    private bool HasVoters => _members.Exists(member => member.Slot.CanVote && HasSay(member.Slot));

    /// Also those who are away and may come back.
    private List<Slot> Voters => _slots.FindAll(slot => HasSay(slot) && !IsSilent(slot));

    /// Also those that say nothing.
    private int Squads => _slots.Where(HasSay).DistinctBy(static slot => slot.Squad).Count();

    /// The raid is over for all of them, and somebody there has yet to see it.
    private List<string> SquadsToSeeTheirEnd =>
        [.. _slots.Where(static slot => slot.HasMissedEnd).Select(static slot => slot.Squad).Except(_slots.Where(HasSay).Select(static slot => slot.Squad))];

    /// What becomes of the raid is one squad's business alone, and not his own one's.
    private bool IsLeftToOneRival(Slot slot) => Squads == 1 && !_slots.Exists(other => other.Squad == slot.Squad && HasSay(other));

    /// So many may still come. Into a leader's room comes his own squad alone.
    private int FreePlaces => IsOpen && _slots.Exists(static slot => slot.Pass != Pass.Unchecked && !slot.Pass.IsLed)
        ? Math.Max(0, (Matched > 0 ? Matched : _slotCount) - _slots.Count) : 0;

    /// While somebody is away his time stands still, unless he had said nothing before.
    private bool IsSilent(Slot slot) =>
        _tick - _kept.NewestForAll > KeptFrameServes && (slot.Member != null || !slot.HasVoted) && _tick - slot.VotedAt > LongestSilence;

    /// It counts what he says of the raid.
    private bool HasSay(Slot slot) => !slot.IsLiar && Counts(slot);

    private Verdict? KeptFor(Slot slot) => UsefulFrames.Select(static kept => kept.Verdict).FirstOrDefault(kept => Helps(kept, slot));

    /// He can go on from its frame. What a single machine has said while he was away he finds out for himself, as long as there is an older one.
    private bool Helps(Verdict verdict, Slot slot) => verdict.IsFor(slot)
        && !(slot.IsBehind && verdict.Unaware.Contains(slot) && UsefulFrames.Any(kept => kept.Verdict.IsFor(slot) && !kept.Verdict.Unaware.Contains(slot)));

    /// Whoever comes late gets a frame of this tick or of a later one: the kept one, the oldest that is on its way here, or the next.
    private Verdict? FrameFor(Slot slot) =>
        KeptFor(slot)
        ?? _deliveries.Select(static delivery => delivery.Verdict).Where(coming => _tick - coming.Tick < KeptTicks && Helps(coming, slot))
            .MinBy(static coming => coming.Tick)
        ?? (_agreed != null && Helps(_agreed, slot) ? _agreed : null);

    /// From where he steps the raid. None: nobody can bring him into it.
    private Baseline? BeginningFor(Slot slot) =>
        IsStartKept && (IsOpen || KeptFor(slot) == null) ? Baseline.Empty(_slotCount) : FrameFor(slot)?.Baseline;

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

    private void TakeChecksum(SessionMember member, int tick, Sight sight)
    {
        // It has something to hash.
        member.HasFrame = true;

        // The second copy of one that has been answered. It may say what was wrong before the member was helped.
        if (tick <= member.AgreedTick) return;
        if (_polls.Find(poll => poll.Tick == tick) is not { } poll) return;
        member.Slot.KnowsEnd |= sight.IsOver(member.Slot);
        if (poll.Result != null)
        {
            member.Slot.Vote(_tick);
            Answer(poll, member, sight);
            return;
        }

        // Said once, it counts. To count all votes again for each copy would hold up other rooms.
        if (poll.HasVoteOf(member.Slot)) return;

        // Who waits for a frame, or still runs the wrong one, has no say.
        if (member.Slot.IsLiar || (member.NeedsFrame && tick <= member.HelpedAt)) return;
        member.NeedsFrame = false;
        member.Slot.Vote(_tick);
        poll.Add(member, sight);
        Decide(poll);
    }

    private void Decide(ChecksumPoll poll)
    {
        var isDecided = poll.TryDecide(Voters, Squads, SquadsToSeeTheirEnd, FreePlaces, isLate: _tick - poll.Tick > LatestVote);
        if (poll.IsSplit) CallOff();
        if (!isDecided) return;
        if (poll.Votes.Count(vote => vote.Sight == poll.Result!.Sight) == 1) poll.Result!.Unaware = _slots.FindAll(static slot => slot.IsBehind);
        if (_agreed == null || poll.Tick > _agreed.Tick) Agree(poll.Result!);
        foreach (var (member, sight) in poll.Votes) Answer(poll, member, sight);
    }

    /// A dead rival who says nothing any more would keep the raid running for the last one, and could end it with a word minutes later.
    private void EndForSilent(ChecksumPoll poll)
    {
        if (FreePlaces > 0 || poll.Votes.Where(vote => HasSay(vote.Member.Slot)).Select(static vote => vote.Sight).Distinct().ToList() is not [var seen]) return;
        var silent = _slots.FindAll(slot => HasSay(slot) && !poll.HasVoteOf(slot));
        if (silent.TrueForAll(slot => seen.IsOver(slot) && slot.Member != null && _tick - slot.VotedAt > LongestDenial))
            silent.ForEach(static slot => slot.IsOver = true);
    }

    private void Agree(Verdict result)
    {
        _agreed = result;
        foreach (var slot in _slots.Where(result.IsFor))
        {
            slot.IsOver = result.Sight.IsOver(slot);

            // Who had left and came back has an end before him again.
            slot.KnowsEnd &= slot.IsOver;
        }
        if (IsStartKept || _slots.Select(FrameFor).OfType<Verdict>().MinBy(static frame => frame.Tick) is not { Baseline: var oldest }) return;
        foreach (var slot in _slots)
        {
            slot.Commands.Forget(oldest.Commands[slot.Index]);
            slot.PlayerData.Forget(oldest.Players[slot.Index]);
        }
    }

    private void Answer(ChecksumPoll poll, SessionMember member, Sight sight)
    {
        if (sight == poll.Result!.Sight)
        {
            member.NeedsFrame = false;
            member.HasFrame = true;
            member.Useless = 0;
            member.AgreedTick = Math.Max(member.AgreedTick, poll.Tick);
            member.Line.Send(_out.Begin(MessageKind.Agreed).Tick(poll.Tick).Written, Lane.Certain);
        }

        // He knows how it has ended for him, and no single rival tells him otherwise.
        else if (member.Slot.IsOver && sight.IsOver(member.Slot) && (!poll.Result.IsFor(member.Slot) || IsLeftToOneRival(member.Slot)))
            member.NeedsFrame &= poll.Tick <= member.HelpedAt;

        // Who was taken for dead after his silence, and says that he isn't. The others play on.
        else if (!poll.Result.IsFor(member.Slot) && member.Slot.IsOver) CallOff(member);

        // Decided while he was silent, and with his word there would have been no majority: nobody can say who is right.
        else if (!poll.Result.IsFor(member.Slot)) CallOff();
        else if (!member.NeedsFrame || poll.Tick > member.HelpedAt)
        {
            member.NeedsFrame = true;
            member.HelpedAt = int.MaxValue;
            member.OwesReport = true;
            Queue(member);
            member.Line.Send(_out.Begin(MessageKind.Differs).Tick(poll.Tick).Written, Lane.Certain);
        }
    }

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

    private void CallOff(SessionMember member)
    {
        Leave(member);
        member.Line.CallOff();
    }

    /// For everybody. Their places stay for a while: whose line breaks before he hears it can ask again.
    private void CallOff()
    {
        IsCalledOff = true;
        foreach (var member in _members.ToArray())
        {
            Lose(member);
            member.Line.CallOff();
        }
    }
}
