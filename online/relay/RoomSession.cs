using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>The raid of one room on its relay. It decides which inputs belong to each tick, sends them to all members, and also runs the raid itself.</summary>
public sealed partial class RoomSession
{
    /// <summary>How long after the raid's start a new player still steps it from its first tick, as if he had been there.</summary>
    private const int SecondsToHearAll = 30;

    /// <summary>How long after the raid's start new players still get in.</summary>
    private const int SecondsToJoin = 60;

    /// <summary>How long after the raid's start a player's character may appear for the first time. That is a little longer than <c>SecondsToJoin</c>, since
    /// the last player to join has to load the raid before he can send his data. If it were much longer, a player could wait outside and appear in the middle
    /// of his squad mate's fight.</summary>
    private const int SecondsToAppear = SecondsToJoin + 15;

    /// <summary>How long a disconnected player keeps his place.</summary>
    internal const int SecondsPlaceIsKept = 60;

    /// <summary>How long a raid that nobody else plays waits for a player who has come back. Slow machines need a minute until he can play.</summary>
    private const int SecondsToCatchUp = 90;

    /// <summary>At most how long a raid goes on. No mode takes half of that, and players who are still there then only fill memory.</summary>
    internal static readonly TimeSpan LongestRaid = TimeSpan.FromHours(1);

    /// <summary>How long a player is locked out after he has sent more than an honest player can.</summary>
    private static readonly TimeSpan LockTime = TimeSpan.FromSeconds(60);

    /// <summary>How many ticks are kept, for members who missed some and for players who join early. A member who misses more than these gets a frame
    /// instead.</summary>
    private const int KeptTicks = 60 * SessionArguments.GameRate;

    /// <summary>At most how many ticks are closed at once. If the relay has paused for longer, it leaves out all ticks that it has missed, and the raid goes on
    /// from where it was.</summary>
    private const int MostTicksAtOnce = 60;

    /// <summary>How many moments within a tick there are at which rooms may close their ticks: see <c>NextBeat</c>.</summary>
    private const int BeatsInTick = 4;
    private static readonly TimeSpan Beat = TimeSpan.FromTicks(TimeSpan.TicksPerSecond / SessionArguments.GameRate / BeatsInTick);
    internal static readonly TimeSpan TickLength = Beat * BeatsInTick;

    /// <summary>At most how many bytes of ticks one message holds, so that it fits into a single packet on every connection.</summary>
    private const int MostPacketBytes = 1000;

    /// <summary>After how many silent ticks a member counts as silent. Shorter gaps are only lost packets.</summary>
    private const int LongSilence = 10;

    /// <summary>If all players have been silent for so many ticks, the raid waits for them.</summary>
    private const int MostSilence = 2 * SessionArguments.GameRate;

    private readonly int _slotCount;
    private readonly int _seed;
    private readonly SessionRules _rules;
    private readonly Func<Action, Task> _run;
    private readonly List<Slot> _slots = [];
    private readonly List<SessionMember> _members = [];
    private readonly byte[][] _records = new byte[KeptTicks][];
    private readonly byte[] _record = new byte[TickRecord.MaxBytes];
    private readonly MessageWriter _out = new();

    /// <summary>The inputs of the newest tick, and room for those of the next one.</summary>
    private PlayerInput[] _inputs;
    private PlayerInput[] _nextInputs;
    private RaidPlan? _plan;
    private int _tick;
    private TimeSpan _now;

    /// <summary>When the next tick closes. Null: the first player's data hasn't come.</summary>
    private TimeSpan? _nextClose;

    /// <summary>When the raid ends for all who are still there. Null: the raid hasn't begun, since the first player's data is missing.</summary>
    private TimeSpan? _end;

    /// <summary><c>seed</c>: the seed of the raid's random numbers. Players must not choose it, or they could choose the raid. <c>run</c>: starts long work on
    /// another thread. Null: the work runs at once, on the caller's thread.</summary>
    public RoomSession(int slots, int seed, SessionRules rules, Func<Action, Task>? run = null)
    {
        _slotCount = slots;
        _seed = seed;
        _rules = rules;
        _run = run ?? SteppedRaid.AtOnce;
        _inputs = Baseline.Empty(slots).Inputs;
        _nextInputs = Baseline.Empty(slots).Inputs;
    }

    public int Tick => _tick;

    public IReadOnlyList<SessionMember> Members => _members;

    public bool IsEarly => _tick <= SecondsToHearAll * SessionArguments.GameRate;

    public bool IsOpen => _tick <= SecondsToJoin * SessionArguments.GameRate;

    /// <summary>Users whose connection broke, and who may come back. If nobody else plays, the raid stands still until one of them is back or all have lost
    /// their places.</summary>
    internal IEnumerable<Slot> Away => _slots.Where(static slot => slot.GoneAt != null);

