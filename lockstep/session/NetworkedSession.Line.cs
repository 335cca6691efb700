namespace Draskel.Lockstep;

public sealed partial class NetworkedSession
{
    /// One wrong value soon makes many: the first ones tell the most.
    private const int MostReportedFields = 20;

    private readonly SessionArguments _arguments;
    private readonly ISessionLine _line;
    private readonly MessageWriter _out = new();

    private SessionContext? _context;
    private bool _resynced;

    public NetworkedSession(SessionArguments arguments, ISessionLine line) : base(arguments)
    {
        _arguments = arguments;
        _line = line;
        _line.Send(_out.Begin(MessageKind.Join).Byte(arguments.UpdateRate).Bytes(arguments.Config.ToByteArray()).Written, Lane.Certain);
    }

    public override void Receive()
    {
        while (!IsOver && _line.TryReceive(out var message)) Take(new MessageReader(message));
    }

    internal override void Send(int slot, byte[] command) =>
        _line.Send(_out.Begin(MessageKind.Command).Bytes(command).Written, Lane.Certain);

    internal override void SendPlayerData(int slot, byte[] data) =>
        _line.Send(_out.Begin(MessageKind.PlayerData).Bytes(data).Written, Lane.Certain);

    protected override void Leave() => _line.Send(_out.Begin(MessageKind.Leave).Written, Lane.Certain);

    private void Take(MessageReader message)
    {
        if (message.Kind == MessageKind.Start) TakeStart(ref message);
        if (_context == null) return;
        switch (message.Kind)
        {
            case MessageKind.Ticks:
                TakeTicks(ref message);
                break;
            case MessageKind.SlotCommand:
                _confirmed.StoreCommand(message.Byte(), message.Tick(), message.Rest());
                break;
            case MessageKind.SlotPlayerData:
                _confirmed.StorePlayerData(message.Byte(), message.Tick(), message.Rest());
                break;
            case MessageKind.Agreed:
                _copies.Agree(message.Tick());
                break;
            case MessageKind.Differs:
                _context.Log.Error($"Tick {message.Tick()} isn't here what it is for the others. Their frame is on its way.");
                break;
            case MessageKind.SnapshotWanted:
                SendSnapshot(_context, message.Tick());
                break;
            case MessageKind.SnapshotArrived:
                TakeSnapshot(_context, Baseline.Read(ref message, _context.PlayerCount), message.Rest());
                break;
            case MessageKind.PeerReport:
                _context.Log.Warning($"Player {message.Byte()} had another raid: {System.Text.Encoding.UTF8.GetString(message.Rest())}");
                break;
        }
    }

    private void TakeStart(ref MessageReader message)
    {
        var (slot, slots, updateRate, tick) = (message.Byte(), message.Byte(), message.Byte(), message.Tick());
        if (_context != null || slots > TickRecord.MaxSlots || slot >= slots || updateRate == 0) return;

        LocalSlots = [slot];
        _context = _arguments.CreateContext(message.Rest(), slots, updateRate);
        _confirmed = new ConfirmedTicks(slots);
        _data = new TickData(slots);
        _clock = new SteeredClock(TimeSpan.TicksPerSecond / updateRate);
        if (tick == 0)
        {
            Game = CreateGame(_context);
            _arguments.Recorder?.Started(Game.Verified);
            return;
        }

        _confirmed.Restart(Baseline.Empty(slots) with { Tick = tick });
    }

    private Game CreateGame(SessionContext context)
    {
        var verified = new Frame(context, verified: true);
        var predicted = new Frame(context, verified: false);
        Simulator.Start(verified);
        predicted.CopyFrom(verified);
        return new Game(this, context, verified, predicted);
    }

    private void TakeTicks(ref MessageReader message)
    {
        var first = message.Tick();
        var (sinceInput, early) = (message.Byte(), message.Short());
        _confirmed.Store(first, message.Rest());

        // The relay names the input by the lowest bits of its tick.
        if (early != short.MinValue) _clock.Heard(sinceInput, early);
    }

    private void SendInputs()
    {
        Span<PlayerInput> newest = stackalloc PlayerInput[InputMessage.Repeated];
        for (var i = 0; i < newest.Length; i++) newest[i] = _inputs[(_ahead - i) & 127];
        _clock.Sent(_ahead);
        var message = new InputMessage
        {
            Tick = _ahead,
            Have = _confirmed.Have,
            Missing = _confirmed.Missing,
            Newest = _confirmed.Newest,
            Inputs = newest,
        };
        message.Write(_out);
        _line.Send(_out.Written, Lane.Quick);
    }

    private void SendChecksum(Frame verified)
    {
        _copies.Add(verified);
        _line.Send(_out.Begin(MessageKind.Checksum).Tick(verified.Number).Long(verified.Checksum()).Written, Lane.Certain);
    }

    private void SendSnapshot(SessionContext context, int tick)
    {
        if (_copies.Find(tick) is not { } copy) return;
        _line.Send(_out.Begin(MessageKind.Snapshot).Tick(tick).Bytes(FrameSnapshot.Pack(context, copy)).Written, Lane.Bulk);
    }

    private void TakeSnapshot(SessionContext context, Baseline baseline, ReadOnlySpan<byte> packed)
    {
        if (FrameSnapshot.Unpack(context, packed, baseline.Checksum, out var loadBeside) is not { } frame)
        {
            _line.Send(_out.Begin(MessageKind.SnapshotRefused).Tick(baseline.Tick).Written, Lane.Certain);
            return;
        }

        var own = _copies.Find(baseline.Tick);
        Game ??= CreateGame(context);
        if (own != null) Report(Game, own, frame);
        if (!IsOver) GoOnFrom(Game, frame, baseline, loadBeside);
        frame.Dispose();
    }

    /// Tells where this machine's frame differed, here and to the others.
    private void Report(Game game, FrameCopy own, Frame others)
    {
        // What stands here comes first in each line, then what the others have.
        var mine = new Frame(game.Context, verified: true);
        mine.CopyFrom(own.Bytes);
        var report = string.Join(Environment.NewLine, FrameText.Differences(mine, others).Take(MostReportedFields));
        mine.Dispose();
        _line.Send(_out.Begin(MessageKind.Report).Bytes(System.Text.Encoding.UTF8.GetBytes(report)).Written, Lane.Certain);
        Callbacks.OnChecksumError(game, report);
    }

    private void GoOnFrom(Game game, Frame frame, Baseline baseline, Action loadBeside)
    {
        loadBeside();
        game.Verified.CopyFrom(frame);
        game.Predicted.CopyFrom(frame);
        game.Context.Events.Resynchronise();
        _confirmed.Restart(baseline);
        _copies.Clear();
        _arguments.Recorder?.Started(game.Verified);
        _resynced = true;
    }
}
