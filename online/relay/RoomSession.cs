using Draskel.Lockstep;

namespace Draskel.Online;

/// The raid of one room as its relay sees it: it decides which inputs each tick holds, tells everybody, and steps it too.
public sealed partial class RoomSession
{
    /// Who joins within this time is told all that has happened, as if he had been there.
    private const int SecondsToHearAll = 30;

    /// After this time nobody comes in who hasn't been there: whoever asks for a room of its name wants another raid.
    private const int SecondsToJoin = 60;

    /// Whoever has come last has to see the raid before he can say what he brings along. After this time only those may who have said it before:
    /// a mate who waited here would else walk into a fight as soon as he is needed.
    private const int SecondsToAppear = SecondsToJoin + 15;

    /// Who is disconnected keeps his place for so long.
    internal const int SecondsPlaceIsKept = 60;

    /// Who has come back to a raid that nobody else plays is waited for so long: slow machines need a minute until he can play.
    private const int SecondsToCatchUp = 90;

    /// No mode's raid takes half of it. Who is still there then only fills memory.
    internal static readonly TimeSpan LongestRaid = TimeSpan.FromHours(1);

    /// Whoever sent more than any player can stays away for so long.
    private static readonly TimeSpan LockTime = TimeSpan.FromSeconds(60);

    /// So many ticks can be sent again, or to those who join early. Who lacks more gets a frame. A raid whose players are all silent goes no
    /// further than this.
    private const int KeptTicks = 60 * SessionArguments.GameRate;

    /// After a pause of the relay time goes on from there instead of closing all missed ticks at once.
    private const int MostTicksAtOnce = 60;

    /// Rooms close their ticks at one of so many moments.
    private const int BeatsInTick = 4;
    private static readonly TimeSpan Beat = TimeSpan.FromTicks(TimeSpan.TicksPerSecond / SessionArguments.GameRate / BeatsInTick);
    private static readonly TimeSpan TickLength = Beat * BeatsInTick;

    /// What travels in one piece on every line.
    private const int MostPacketBytes = 1000;

    /// Nobody is silent for so many ticks by chance.
    private const int LongSilence = 10;

    private readonly int _slotCount;
    private readonly int _seed;
    private readonly SessionRules _rules;
    private readonly Func<Action, Task> _run;
    private readonly List<Slot> _slots = [];
    private readonly List<SessionMember> _members = [];
    private readonly byte[][] _records = new byte[KeptTicks][];
    private readonly byte[] _record = new byte[TickRecord.MaxBytes];
    private readonly MessageWriter _out = new();

    /// What the newest tick held, and room for the next one.
    private PlayerInput[] _inputs;
    private PlayerInput[] _nextInputs;
    private RaidPlan? _plan;
    private int _tick;
    private TimeSpan _now;

    /// When the next tick closes. None until the first player's data has come.
    private TimeSpan? _nextClose;

    /// When everybody has to go. None until then, too.
    private TimeSpan? _end;

    /// `seed`: what the raid's chance begins with. No player may choose it, or he would choose the raid.
    /// `run`: does what takes long, on other threads. None: here and now.
    public RoomSession(int slots, int seed, SessionRules rules, Func<Action, Task>? run = null)
    {
        (_slotCount, _seed, _rules, _run) = (slots, seed, rules, run ?? SteppedRaid.AtOnce);
        _inputs = Baseline.Empty(slots).Inputs;
        _nextInputs = Baseline.Empty(slots).Inputs;
    }

    public int Tick => _tick;

    public IReadOnlyList<SessionMember> Members => _members;

    public bool IsEarly => _tick <= SecondsToHearAll * SessionArguments.GameRate;

    public bool IsOpen => _tick <= SecondsToJoin * SessionArguments.GameRate;

    /// Those whose lines broke may come back, and could go on without anybody else. Until then the raid stands still.
    internal IEnumerable<Slot> Away => _slots.Where(static slot => slot.GoneAt != null);

    /// None: he was never here.
    internal Slot? SlotOf(string userId) => _slots.Find(slot => slot.UserId == userId);

    /// For good, unlike somebody whose line broke.
    public bool HasLeft(string userId) => SlotOf(userId) is { IsTaken: false };