    /// <summary>Null: the user was never here.</summary>
    internal Slot? SlotOf(string userId) => _slots.Find(slot => slot.UserId == userId);

    /// <summary>Whether the user has left for good, unlike one whose connection broke.</summary>
    public bool HasLeft(string userId) => SlotOf(userId) is { IsTaken: false };

    /// <summary>Whether the user's squad has no place left for him in this raid: other members have them all, or may come back to them. A player who leaves his
    /// squad keeps his place in its raid, so the squad's next member can't come in as well.</summary>
    internal bool IsOneTooMany(string userId, Pass pass)
    {
        if (!pass.IsChecked) return false;
        var others = _slots.Count(slot => slot.UserId != userId && slot.Pass.Squad == pass.Squad && slot.IsTaken);
        return others >= Pass.SquadSize;
    }

    /// <summary>When <c>Advance</c> has something to do next, even if no message arrives.</summary>
    public TimeSpan? NextClose => _nextClose;

    /// <summary>How much longer a user is locked out.</summary>
    public TimeSpan LockOf(string userId) =>
        SlotOf(userId) is { } slot && slot.LockedUntil > _now ? slot.LockedUntil - _now : default;

    internal bool IsMatch => _slots is [{ Pass.IsMatch: true }, ..];

    /// <summary>Gives a user his place: the one he had, or the next free one. Null: all places belong to others.
    /// If he still seems to be here, his old connection ends: it is dead, or another game's.</summary>
    public SessionMember? Enter(string userId, IMemberConnection connection, Pass? pass = null)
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
            old.Connection.Kick("Its player has come over another one.");
        }

        slot.GoneAt = null;
        var catchesUpUntil = slot.HeardAt > 0 ? _now + TimeSpan.FromSeconds(SecondsToCatchUp) : default;
        slot.Member = new SessionMember(slot, connection) { CatchesUpUntil = catchesUpUntil };
        _members.Add(slot.Member);
        return slot.Member;
    }

    /// <summary>Ends the raid for a member who leaves or is removed: his character leaves it, too. If only his connection broke, call <c>Lose</c> instead. Then
    /// his character waits for him.</summary>
    public void Leave(SessionMember member)
    {
        if (!_members.Remove(member)) return;
        var user = member.Slot.UserId;
        EndPlace(member.Slot);
        SendGuestsHome(user, metAt: _tick);
    }

    /// <summary>Removes a member whose connection is dead. Its player may come back over another connection.</summary>
    public void Lose(SessionMember member)
    {
        if (!_members.Remove(member)) return;
        member.Slot.Member = null;
        member.Slot.GoneAt = _now + TimeSpan.FromSeconds(SecondsPlaceIsKept);

        // `HeardAt` only changes if the player was back in the raid. Otherwise, his new connection broke while he was still loading it.
        if (member.HasPlayed) member.Slot.HeardAt = member.HeardAt;
    }

    /// <summary>How many seconds it takes at most until it is certain what the raid leaves a user who isn't here. 0: it is certain already.</summary>
    internal int SecondsUntilEnd(string userId)
    {
        if (SlotOf(userId) is not { IsTaken: true } slot) return 0;
        // The relay notices a dead connection only after a while. Until then, the whole time is left.
        var left = slot.GoneAt is { } end ? end - _now : TimeSpan.FromSeconds(SecondsPlaceIsKept);
        return Math.Clamp((int)Math.Ceiling(left.TotalSeconds), 1, SecondsPlaceIsKept);
    }

    /// <summary>Ends the place of a user whose connection broke, since he doesn't come back.</summary>
    public void GiveUp(string userId)
    {
        if (SlotOf(userId) is not { GoneAt: not null } left) return;
        EndPlace(left);

        // `HeardAt` comes from the leader's own messages, so he may have been in the raid for longer. But he can't have been gone for more than
        // `SecondsToComeBack`: his place would have ended by then.
        SendGuestsHome(userId, Math.Max(left.HeardAt, _tick - (ReconnectInformation.SecondsToComeBack * SessionArguments.GameRate)));
    }

    /// <summary>Ends the raid because the room has closed, also for users who might still have come back. They all leave at once, so each keeps what the last
    /// player in the raid would keep.</summary>
    public void End()
    {
        _members.Clear();
        _slots.FindAll(static slot => slot.IsTaken).ForEach(TellFate);
        _raid?.End();
    }

    /// <summary>Sends guests home who have come to play with their leader and never met him. <c>metAt</c>: the last tick in which he was there.</summary>
    private void SendGuestsHome(string leader, int metAt)
    {
        var guests = _slots.FindAll(slot => slot.IsTaken && slot.Pass.IsLed && slot.Pass.Leader == leader);
        foreach (var guest in guests.FindAll(guest => guest.AppearedAt >= metAt))
        {
            if (guest.Member is { } member) SendHome(member, DisconnectCause.LeaderGone);

            // A guest whose connection broke loses his place only if he has no character in the raid. Otherwise, the character would be lost with its kit.
            else if (!guest.HasAppeared) EndPlace(guest);
        }
    }

    private void EndPlace(Slot slot)
    {
        TellFate(slot);
        slot.Leave();
    }

    /// <summary>Closes the ticks whose time has come, unless the raid stands still. False: no tick was closed.</summary>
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

    /// <summary>Whether the raid goes on: at least one player is there whose game isn't silent or a minute behind. Spectators only count once the raid is over
    /// for all players. Players who have come back don't count for the first <c>SecondsToCatchUp</c>, while they load the raid: their characters would stand
    /// there for everybody to hit.</summary>
    private bool IsPlayed => _members.Exists(member => KeepsUp(member) && !IsSilent(member) && Counts(member.Slot) && !IsComingBack(member));

    private bool KeepsUp(SessionMember member) => member.IsPlaying && _tick - member.Have < KeptTicks - 1;

    /// <summary>Whether the member's game stands still, for example because its window is minimised while nobody else plays.</summary>
    private bool IsSilent(SessionMember member) => member.HasPlayed && _tick - member.HeardAt > MostSilence;

    private bool IsComingBack(SessionMember member) => !member.HasPlayed && _now < member.CatchesUpUntil;

    /// <summary>Whether the raid goes on for this slot's user: he is still playing, or may come back. Once it is over for all players, it goes on for those who
    /// watch.</summary>
    private bool Counts(Slot slot) => TakesPart(slot) || (slot.IsTaken && !_slots.Exists(TakesPart));

    private bool TakesPart(Slot slot) => !IsOver(slot) && (slot.Member != null || slot.GoneAt > _now);

    /// <summary>Rounds a time up to the next moment at which rooms close their ticks. All rooms share these moments, so the relay sends less often, and can
    /// hold more rooms.</summary>
    private static TimeSpan NextBeat(TimeSpan now) => TimeSpan.FromTicks((now.Ticks + Beat.Ticks - 1) / Beat.Ticks * Beat.Ticks);

    private void CloseTick()
    {
        _tick++;
        var commands = 0;
        var players = 0;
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

            // The relay no longer keeps all ticks that the member lacks. Only a frame can bring it up to date.
            if (_tick - member.Have >= KeptTicks) member.NextFrame ??= _tick;
            SendTicks(member);
        }
    }

    private void SendTicks(SessionMember member)
    {
        var silence = member.HasPlayed ? _tick - member.HeardAt : 0;
        if (silence > LongSilence)
        {
            // The member is silent: its connection may be dead, or its machine busy. It is sent messages less often, but each one brings as many missing ticks
            // as possible, so that the first one that arrives helps.
            if (silence % (silence < SessionArguments.GameRate ? 3 : 20) == 0)
                SendTicks(member, Math.Max(member.Have + 1, _tick - MostTicksAtOnce), MessageChannel.Quick);
            return;
        }

        // The two ticks before the newest are sent again each time, so that a single lost packet does no harm.
        SendTicks(member, _tick - 2, MessageChannel.Quick);
        if (member.Missing == 0 || _tick < member.NextRepetition) return;

        // A member who is far behind has lost ticks everywhere, and the relay knows only of the first gap. If it closed one gap in each round trip, the member
        // would stay behind.
        var isFarBehind = _tick - member.Have > SessionArguments.GameRate;
        SendTicks(member, member.Have + 1, MessageChannel.Quick, Math.Max(member.Missing, isFarBehind ? MostTicksAtOnce : 0));
        member.NextRepetition = _tick + member.RoundTrip + 2;
    }

    /// <summary>Sends the ticks from <c>first</c> on, in as many messages as they need.</summary>
    private void SendTicks(SessionMember member, int first, MessageChannel channel, int count = int.MaxValue)
    {
        first = Math.Max(first, Math.Max(_tick - KeptTicks, 0) + 1);
        for (var left = Math.Min(count, _tick - first + 1); left > 0;)
        {
            _out.Begin(MessageKind.Ticks).Tick(first).Byte(member.EarlyTick).Short(member.Early ?? short.MinValue);
            member.Early = null;
            for (; left > 0 && _out.Written.Length + TickRecord.MaxBytes <= MostPacketBytes; left--)
                _out.Bytes(_records[first++ % KeptTicks]);
            member.Connection.Send(_out.Written, channel);
        }
    }
}
