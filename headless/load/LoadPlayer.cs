using Draskel.Lockstep;
using Draskel.Online;
using Draskel.Trials.Sync;
using Draskel.Trials.Sync.Raids;

namespace Draskel.Headless.Load;

/// Sends and hears what a player's machine would, without a raid.
internal sealed class LoadPlayer : IRoomListener
{
    public static readonly TimeSpan TickLength = TimeSpan.FromSeconds(1) / 60;

    private static readonly ITrialRaid Raid = new RaidForSeveral("desert", players: 9, bots: 0, hasNonsense: false);
    private static readonly byte[] Config = Raid.CreateConfig(1).ToByteArray();

    private readonly RoomClient _client = new(hasThread: false);
    private readonly MessageWriter _out = new();
    private readonly PlayerInput[] _inputs = new PlayerInput[InputMessage.Repeated];
    private readonly RelaySettings _settings;
    private readonly RoomOptions _room;
    private readonly Random _random;
    private TimeSpan _nextInput;
    private bool _isLeaving;

    public LoadPlayer(int port, string room, int number)
    {
        _room = new RoomOptions(room, 9);
        _random = new Random(number);
        _client.AddListener(this);
        _settings = new RelaySettings { Port = port };
        _client.Connect(_settings, $"player {number}");
    }

    /// The newest tick that has come.
    public int Tick { get; private set; }

    /// When each tick came, once it is measured.
    public List<(int Tick, TimeSpan Time)> Arrivals { get; } = [];

    public bool IsMeasured { get; set; }

    public void Service(TimeSpan now)
    {
        _client.Service();
        while (_client.TryReceive(out var bytes))
        {
            var message = new MessageReader(bytes);
            if (message.Kind == MessageKind.Start) _client.Send(_out.Begin(MessageKind.PlayerData).Bytes(RaidForSeveral.Brought(_random.Next()).ToByteArray()).Written, Lane.Certain);
            if (message.Kind != MessageKind.Ticks) continue;
            var newest = message.Tick() + 2;
            if (newest <= Tick) continue;
            Tick = newest;
            if (IsMeasured) Arrivals.Add((newest, now));
        }

        // Everybody at a moment of his own, as players do.
        if (_nextInput == default) _nextInput = now + (_random.NextDouble() * TickLength);
        if (now < _nextInput) return;
        _nextInput += TickLength;
        if (Tick > 0) SendInput();
    }

    private void SendInput()
    {
        _inputs[2] = _inputs[1];
        _inputs[1] = _inputs[0];
        if (_random.Next(2) == 0) _inputs[0] = new PlayerInput((ulong)_random.Next(1 << 16), Repeatable: true);
        new InputMessage { Tick = Tick + 3, Have = Tick, Newest = Tick, Inputs = _inputs }.Write(_out);
        _client.Send(_out.Written, Lane.Quick);
    }

    public void Leave()
    {
        _isLeaving = true;
        _client.Disconnect();
    }

    void IRoomListener.OnConnectedToMaster(string region) => _client.JoinOrCreate(_room);

    /// The relay lets only some of one address in at a time, and ends the oldest lines for the next ones.
    void IRoomListener.OnDisconnected(DisconnectCause cause)
    {
        if (!_isLeaving) _client.Connect(_settings, "");
    }

    void IRoomListener.OnJoinedRoom() => _client.Send(_out.Begin(MessageKind.Join).Byte(60).Bytes(Config).Written, Lane.Certain);
}