    /// As many others of his squad are there, or may come back, as it has places. Who leaves a squad stays in its raid, and the next one could
    /// come in besides.
    internal bool IsOneTooMany(string userId, Pass pass) =>
        pass.IsChecked && _slots.Count(slot => slot.UserId != userId && slot.Pass.Squad == pass.Squad && slot.IsTaken) >= Pass.SquadSize;

    /// When there is something to do next, without a message.
    public TimeSpan? NextClose => _nextClose;

    /// How long a user has to stay away yet.
    public TimeSpan LockOf(string userId) =>
        SlotOf(userId) is { } slot && slot.LockedUntil > _now ? slot.LockedUntil - _now : default;

    internal bool IsMatch => _slots is [{ Pass.IsMatch: true }, ..];

    /// Gives a user his place: the one he had, or the next free one. None when all belong to others.
    /// If he seems to be here still, that connection is dead or somewhere else: it ends.
    public SessionMember? Enter(string userId, IMemberConnection line, Pass? pass = null)
    {
        var slot = SlotOf(userId);
        if (slot == null)
        {
            if (_slots.Count == _slotCount) return null;
            _slots.Add(slot = new Slot(_slots.Count, userId, pass ?? Pass.Unchecked));
        }

        if (slot.Member is { } old)
        {
            Lose(old);
            old.Line.Kick("Its player has come over another one.");
        }

        slot.GoneAt = null;
        slot.Member = new SessionMember(slot, line) { CatchesUpUntil = slot.HeardAt > 0 ? _now + TimeSpan.FromSeconds(SecondsToCatchUp) : default };
        _members.Add(slot.Member);
        return slot.Member;
    }

    /// The member wants to go, or has to.
    public void Leave(SessionMember member)
    {
        if (!_members.Remove(member)) return;
        var user = member.Slot.UserId;
        EndPlace(member.Slot);
        SendGuestsHome(user, metAt: _tick);
    }

    /// The member's line is dead. He may find another one.
    public void Lose(SessionMember member)
    {
        if (!_members.Remove(member)) return;
        (member.Slot.Member, member.Slot.GoneAt) = (null, _now + TimeSpan.FromSeconds(SecondsPlaceIsKept));

        // His line may have broken again before he was back in the raid.
        if (member.HasPlayed) member.Slot.HeardAt = member.HeardAt;
    }

    /// A user who isn't here hears by then at the latest what the raid leaves him. 0: it has left him all that it can.
    internal int SecondsUntilEnd(string userId) => SlotOf(userId) is not { IsTaken: true } slot ? 0
        : Math.Clamp((int)Math.Ceiling(((slot.GoneAt ?? _now) - _now).TotalSeconds), 1, SecondsPlaceIsKept);

    /// A user whose line broke stays away: nobody waits for him any longer.
    public void GiveUp(string userId)
    {
        if (SlotOf(userId) is not { GoneAt: not null } left) return;
        EndPlace(left);

        // Nobody is away for longer than that, whatever his game has said meanwhile.
        SendGuestsHome(userId, Math.Max(left.HeardAt, _tick - (ReconnectInformation.SecondsToComeBack * SessionArguments.GameRate)));
    }

    /// The room has closed, also for those who might still have come back: for all at once, and each is left what the last one would be.
    public void End()
    {
        _members.Clear();
        _slots.FindAll(static slot => slot.IsTaken).ForEach(TellFate);
        _raid?.End();
    }

    /// Those who have come to play with their leader and never met him: he was there for the last time at that tick.
    private void SendGuestsHome(string leader, int metAt)
    {
        foreach (var guest in _slots.FindAll(guest => guest.IsTaken && guest.Pass is { IsLed: true } pass && pass.Leader == leader && guest.AppearedAt >= metAt))
        {
            if (guest.Member is { } member) SendHome(member, DisconnectCause.LeaderGone);

            // A character that waits there would be lost with its kit.
            else if (!guest.HasAppeared) EndPlace(guest);
        }
    }

    private void EndPlace(Slot slot)
    {
        TellFate(slot);
        slot.Leave();
    }

