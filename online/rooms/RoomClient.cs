using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>A player's connection to the relay. It stays alive on a thread of its own while the game loads; listeners are notified inside <c>Service</c>.</summary>
public sealed partial class RoomClient
{
    private readonly List<IRoomListener> _listeners = [];
    private readonly Queue<Action<IRoomListener>> _news = new();

    private Stage _stage;
    private RelaySettings _settings = new();
    private Wish _wish;
    private RoomOptions? _wantedRoom;
    private bool _isRedirected, _staysAway;

    /// <summary>How far the player has come on his way into a room. This decides which messages the relay may send next: see <c>TryTake</c>.</summary>
    private enum Stage { Away, Greeting, Outside, Asking, Inside }

    /// <summary>What the client does once the relay has greeted it: let the player join rooms, go back to his last room, or ask what has become of
    /// it.</summary>
    private enum Wish { Rooms, Rejoin, Answer }

    /// <summary><c>hasThread</c>: whether the connection has a thread of its own. False for trials: the client then sends and receives only inside
    /// <c>Service</c>, but thousands of clients fit into a process, and they can go by another clock. <c>time</c>: that clock. Null: the system's.</summary>
    public RoomClient(bool hasThread = true, TimeProvider? time = null) => (_hasThread, _time) = (hasThread, time ?? TimeProvider.System);

    public bool IsConnected => _stage >= Stage.Outside;

    /// <summary>The id by which other players know this one. If it isn't set, it becomes the nickname.</summary>
    public string UserId { get; set; } = "";

    /// <summary>Tells this game from other games that the same player runs. Keep it secret while <c>Secret</c> is empty: the player's proof is then computed
    /// from this key.</summary>
    public Guid Key { get; set; } = Guid.NewGuid();

    /// <summary>Proves to the server's relays who the player is, so that nobody else gets back into his room. It is never sent to them. Empty: no server vouches for him.</summary>
    public string Secret { get; set; } = "";

    /// <summary>The hash of the rules by which this game plays: see <c>SessionRules.Hash</c>. The relay refuses players with other rules than its
    /// own.</summary>
    public ulong Rules { get; set; }

    /// <summary>The number that the player got when he entered the room. Each entry is counted, so a player who comes back gets a new number. 0: he is in no
    /// room.</summary>
    public int ActorNumber { get; private set; }

    /// <summary>Null: the player is in no room.</summary>
    public RoomOptions? Room { get; private set; }

    /// <summary>Whether the player is on his way into a room. Until he is in, the game shouldn't open a second connection to ask about earlier raids: the relay
    /// could end the first one because of it.</summary>
    public bool IsEntering => _stage is not (Stage.Away or Stage.Inside);

    /// <summary>Null: there is no room to come back to. <c>JoinOrCreate</c> forgets the last one.</summary>
    public ReconnectInformation? ReconnectInformation { get; private set; }

    /// <summary>The relay's answer to <c>AskAfter</c>. Null: it hasn't come.</summary>
    public LeftRaidStatus? Answer { get; private set; }

    /// <summary>False: there is a connection already. If the relay can't be reached, listeners are notified by <c>OnDisconnected</c>, as when a connection ends
    /// later.</summary>
    public bool Connect(RelaySettings settings, string nickname)
    {
        if (UserId == "") UserId = nickname;
        return Connect(settings, Wish.Rooms);
    }

    public bool JoinOrCreate(RoomOptions options)
    {
        if (_stage != Stage.Outside) return false;
        _wantedRoom = options;
        ReconnectInformation = null;
        Ask(RoomMessage.JoinOrCreate, options);
        return true;
    }

    /// <summary>Restores a lost connection, and goes back to the same place in the same room. <c>place</c>: comes from another client, or from a program that
    /// has ended. Null: this client's last room.</summary>
    public bool ReconnectAndRejoin(ReconnectInformation? place = null) =>
        (place ?? ReconnectInformation) is { } known && Reconnect(known, Wish.Rejoin);

    /// <summary>Asks the relay what has become of the raid at that place. The connection ends with the
    /// answer. <c>staysAway</c>: the player doesn't come back, so nobody has to wait for him.</summary>
    public bool AskAfter(ReconnectInformation place, bool staysAway)
    {
        _staysAway = staysAway;
        return Reconnect(place, Wish.Answer);
    }

    private bool Reconnect(ReconnectInformation place, Wish wish)
    {
        if (_stage != Stage.Away) return false;
        UserId = place.UserId;
        Key = place.Key;
        Secret = place.Secret;
        _wantedRoom = new RoomOptions(place.Room, TickRecord.MaxSlots);
        ReconnectInformation = place;
        return Connect(new RelaySettings { Address = place.Address, Port = place.Port, AppVersion = place.AppVersion }, wish);
    }

    public void Disconnect()
    {
        if (_stage != Stage.Away) End(DisconnectCause.ClientRequest);
    }

    /// <summary>Ends the connection without a farewell, as if it had broken: the relay keeps the player's place for a while.</summary>
    public void Drop() => Close(isSaid: false);

    public void AddListener(IRoomListener listener) => _listeners.Add(listener);

