namespace Draskel.Lockstep;

/// <summary>A session whose players all sit at this machine. Nothing is predicted: every tick is verified at once.</summary>
public sealed class LocalSession : Session
{
    /// <summary>How many ticks run for one picture at most. If the program has hung for a while, the raid continues where it was, and doesn't make up for the
    /// lost time.</summary>
    private const int MostTicksAtOnce = 5;

    private readonly TickData _data;
    private readonly Queue<byte[]>[] _commands;
    private readonly byte[]?[] _players;
    private readonly ITickRecorder? _recorder;
    private readonly long _tickLength;
    private long _waiting;

    public LocalSession(SessionArguments arguments) : base(arguments)
    {
        var context = arguments.CreateContext();
        var frame = new Frame(context, verified: true);
        _data = new TickData(context.PlayerCount);
        _commands = [.. Enumerable.Range(0, context.PlayerCount).Select(_ => new Queue<byte[]>())];
        _players = new byte[]?[context.PlayerCount];
        _recorder = arguments.Recorder;
        _tickLength = TimeSpan.TicksPerSecond / context.UpdateRate;
        Game = new Game(this, context, frame, frame);
        Simulator.Start(frame);
        _recorder?.Started(frame);
    }

    public override Fixed TickFraction => Fixed.FromRaw(Math.Min(_waiting, _tickLength) * 65536 / _tickLength);

    /// <summary>Runs this many ticks now, whatever the clock says.</summary>
    public void Step(int ticks = 1)
    {
        for (var i = 0; i < ticks && !IsOver; i++)
        {
            Tick(TimeSpan.Zero);
            if (!IsOver) RunTick();
            DeliverEvents();
        }
    }

    protected override void Advance(TimeSpan elapsed)
    {
        _waiting = Math.Min(_waiting + elapsed.Ticks, (MostTicksAtOnce + 1) * _tickLength - 1);
        while (_waiting >= _tickLength && !IsOver)
        {
            _waiting -= _tickLength;
            RunTick();
        }
    }

    internal override void Send(int slot, byte[] command) => _commands[slot].Enqueue(command);

    internal override void SendPlayerData(int slot, byte[] data) => _players[slot] = data;

    private void RunTick()
    {
        var game = Game!;
        var context = game.Context;
        _data.Clear();
        for (var i = 0; i < LocalSlots.Count; i++) _data.Inputs[LocalSlots[i]] = Callbacks.PollInput(game, LocalSlots[i]);
        for (var slot = 0; slot < _commands.Length; slot++)
        {
            if (_commands[slot].TryDequeue(out var command)) _data.Commands[slot] = context.Definition.Commands.Decode(command, context.Log);
            if (_players[slot] is not { } player) continue;
            _players[slot] = null;
            _data.Players[slot] = context.DecodePlayer(player);
        }

        game.Transforms.Remember(game.Verified);
        Simulator.Step(game.Verified, _data);
        _recorder?.Stepped(game.Verified, _data);
        Callbacks.OnSimulated(game);
    }
}
