using Draskel.Lockstep;

namespace Draskel.Online;

/// A player's place in a raid. It belongs to one user until the raid ends, there or not.
public sealed class Slot(int index, string userId, Pass pass)
{
    /// Ticks for which a silent player goes on with what he did last. Then his hands rest: without a line he would run into his death.
    private const int MostRepeated = 60;

    // Hands and checksums come to 70 a second, and whoever catches up says with each picture how far he is.
    // What a bad line holds back for ten seconds comes at once.
    private readonly TokenBucket _words = new(most: 6000, perSecond: 500);

    // No hands come near it: a full box is emptied with some dozen commands of 31 bytes, and what a player brings has 1.5 kB.
    // Others wait for all of it, and whoever comes late gets half a minute's at once.
    private readonly TokenBucket _commands = new(most: 300, perSecond: 15);
    private readonly TokenBucket _bytes = new(most: 32 << 10, perSecond: 1 << 10);

    // Each time he is sent a whole frame: ten times at once, then every ten seconds.
    private readonly TokenBucket _joins = new(most: 100, perSecond: 1);

    // The same when his raid is another one, or he can't use a frame.
    private readonly TokenBucket _frames = new(most: 100, perSecond: 1);

    private readonly PlayerInput[] _inputs = new PlayerInput[128];
    private readonly int[] _inputTicks = new int[128];
    private readonly Queue<Step> _steps = new();
    private PlayerInput _last = PlayerInput.Nobody;
    private int _silentFor;

    private enum Step { Command, PlayerData, Appear, Leave }

    public int Index { get; } = index;
    public string UserId { get; } = userId;

    /// With which he came first. It says who belongs together.
    public Pass Pass { get; } = pass;

    /// He has proven that he knows it, and comes back with it.
    internal string Secret { get; set; } = "";

    /// He is here, or may come back.
    internal bool IsTaken => Member != null || GoneAt != null;

    /// None while the user is away.
    public SessionMember? Member { get; internal set; }

    internal SlotHistory Commands { get; } = new();
    internal SlotHistory PlayerData { get; } = new();

    /// The player has said what he brings along.
    internal bool HasAppeared => PlayerData.Newest > 0;

    /// The player was in the last tick, or will be as soon as his data is.
    internal bool IsExpected { get; private set; }

    internal bool IsPresent => !_last.Absent;

    /// The user has been in the raid before, and knows what happened until then.
    internal bool WasHere { get; set; }

    /// When a user whose line is dead has to be back. If the raid goes on then, his character leaves it.
    internal TimeSpan? GoneAt { get; set; }

    /// The tick in which his hands were heard last, before his line was lost.
    internal int HeardAt { get; set; }

    /// The tick in which he said what he brings along.
    internal int AppearedAt { get; set; } = int.MaxValue;

    /// Whoever was dropped has to stay away until then.
    internal TimeSpan LockedUntil { get; set; }

    /// False when his hands were known for that tick. Only they count of what the player has sent: he doesn't say himself whether he is there.
    internal bool TryStore(int tick, PlayerInput input)
    {
        if (_inputTicks[tick & 127] >= tick) return false;
        _inputs[tick & 127] = new PlayerInput(input.Bits, Repeatable: true);
        _inputTicks[tick & 127] = tick;
        return true;
    }

    /// False for whoever says more than any game does, whatever it is.
    internal bool TrySpeak(TimeSpan now) => _words.TryTake(1, now);

    /// False for whoever comes and goes all the time.
    internal bool TryJoin(TimeSpan now) => _joins.TryTake(10, now);

    /// False for whoever needs frames all the time.
    internal bool TryGetFrame(TimeSpan now) => _frames.TryTake(10, now);

    /// False for more than any player can want.
    internal bool TryAddCommand(ReadOnlySpan<byte> command, TimeSpan now)
    {
        return TryAdd(Commands, command, Step.Command, now);
    }

    internal bool TryAddPlayerData(ReadOnlySpan<byte> data, TimeSpan now)
    {
        IsExpected = true;
        return TryAdd(PlayerData, data, Step.PlayerData, now);
    }

    /// The user has gone. What he had ordered still happens first, one command a tick: otherwise half a raid would stand.
    internal void Leave()
    {
        (Member, GoneAt) = (null, null);

        // The first one leads from the start, seen or not: only a player who goes passes the lead on.
        if (!IsExpected && Index == 0) _steps.Enqueue(Step.Appear);
        if (IsExpected || Index == 0) _steps.Enqueue(Step.Leave);
        IsExpected = false;
    }

    /// What the slot does in a tick. `command` and `playerData` say whether its next ones belong to it.
    internal PlayerInput Close(int tick, out bool command, out bool playerData)
    {
        playerData = TryStep(Step.PlayerData);
        if (playerData) PlayerData.Take();
        var appears = playerData || TryStep(Step.Appear);
        command = (appears || IsPresent) && TryStep(Step.Command);
        if (command) Commands.Take();

        if (!appears && !command && TryStep(Step.Leave)) return _last = PlayerInput.Nobody;
        if (!appears && !IsPresent) return _last;
        if (Member == null) return _last = default;
        _silentFor = _inputTicks[tick & 127] == tick ? 0 : _silentFor + 1;
        return _last = _silentFor == 0 ? _inputs[tick & 127] : IsPresent && _silentFor <= MostRepeated ? _last.Repeated : default;
    }

    private bool TryAdd(SlotHistory items, ReadOnlySpan<byte> item, Step step, TimeSpan now)
    {
        if (!_commands.TryTake(1, now) || !_bytes.TryTake(item.Length, now)) return false;
        items.Add(item.ToArray());
        _steps.Enqueue(step);
        return true;
    }

    private bool TryStep(Step step)
    {
        if (!_steps.TryPeek(out var next) || next != step) return false;
        _steps.Dequeue();
        return true;
    }
}