    /// <summary>Receives messages, and notifies the listeners. Must be called in each drawn frame.</summary>
    public void Service()
    {
        GreetWhenFound();
        _packetLayer?.Empty();
        _net?.PollEvents();
        if (!_hasThread) UpdateByHand();
        DoubtConnection();
        while (_news.TryDequeue(out var news))
        {
            // A copy, since listeners may be added while they are notified.
            foreach (var listener in _listeners.ToArray()) news(listener);
        }
    }

    /// <summary>Handles a whole message. If it isn't one that a relay would send at this stage, the sender may be an attacker, and the client drops the
    /// connection. Otherwise, such a message could cost the player his kit, or leave him waiting without end.</summary>
    internal void Hear(ReadOnlySpan<byte> bytes)
    {
        if (!TryTake(bytes)) Break();
    }

    private bool TryTake(ReadOnlySpan<byte> bytes)
    {
        var message = new MessageReader(bytes);
        return (_stage, (RoomMessage)message.Kind) switch
        {
            (Stage.Greeting, RoomMessage.Welcome) => TryTakeWelcome(message),
            (Stage.Asking, RoomMessage.Joined) => TryTakeJoined(message),
            (Stage.Asking, RoomMessage.JoinRefused) => TryTakeRefusal(message),
            (Stage.Asking, RoomMessage.Fate) when _wish == Wish.Answer => TakeFate(message),
            (Stage.Inside, < RoomMessage.First) => TryKeep(bytes),
            _ => false,
        };
    }

    private bool TryTakeWelcome(MessageReader message)
    {
        var regions = new List<Region>();
        while (!message.IsAtEnd)
        {
            var region = new Region(message.Text(), message.Text(), (ushort)message.Short());
            regions.Add(region.Address == "" ? new Region(region.Code, _settings.Address, _settings.Port) : region);
        }

        if (message.IsCorrupt || regions is not [{ Code: var here }, ..] || !UntrustedText.IsLine(here)) return false;
        if (_settings.FixedRegion != "" && _settings.FixedRegion != here)
        {
            GoTo(regions.Find(region => region.Code == _settings.FixedRegion));
            return true;
        }

        _stage = Stage.Outside;
        _isRedirected = false;
        _news.Enqueue(listener => listener.OnConnected());
        if (_wish == Wish.Rooms) _news.Enqueue(listener => listener.OnConnectedToMaster(here));
        else Ask(_wish == Wish.Rejoin ? RoomMessage.Rejoin : RoomMessage.AskAfter, _wantedRoom!);
        return true;
    }

    private void Ask(RoomMessage how, RoomOptions room)
    {
        _out.Begin((MessageKind)how);
        room.Write(_out);
        if (how == RoomMessage.AskAfter) _out.Text(ReconnectInformation!.Raid).Byte(_staysAway ? 1 : 0);
        else _out.Long(Rules);
        Send(_out.Written, MessageChannel.Reliable);
        Await(Stage.Asking);
    }

    /// <summary>Changes to a stage in which the relay has to answer, and remembers the time: see <c>LongestAnswer</c>.</summary>
    private void Await(Stage stage)
    {
        _stage = stage;
        _askedAt = _time.GetTimestamp();
    }

    /// <summary>Connects to another relay, whose address the last relay has sent. This happens only once: two relays that send players to each other would keep
    /// the client busy without end.</summary>
    private void GoTo(Region? region)
    {
        Close();
        var isLost = region == null || _isRedirected;
        _isRedirected = true;
        if (isLost) End(DisconnectCause.ConnectFailed);
        else Connect(_settings with { Address = region!.Address, Port = region.Port }, _wish);
    }

    private bool TryTakeJoined(MessageReader message)
    {
        var isNew = message.Byte() != 0;
        var number = message.Short();

        // The client only accepts the room for which it has asked: the room's name decides which players meet there, and what they play.
        if (RoomOptions.Read(ref message) is not { } room || room.Name != _wantedRoom!.Name) return false;
        _stage = Stage.Inside;
        Room = room;
        ActorNumber = number;
        ReconnectInformation = new(
            UserId, Key, _settings.Address, _settings.Port, _settings.AppVersion, room.Name, message.Text(), Secret);
        if (isNew) _news.Enqueue(listener => listener.OnCreatedRoom());
        _news.Enqueue(listener => listener.OnJoinedRoom());
        return true;
    }

    private bool TryTakeRefusal(MessageReader message)
    {
        var why = UntrustedText.Line(message.Text());
        _stage = Stage.Outside;
        _news.Enqueue(listener => listener.OnJoinRoomFailed(why));
        return true;
    }

    private bool TakeFate(MessageReader message)
    {
        Answer = new(message.Byte(), message.Rest().ToArray());
        Disconnect();
        return true;
    }

    /// <summary>Keeps a message for the session. False: so many wait that they would fill the game's memory.</summary>
    private bool TryKeep(ReadOnlySpan<byte> message)
    {
        _raid.Enqueue(message.ToArray());
        _waiting += message.Length + Envelope;
        return _waiting <= MostWaiting;
    }

    private void End(DisconnectCause cause, bool isSaid = true)
    {
        _isRedirected = false;
        if (Room != null) _news.Enqueue(listener => listener.OnLeftRoom());
        _news.Enqueue(listener => listener.OnDisconnected(cause));
        Close(isSaid);
    }
}
