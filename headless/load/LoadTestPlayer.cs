using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Online;
using Draskel.Simulation;
using Draskel.Trials.Sync;
using Draskel.Trials.Sync.Raids;

namespace Draskel.Headless.Load;

/// <summary>A simulated player who enters one raid after the other. He sends and receives what a player's machine would, but doesn't simulate the
/// raids.</summary>
internal sealed class LoadTestPlayer : IRoomListener
{
    /// <summary>How many ticks it takes until a raid is generated and its players have confirmed that they are ready.</summary>
    public const int WarmUp = 20 * SessionArguments.GameRate;

    /// <summary>How many ticks pass between two checks of how far the relay has simulated a raid. Checks are rare, since the relay answers each with a whole
    /// frame.</summary>
    private const int TicksBetweenChecks = 30 * SessionArguments.GameRate;

    private static readonly ITrialRaid Raid = new RaidForSeveral("desert", players: 8, bots: 0, hasNonsense: false);
    private static readonly byte[][] Ready =
    [
        Raid.Definition.Commands.Encode(new ReadyToStartCommand()), Raid.Definition.Commands.Encode(new ReadyToStartVerificationCommand()),
    ];

    private static readonly ulong Rules = SharedRaid.HashOf(Raid.Assets);

    private readonly RoomClient _client = new(hasThread: false) { Rules = Rules };
    private readonly MessageWriter _out = new();
    private readonly PlayerInput[] _inputs = new PlayerInput[InputMessage.Repeated];
    private readonly RelaySettings _settings;
    private readonly Func<TimeSpan, string> _roomAt;
    private readonly RelayLoadResults _figures;
    private readonly Random _random;
    private readonly bool _checksRelay;

    private TimeSpan _now, _nextInput, _earliestStart, _checkedAt;
    private int _nextCheck;
    private TimeSpan? _connectsAt;
    private string _room = "";
    private bool _hasJoined, _isRefused;

    /// <summary><c>connectsAt</c>: when the player connects. <c>roomAt</c>: returns the room in which he plays at a given time. <c>checksRelay</c>: he checks
    /// how far the relay has simulated the raid.</summary>
    public LoadTestPlayer(int port, int number, TimeSpan connectsAt, Func<TimeSpan, string> roomAt, bool checksRelay, RelayLoadResults figures)
    {
        _connectsAt = connectsAt;
        _roomAt = roomAt;
        _checksRelay = checksRelay;
        _figures = figures;
        _random = new Random(number);
        _client.AddListener(this);
        _client.UserId = $"player {number}";
        _settings = new RelaySettings { Port = port };
    }

    /// <summary>The newest tick that was received.</summary>
    public int Tick { get; private set; }

    /// <summary>Whether the player has been in a running raid, or was refused. Measuring begins once this is true for all players.</summary>
    public bool IsWarm { get; private set; }

    public void Service(TimeSpan now)
    {
        _now = now;
        _client.Service();
        if (_connectsAt <= now) Connect();
        while (_client.TryReceive(out var bytes)) Handle(new MessageReader(bytes));
        if (_client.Room != null && _roomAt(now) != _room) _client.Disconnect();

        // Each player sends his input at a moment of his own, as real players do.
        if (_nextInput == default) _nextInput = now + (_random.NextDouble() * RoomSession.TickLength);
        if (now < _nextInput) return;
        _nextInput += RoomSession.TickLength;
        if (Tick > 0) SendInput();
    }

    public void Leave() => _client.Disconnect();

    private void Connect()
    {
        _connectsAt = null;
        if (_hasJoined && _roomAt(_now) == _room && _client.ReconnectAndRejoin()) return;
        _room = _roomAt(_now);
        _client.Connect(_settings, "");
    }

    private void Handle(MessageReader message)
    {
        switch (message.Kind)
        {
            case MessageKind.Start:
                Tick = 0;
                _nextCheck = WarmUp;
                _earliestStart = TimeSpan.MaxValue;
                Send(MessageKind.PlayerData, RaidForSeveral.Brought(_random.Next()).ToByteArray());
                break;
            // The message names the first of three ticks: the newest one comes with the two before it. In a raid's first ticks these are missing, which doesn't
            // matter here.
            case MessageKind.Ticks when message.Tick() is > 1 and var first && first + 2 > Tick:
                HandleTick(first + 2);
                break;
            case MessageKind.Differs:
                _figures.Behind.Add(_now - _checkedAt);
                break;
            case MessageKind.SnapshotArrived:
                Send(MessageKind.SnapshotTaken);
                break;
        }
    }

    private void HandleTick(int tick)
    {
        Tick = tick;
        IsWarm |= tick >= WarmUp;

        // Measures how late the tick came. The raid's most punctual tick shows when each of the others was due.
        var start = _now - (tick * RoomSession.TickLength);
        if (start < _earliestStart) _earliestStart = start;
        _figures.Late.Add(start - _earliestStart);
        if (tick <= WarmUp && tick % SessionArguments.GameRate == 0) Array.ForEach(Ready, command => Send(MessageKind.Command, command));
        if (!_checksRelay || tick < _nextCheck || tick % NetworkedSession.ChecksumInterval != 0) return;

        // Sends a wrong checksum. The relay objects to it as soon as it has simulated the tick, and so shows how far it is.
        _nextCheck = tick + TicksBetweenChecks;
        _checkedAt = _now;
        _client.Send(_out.Begin(MessageKind.Checksum).Tick(tick).Long(0).Written, MessageChannel.Reliable);
    }

    private void Send(MessageKind kind, params byte[] content) => _client.Send(_out.Begin(kind).Bytes(content).Written, MessageChannel.Reliable);

    private void SendInput()
    {
        _inputs[2] = _inputs[1];
        _inputs[1] = _inputs[0];
        if (_random.Next(2) == 0) _inputs[0] = new PlayerInput((ulong)_random.Next(1 << 16), Repeatable: true);
        new InputMessage { Tick = Tick + 3, Have = Tick, Newest = Tick, Inputs = _inputs }.Write(_out);
        _client.Send(_out.Written, MessageChannel.Quick);
    }

    void IRoomListener.OnConnectedToMaster(string region) => _client.JoinOrCreate(new RoomOptions(_room, RoomOptions.Places));

    void IRoomListener.OnJoinedRoom()
    {
        _hasJoined = true;
        _client.Send(_out.Begin(MessageKind.Join).Byte(SessionArguments.GameRate).Text(Raid.Plan.Mode).Written, MessageChannel.Reliable);
    }

    void IRoomListener.OnJoinRoomFailed(string? message)
    {
        _figures.Refuse(message ?? "");
        IsWarm = true;
        _hasJoined = false;
        _isRefused = true;
        _client.Disconnect();
    }

    /// <summary>Connects again after a moment: a relay sends away clients that connect all the time.</summary>
    void IRoomListener.OnDisconnected(DisconnectCause cause)
    {
        if (cause != DisconnectCause.ClientRequest) _figures.Refuse($"{cause}");
        Tick = 0;
        _connectsAt = _now + TimeSpan.FromSeconds((_isRefused ? 60 : 1) + _random.NextDouble());
        _isRefused = false;
    }
}
