namespace Draskel.Lockstep;

public sealed partial class NetworkedSession
{
    /// <summary>How many differing fields a report names. The first ones say the most, since one wrong value soon makes many others wrong.</summary>
    private const int MostReportedFields = 10;

    /// <summary>How many useless frames this machine accepts before it breaks the connection. Each useful frame makes up for a useless one. An honest relay
    /// gives up after half as many frames that this machine can't use.</summary>
    private const int MostUselessFrames = 20;

    private readonly SessionArguments _arguments;
    private readonly ISessionConnection _connection;
    private readonly MessageWriter _out = new();

    /// <summary>Null: the relay hasn't answered yet. The public property <c>Game</c> has the same value, but only from the moment when the frames show the
    /// present.</summary>
    private Game? _game;
    private bool _resynced;
    private int _uselessFrames;

    /// <summary>Events up to this tick aren't shown: the player has seen them before his connection broke, or joined after them.</summary>
    private int _present;

    /// <summary>True: the session has frames, but they haven't reached the tick <c>_present</c> yet.</summary>
    private bool _isEntering;

    /// <summary>A frame that has overtaken the relay's <c>Start</c> message, since it travels on another channel. Null: none has.</summary>
    private byte[]? _earlyFrame;

    /// <summary>Copies of frames whose checksums another thread is computing. The checksums are sent when the next picture is drawn.</summary>
    private readonly Queue<FrameToCompare> _hashed = new();

    public NetworkedSession(SessionArguments arguments, ISessionConnection connection) : base(arguments)
    {
        _arguments = arguments;
        _connection = connection;
        _connection.Send(_out.Begin(MessageKind.Join).Byte(arguments.UpdateRate).Text(arguments.Mode).Written, MessageChannel.Reliable);
    }

    public override void Receive()
    {
        while (!IsOver && _hashed.TryDequeue(out var copy)) SendChecksum(copy);

        // Stops after a message that takes long to handle: the messages after it wait for the next picture. Otherwise, a relay could make the game hang.
        for (var isLong = false; !IsOver && !isLong && _connection.TryReceive(out var bytes);)
        {
            var message = new MessageReader(bytes);
            isLong = message.Kind is MessageKind.SnapshotArrived or MessageKind.Differs or MessageKind.PeerReport;
            Take(message);
        }

        if (!IsOver && _isEntering) Enter(_game!);
    }

    internal override void Send(int slot, byte[] command) =>
        _connection.Send(_out.Begin(MessageKind.Command).Bytes(command).Written, MessageChannel.Reliable);

    internal override void SendPlayerData(int slot, byte[] data) =>
        _connection.Send(_out.Begin(MessageKind.PlayerData).Bytes(data).Written, MessageChannel.Reliable);

    protected override void Leave()
    {
        _connection.Send(_out.Begin(MessageKind.Leave).Written, MessageChannel.Reliable);
        if (Game != null) return;

        // Frees the frames. `ReleaseFrames` doesn't do it, since they were never given to other code.
        _game?.ReleaseFrames();
    }

    private void Take(MessageReader message)
    {
        if (message.Kind == MessageKind.Start) TakeStart(ref message);
        if (_game == null)
        {
            if (message.Kind == MessageKind.SnapshotArrived) _earlyFrame = [(byte)message.Kind, .. message.Rest()];
            return;
        }

        switch (message.Kind)
        {
            case MessageKind.Ticks:
                TakeTicks(ref message);
                break;
            case MessageKind.SlotCommand:
                if (!_confirmed.TryStoreCommand(message.Byte(), message.Tick(), message.Rest())) _connection.Break();
                break;
            case MessageKind.SlotPlayerData:
                if (!_confirmed.TryStorePlayerData(message.Byte(), message.Tick(), message.Rest())) _connection.Break();
                break;
            case MessageKind.Differs:
                _game.Context.Log.Error($"Tick {message.Tick()} isn't here what it is for the others. Their frame is on its way.");
                Callbacks.OnOverruled(_game);
                break;
            case MessageKind.SnapshotArrived:
                TakeSnapshot(_game, Baseline.Read(ref message, _game.Context.PlayerCount), message.Rest());
                break;
            case MessageKind.PeerReport:
                _game.Context.Log.Warning(
                    $"Player {message.Byte()} had another raid: {UntrustedText.Line(System.Text.Encoding.UTF8.GetString(message.Rest()))}");
                break;
        }
    }

    private void TakeStart(ref MessageReader message)
    {
        var slot = message.Byte();
        var slots = message.Byte();
        var updateRate = message.Byte();
        var tick = message.Tick();
        var present = message.Tick();
        var seed = (int)message.Long();
        if (_game != null || slot >= slots) return;

        // Refuses a raid that isn't the one that the player has chosen. The number of slots matters most: in a raid with a single slot, its player may send
        // every command. So a harmful relay could start such a raid and send them in his name.
        var isAsChosen = slots == _arguments.Slots && updateRate == _arguments.UpdateRate;
        if (!isAsChosen || _arguments.MakeConfig(RaidPlan.Read(ref message), seed) is not { } config)
        {
            Shutdown();
            Callbacks.OnCalledOff("This room plays by other rules than the raid that you have chosen.");
            return;
        }

        LocalSlots = [slot];
        _confirmed = new ConfirmedTicks(slots);
        _data = new TickData(slots);
        _clock = new SteeredClock(TimeSpan.TicksPerSecond / updateRate);
        _game = CreateGame(_arguments.CreateContext(config));
        _present = present;
        _resynced = present > 0;
        if (tick == 0) Begin(_game);
        else _confirmed.Restart(Baseline.Empty(slots) with { Tick = tick });
        if (_earlyFrame is not { } early) return;
        _earlyFrame = null;
        Take(new MessageReader(early));
    }

