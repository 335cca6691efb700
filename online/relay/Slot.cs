using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>A player's place in a raid. It belongs to one user until the raid ends, whether he is there or not.</summary>
public sealed class Slot(int index, string userId, Pass pass)
{
    /// <summary>For how many ticks a silent player's last input is repeated. Then his character stands
    /// still: otherwise, it would run to its death while his connection is broken.</summary>
    private const int MostRepeated = 60;

    // Limits how many messages the player may send. Inputs and checksums are 70 a second, and a player who catches up also sends a message with each drawn
    // frame. After a bad connection has held messages back, ten seconds' worth of them may come at once.
    private readonly TokenBucket _messages = new(most: 6000, perSecond: 500);

    // These two limit commands and player data, because they travel with the ticks: too many would delay all players, and a player who joins late gets half a
    // minute's worth at once. An honest player stays far below: emptying a full box takes some dozen commands of 31 bytes, and a player's data has 1.5 kB.
    private readonly TokenBucket _commands = new(most: 300, perSecond: 15);
    private readonly TokenBucket _bytes = new(most: 32 << 10, perSecond: 1 << 10);

    // Limits how often a player joins, since he is sent a whole frame each time: ten times at once, then every ten seconds.
    private readonly TokenBucket _joins = new(most: 100, perSecond: 1);

    // Limits how often the player gets a frame because his own is wrong, or because he couldn't use the last one: ten times at once, then every ten seconds.
    private readonly TokenBucket _frames = new(most: 100, perSecond: 1);

    private readonly PlayerInput[] _inputs = new PlayerInput[128];
    private readonly int[] _inputTicks = new int[128];
    private readonly Queue<Step> _steps = new();
    private PlayerInput _last = PlayerInput.Nobody;
    private int _silentFor;

    private enum Step { Command, PlayerData, Appear, Leave }

    public int Index { get; } = index;
    public string UserId { get; } = userId;

    /// <summary>The pass with which the user first came. It says which players belong together.</summary>
    public Pass Pass { get; } = pass;

    /// <summary>The user's secret. He has proven that he knows it, and needs it to come back.</summary>
    internal string Secret { get; set; } = "";

    /// <summary>The user is here, or may come back.</summary>
    internal bool IsTaken => Member != null || GoneAt != null;

    /// <summary>Null: the user is away.</summary>
    public SessionMember? Member { get; internal set; }

    internal SlotHistory Commands { get; } = new();
    internal SlotHistory PlayerData { get; } = new();

    /// <summary>The player has sent what he brings along.</summary>
    internal bool HasAppeared => PlayerData.Newest > 0;

    /// <summary>Whether the player has sent his data, and hasn't left since then. His character may still have to appear.</summary>
    internal bool IsExpected { get; private set; }

    internal bool IsPresent => !_last.Absent;

    /// <summary>The user has been in the raid before, and knows what happened until then.</summary>
    internal bool WasHere { get; set; }

    /// <summary>When a user whose connection broke has to be back. If the raid goes on then, his character leaves it. Null: he is here, or has left for good.</summary>
    internal TimeSpan? GoneAt { get; set; }

    /// <summary>The tick in which the user's last input came before his connection was lost.</summary>
    internal int HeardAt { get; set; }

    /// <summary>The tick in which the player first sent what he brings along.</summary>
    internal int AppearedAt { get; set; } = int.MaxValue;

    /// <summary>Until when a user who was locked out has to stay away.</summary>
    internal TimeSpan LockedUntil { get; set; }

    /// <summary>Stores the player's input for a tick. False: it is known already. Only <c>Bits</c> is taken from the player: whether he is present is decided
    /// by the relay.</summary>
    internal bool TryStore(int tick, PlayerInput input)
    {
        if (_inputTicks[tick & 127] >= tick) return false;
        _inputs[tick & 127] = new PlayerInput(input.Bits, Repeatable: true);
        _inputTicks[tick & 127] = tick;
        return true;
    }

    /// <summary>False: the player sends more messages than any game does, whatever they are.</summary>
    internal bool TrySpeak(TimeSpan now) => _messages.TryTake(1, now);

    /// <summary>False: the player comes and goes all the time.</summary>
    internal bool TryJoin(TimeSpan now) => _joins.TryTake(10, now);

    /// <summary>False: the player needs frames all the time.</summary>
    internal bool TryGetFrame(TimeSpan now) => _frames.TryTake(10, now);

    /// <summary>False: the player sends more commands than any player can want to give.</summary>
    internal bool TryAddCommand(ReadOnlySpan<byte> command, TimeSpan now) => TryAdd(Commands, command, Step.Command, now);

    internal bool TryAddPlayerData(ReadOnlySpan<byte> data, TimeSpan now)
    {
        IsExpected = true;
        return TryAdd(PlayerData, data, Step.PlayerData, now);
    }

    /// <summary>Ends the user's place. His remaining commands are still carried out, one in each tick, before his character leaves. Otherwise, what he had
    /// begun could stay half done.</summary>
    internal void Leave()
    {
        Member = null;
        GoneAt = null;

        // The first slot's player leads the session from its start, even if he never sends his data. The simulation replaces a leader only when he leaves, and
        // only a player who has appeared can leave. So he appears here for a moment first.
        if (!IsExpected && Index == 0) _steps.Enqueue(Step.Appear);
        if (IsExpected || Index == 0) _steps.Enqueue(Step.Leave);
        IsExpected = false;
    }

    /// <summary>The slot's input for a tick. <c>command</c> and <c>playerData</c>: whether its next command or player data belongs to that tick.</summary>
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
        if (_silentFor == 0) _last = _inputs[tick & 127];
        else if (IsPresent && _silentFor <= MostRepeated) _last = _last.Repeated;
        else _last = default;
        return _last;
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
