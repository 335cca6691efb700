namespace Draskel.Lockstep;

/// <summary>Runs a session for the relay, with confirmed ticks only. Its frame counts as the true one, even if a player's machine has a different frame. Only
/// for one thread at a time.</summary>
public sealed class Referee : IDisposable
{
    private readonly Frame _frame;
    private readonly TickData _data;
    private readonly PlayerInput[] _inputs;
    private readonly int[] _commands, _players;

    /// <summary>The newest frame that machines compare with each other. Null: no such tick has run yet.</summary>
    private FrameToCompare? _copy;
    private Baseline? _baseline;
    private byte[]? _packed;

    private Referee(SessionContext context)
    {
        _frame = new Frame(context, verified: true);
        _data = new TickData(context.PlayerCount);
        _inputs = Baseline.Empty(context.PlayerCount).Inputs;
        _commands = new int[context.PlayerCount];
        _players = new int[context.PlayerCount];
        Simulator.Start(_frame);
        context.Events.Drop();
    }

    /// <summary>The relay's own frame. For trials that change it on purpose, to see what the players' machines do.</summary>
    public Frame Frame => _frame;

    /// <summary>Starts a session. Null: the plan can't be played.</summary>
    public static Referee? Begin(SessionRules rules, RaidPlan plan, int slots, int seed)
    {
        if (rules.MakeConfig(plan, seed) is not { } config) return null;
        var context = new SessionContext(rules.Definition, config, new AssetDatabase(rules.Assets), slots, SessionArguments.GameRate);
        context.Log.Written = (level, line) =>
        {
            if (level == LogLevel.Error) rules.Log?.Invoke($"A raid's rules failed: {line}");
        };
        return new(context);
    }

    /// <summary>Runs a tick. Null: machines don't compare their frames after this tick.</summary>
    public RefereeReport? Step(RefereeTick tick)
    {
        var context = _frame.Context;
        _data.Clear();
        TickRecord.Read(tick.Record, _inputs, out var commands, out var players);
        _inputs.CopyTo(_data.Inputs);
        var item = 0;
        for (var slot = 0; slot < _inputs.Length; slot++)
        {
            if ((commands & (1 << slot)) != 0)
            {
                _data.Commands[slot] = context.Definition.Commands.Decode(tick.Items[item++], context.Log);
                _commands[slot]++;
            }

            if ((players & (1 << slot)) == 0) continue;
            _data.Players[slot] = context.DecodeSentPlayer(tick.Items[item++]);
            _players[slot]++;
        }

        Simulator.Step(_frame, _data);
        context.Events.Drop();
        return _frame.Number % NetworkedSession.ChecksumInterval == 0 ? Look() : null;
    }

    /// <summary>The newest frame that machines compare, to send it to a player's machine that has none or a wrong one. Null: no such tick has run
    /// yet.</summary>
    public SentFrame? Pack() => _copy == null ? null : new(_baseline!, _packed ??= FrameSnapshot.Pack(_copy));

    public void Dispose() => _frame.Dispose();

    private RefereeReport Look()
    {
        _copy = FrameToCompare.Of(_frame, _copy?.Buffer);
        _packed = null;
        _baseline = new(_frame.Number, _copy.Checksum, [.. _inputs], [.. _commands], [.. _players]);
        var over = 0;
        var fates = new PlayerLeaveResult[_inputs.Length];
        foreach (var system in _frame.Context.Systems.OfType<IPlayerEndRule>())
        {
            for (var slot = 0; slot < fates.Length; slot++)
            {
                var player = PlayerHandle.OfSlot(slot);
                if (system.IsOver(_frame, player)) over |= 1 << slot;
                var among = system.FateOf(_frame, player, isLast: false)?.ToByteArray();
                var last = system.FateOf(_frame, player, isLast: true)?.ToByteArray();
                fates[slot] = new(among, last);
            }
        }

        return new(_baseline, over, fates);
    }
}

/// <summary>All that is needed to run a tick. <c>Record</c>: its <c>TickRecord</c>. <c>Items</c>: the commands and players' data that belong to it, slot by
/// slot. A slot's command comes before its player's data.</summary>
public readonly record struct RefereeTick(byte[] Record, byte[][] Items);

/// <summary>What a player would keep if he left the session now, as the game's own data. <c>Among</c>: what he would keep if other players stay. <c>Last</c>:
/// what he would keep if he is the last player. Null: he would lose nothing.</summary>
public readonly record struct PlayerLeaveResult(byte[]? Among, byte[]? Last);

/// <summary>The state of the session after a tick in which machines compare their frames. <c>Over</c>: a bit for each slot for which the session is
/// over.</summary>
public sealed record RefereeReport(Baseline Baseline, int Over, IReadOnlyList<PlayerLeaveResult> Ends)
{
    public int Tick => Baseline.Tick;

    public bool IsOver(int slot) => (Over & (1 << slot)) != 0;
}

/// <summary>A frame on its way to a player's machine.</summary>
public sealed record SentFrame(Baseline Baseline, byte[] Packed)
{
    public int Tick => Baseline.Tick;

    public void Write(MessageWriter to)
    {
        Baseline.Write(to.Begin(MessageKind.SnapshotArrived));
        to.Bytes(Packed);
    }
}