    /// <summary>Called when the frames show the tick from which this machine's raid begins, or goes on with the relay's frame.</summary>
    private void Begin(Game game)
    {
        _arguments.Recorder?.Started(game.Verified);
        _isEntering = Game == null;
        if (_isEntering) Enter(game);
    }

    /// <summary>Runs the ticks whose events aren't shown, before other code sees the frames. Otherwise, the client would create its views for the raid's start,
    /// and miss the events that have changed things since.</summary>
    private void Enter(Game game)
    {
        _confirmedAtOnce = 0;
        while (game.Verified.Number < _present && TryRunConfirmed(game)) game.Context.Events.Drop();
        _isEntering = game.Verified.Number < _present;
        if (_isEntering)
        {
            SendInputs(0);
            return;
        }

        game.Predicted.CopyFrom(game.Verified);
        Game = game;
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
        var inputTick = message.Byte();
        var early = message.Short();
        _confirmed.Store(first, message.Rest());

        // `inputTick` has only the lowest bits of the tick for which the input was. `short.MinValue`: the relay has nothing new to say about an input.
        if (early != short.MinValue) _clock.Heard(inputTick, early);
    }

    /// <summary>Sends the input for a tick, and those for the ticks before it. Tick 0: there is no input, and the message only says which ticks have
    /// arrived.</summary>
    private void SendInputs(int tick)
    {
        Span<PlayerInput> newest = stackalloc PlayerInput[InputMessage.Repeated];
        for (var i = 0; i < newest.Length; i++) newest[i] = _inputs[(tick - i) & 127];
        _clock.Sent(tick);
        var message = new InputMessage
        {
            Tick = tick,
            Have = _confirmed.Have,
            Missing = _confirmed.Missing,
            Newest = _confirmed.Newest,
            Inputs = newest,
        };
        message.Write(_out);
        _connection.Send(_out.Written, MessageChannel.Quick);
    }

    private void HashLater(Frame verified)
    {
        var copy = _copies.Add(verified);
        copy.Hash();
        _hashed.Enqueue(copy);
    }

    private void SendChecksum(FrameToCompare copy)
    {
        _connection.Send(_out.Begin(MessageKind.Checksum).Tick(copy.Tick).Long(copy.Checksum).Written, MessageChannel.Reliable);

        // Sends the checksum on both channels. If one message gets lost, the relay still learns at once that this machine's raid differs.
        _connection.Send(_out.Written, MessageChannel.Quick);
    }

    private void TakeSnapshot(Game game, Baseline baseline, ReadOnlySpan<byte> packed)
    {
        if (FrameSnapshot.Unpack(game.Context, packed, baseline) is not { } snapshot)
        {
            _connection.Send(_out.Begin(MessageKind.SnapshotRefused).Tick(baseline.Tick).Written, MessageChannel.Reliable);
            CountUselessFrame();
            return;
        }

        // If this machine has the same frame already, it ignores the relay's. That can happen when the relay sends two frames: after the first one, this
        // machine's raid is right again.
        var own = _copies.Find(baseline.Tick);
        if (own?.Checksum == baseline.Checksum)
        {
            ConfirmFrame(baseline.Tick);
            CountUselessFrame();
        }
        else
        {
            if (own != null) Report(game, own, snapshot.Frame);
            if (!IsOver) GoOnFrom(game, snapshot, baseline);
        }

        snapshot.Frame.Dispose();
    }

    /// <summary>Counts a frame that was of no use. A relay could send any number, and each takes long to read.</summary>
    private void CountUselessFrame()
    {
        if (++_uselessFrames > MostUselessFrames) _connection.Break();
    }

    private void ConfirmFrame(int tick) => _connection.Send(_out.Begin(MessageKind.SnapshotTaken).Tick(tick).Written, MessageChannel.Reliable);

    /// <summary>Logs where this machine's frame differed from the relay's, and sends that to the other players' machines.</summary>
    private void Report(Game game, FrameToCompare own, Frame others)
    {
        // In each line of the report, this machine's value comes first, then the relay's. A damaged frame is checked like a foreign one: reading a text or list
        // with a wrong length would end the game.
        var mine = new Frame(game.Context, verified: true);
        var differences = mine.TryLoad(own.Bytes)
            ? FrameDump.Differences(mine, others).DefaultIfEmpty($"tick {own.Tick}   what travels beside the frame")
            : [$"tick {own.Tick}   Frame   can't be read, and differs from byte {own.Bytes.CommonPrefixLength(others.Bytes)} on"];
        var report = string.Join(Environment.NewLine, differences.Take(MostReportedFields));
        mine.Dispose();
        game.Context.Log.Error($"This machine had another raid: {report}");
        _connection.Send(_out.Begin(MessageKind.Report).Bytes(System.Text.Encoding.UTF8.GetBytes(report)).Written, MessageChannel.Reliable);
        Callbacks.OnChecksumError(game, report);
    }

    private void GoOnFrom(Game game, FrameSnapshot snapshot, Baseline baseline)
    {
        snapshot.TakeOver(game.Verified, game.Predicted);
        ConfirmFrame(baseline.Tick);
        game.Context.Events.Resynchronise();
        _confirmed.Restart(baseline);
        _hashed.Clear();
        _copies.Clear();
        _resynced = true;
        _uselessFrames = Math.Max(_uselessFrames - 1, 0);
        Begin(game);
    }
}
