using Draskel.Lockstep;

namespace Draskel.Online;

// Comparing the peers' frames: whose is right, and for whom the raid is over.
public sealed partial class RoomSession
{
    /// So long a tick can be voted on. What comes later counts as silence: sessions keep their copies for twice that time, and who has
    /// them may have to be asked one after the other.
    private const int MostPolls = NetworkedSession.CopyLifetime / NetworkedSession.ChecksumInterval / 2;

    /// Ticks after which a checksum counts that not everybody has sent.
    private const int LatestVote = 120;

    /// In ticks. Whoever plays and says nothing of his raid for so long may have no say. Until then he may be on his own way back, and catch up.
    private const int LongestSilence = 90 * SessionArguments.GameRate;

    /// In ticks. Whoever is there and says nothing for so long doesn't deny that the raid is over for him. A slow machine may
    /// need longer for its first word, and whoever lies about it then is rid of a rival, who keeps what he had brought. But with more time a dead one
    /// could end the raid of whoever has beaten him, minutes later.
    private const int LongestDenial = 20 * SessionArguments.GameRate;

    /// In ticks. So long his own frame serves whoever comes back: time is left for a dead line. Only then is a later one needed, and decided
    /// without him. Before that, a single rival would say what he finds.
    private const int OwnFrameServes = 120 * SessionArguments.GameRate;

    private readonly List<ChecksumPoll> _polls = [];

    /// The newest tick that is decided.
    private ChecksumPoll? _agreed;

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
        _tick - (slot.Own?.Tick ?? 0) > OwnFrameServes && (slot.Member != null || !slot.HasVoted) && _tick - slot.VotedAt > LongestSilence;

    /// It counts what he says of the raid.
    private bool HasSay(Slot slot) => !slot.IsLiar && Counts(slot);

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
        member.Slot.Say(tick, sight);

        // Who waits for a frame, or still runs the wrong one, has no say.
        var hasSay = !member.Slot.IsLiar && (!member.NeedsFrame || tick > member.HelpedAt);

        // Said once, it counts. To count all votes again for each copy would hold up other rooms.
        var isNew = hasSay && !poll.HasVoteOf(member.Slot);
        if (isNew)
        {
            poll.Add(member, sight);
            if (FindFrame(tick, sight.Checksum) is { } frame) member.Slot.Own = frame;
        }
        else if (poll.Result == null) return;

        member.Slot.Vote(_tick);
        if (poll.Result is { } result && (!isNew || result.Squads == null))
        {
            Answer(poll, member, sight);
            return;
        }

        member.NeedsFrame = false;
        Decide(poll);
    }

    private void Decide(ChecksumPoll poll)
    {
        var isDecided = poll.TryDecide(Voters, Squads, SquadsToSeeTheirEnd, FreePlaces, isLate: _tick - poll.Tick > LatestVote);
        if (poll.IsSplit) CallOff(poll);
        if (!isDecided) return;
        if (_agreed == null || poll.Tick > _agreed.Tick) Agree(poll);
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

    private void Agree(ChecksumPoll poll)
    {
        _agreed = poll;
        var result = poll.Result!;
        _isSeenToHaveBegun |= result is { Squads: null, Sight.IsWaiting: false } && poll.Tick >= _mayBeginAt;
        _common = FindFrame(poll.Tick, result.Sight.Checksum) ?? _common;
        foreach (var slot in _slots.Where(result.IsFor))
        {
            slot.IsOver = result.Sight.IsOver(slot);

            // Who had left and came back has an end before him again.
            slot.KnowsEnd &= slot.IsOver;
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
        else if (!poll.Result.IsFor(member.Slot) && HasSay(member.Slot))
        {
            if (!poll.MaySettle) CallOff(poll);
        }
        else if (!member.NeedsFrame || poll.Tick > member.HelpedAt)
        {
            member.NeedsFrame = true;
            member.HelpedAt = int.MaxValue;
            member.TrustsItself = false;
            member.OwesReport = true;
            Queue(member);
            member.Line.Send(_out.Begin(MessageKind.Differs).Tick(poll.Tick).Written, Lane.Certain);
        }
    }

    /// Who was there then may have died since, and leaves the raid to one who was wrong. But most have agreed on a later tick.
    private void CallOff(ChecksumPoll poll)
    {
        if (_agreed is not { Result.Squads: null } || _agreed.Tick < poll.Tick) CallOff();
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