    /// Closes every tick whose time has come. False when there was none.
    public bool Advance(TimeSpan now)
    {
        _now = now;
        _raid?.Advance();
        if (now > _end) _members.ToList().ForEach(member => Kick(member, "No raid is so long."));
        var before = _tick;
        if (now - _nextClose > MostTicksAtOnce * TickLength) _nextClose = NextBeat(now);
        while (_nextClose <= now)
        {
            if (IsPlayed && _raid!.Behind < MostTicksBehindRaid) CloseTick();
            _nextClose += TickLength;
        }

        AskForFrames();
        _raid?.Advance();
        return _tick > before;
    }

    /// Somebody plays who has come so far. Who only looks on doesn't count, or the last one's character would stand there for everybody to hit while
    /// his line is broken. Nor does who has come back and can't play yet: his own would.
    private bool IsPlayed =>
        _members.Exists(member => member.IsPlaying && Counts(member.Slot) && !IsComingBack(member) && _tick - member.Have < KeptTicks - 1);

    private bool IsComingBack(SessionMember member) => !member.HasPlayed && _now < member.CatchesUpUntil;

    /// The raid is played for him. Where nobody takes part any more, it goes on for those who look on.
    private bool Counts(Slot slot) => TakesPart(slot) || (slot.IsTaken && !_slots.Exists(TakesPart));

    private bool TakesPart(Slot slot) => !IsOver(slot) && (slot.Member != null || slot.GoneAt > _now);

    /// The next of the moments that all rooms share: a relay that sends less often holds more of them.
    private static TimeSpan NextBeat(TimeSpan now) => TimeSpan.FromTicks((now.Ticks + Beat.Ticks - 1) / Beat.Ticks * Beat.Ticks);

    private void CloseTick()
    {
        _tick++;
        var (commands, players) = (0, 0);
        var items = new List<byte[]>();
        foreach (var slot in _slots)
        {
            if (slot.GoneAt <= _now) EndPlace(slot);
            _nextInputs[slot.Index] = slot.Close(_tick, out var command, out var playerData);
            if (command)
            {
                commands |= 1 << slot.Index;
                items.Add(slot.Commands[slot.Commands.Taken]);
            }

            if (!playerData) continue;
            players |= 1 << slot.Index;
            items.Add(slot.PlayerData[slot.PlayerData.Taken]);
        }

        var length = TickRecord.Write(_record, _inputs, _nextInputs, commands, players);
        _records[_tick % KeptTicks] = _record[..length];
        _raid!.Add(new(_records[_tick % KeptTicks], [.. items]));
        (_inputs, _nextInputs) = (_nextInputs, _inputs);

        foreach (var member in _members)
        {
            if (!member.IsPlaying) continue;

            // What it lacks is gone here too: only a frame helps.
            if (_tick - member.Have >= KeptTicks) member.NextFrame ??= _tick;
            SendTicks(member);
        }
    }

    private void SendTicks(SessionMember member)
    {
        var silence = member.HasPlayed ? _tick - member.HeardAt : 0;
        if (silence > LongSilence)
        {
            // The line may be dead, or the machine busy. The first packet that is heard again brings everything.
            if (silence % (silence < SessionArguments.GameRate ? 3 : 20) == 0)
                SendTicks(member, Math.Max(member.Have + 1, _tick - MostTicksAtOnce), MessageChannel.Quick);
            return;
        }

        // The two before it go along: one lost packet hurts nobody.
        SendTicks(member, _tick - 2, MessageChannel.Quick);
        if (member.Missing == 0 || _tick < member.NextRepetition) return;

        SendTicks(member, member.Have + 1, MessageChannel.Quick, member.Missing);
        member.NextRepetition = _tick + member.RoundTrip + 2;
    }

    /// Sends the ticks from one on, in as many messages as they need.
    private void SendTicks(SessionMember member, int first, MessageChannel lane, int count = int.MaxValue)
    {
        first = Math.Max(first, Math.Max(_tick - KeptTicks, 0) + 1);
        for (var left = Math.Min(count, _tick - first + 1); left > 0;)
        {
            _out.Begin(MessageKind.Ticks).Tick(first).Byte(member.EarlyTick).Short(member.Early ?? short.MinValue);
            member.Early = null;
            for (; left > 0 && _out.Written.Length + TickRecord.MaxBytes <= MostPacketBytes; left--)
                _out.Bytes(_records[first++ % KeptTicks]);
            member.Line.Send(_out.Written, lane);
        }
    }
}
