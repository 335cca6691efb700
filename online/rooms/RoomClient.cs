using Draskel.Lockstep;

namespace Draskel.Online;

/// A player's connection to the relay. It stays alive on a thread of its own while the game loads; whoever waits for news hears them
/// inside `Service`.
public sealed partial class RoomClient
{
    private readonly List<IRoomListener> _listeners = [];
    private readonly Queue<Action<IRoomListener>> _news = new();

    private Stage _stage;
    private RelaySettings _settings = new();
    private Wish _wish;
    private RoomOptions? _wantedRoom;
    private bool _isElsewhere, _staysAway;

    /// How far the player has come. What the relay may say next depends on nothing else: `TryTake`.
    private enum Stage { Away, Greeting, Outside, Asking, Inside }

    /// What happens once the relay has answered.
    private enum Wish { Rooms, Rejoin, Answer }

    /// Without a thread of its own it lives only while it is serviced, but thousands fit into a process, and it can go by another clock.
    public RoomClient(bool hasThread = true, TimeProvider? time = null) => (_hasThread, _time) = (hasThread, time ?? TimeProvider.System);

    public bool IsConnected => _stage >= Stage.Outside;

    /// Who the player is for the others. The nickname, unless it was set before.
    public string UserId { get; set; } = "";

    /// Tells this game from others of the same player. Where a server answers for him it is no secret.
    public Guid Key { get; set; } = Guid.NewGuid();

    /// Proves to the server's relays who the player is, and lets nobody else back into his room. They are never sent it. Empty where no server
    /// answers for him.
    public string Secret { get; set; } = "";

    /// See `SessionRules.Hash`. The relay lets nobody with another one into its rooms.
    public ulong Rules { get; set; }

    /// The number among all who ever came into the room. 0 outside.
    public int ActorNumber { get; private set; }

    /// None outside.
    public RoomOptions? Room { get; private set; }

    /// Into a room. The relay believes in one such line of each player, and ends it for the next.
    public bool IsOnWay => _stage is not (Stage.Away or Stage.Inside);

    /// None before a room was joined.
    public ReconnectInformation? ReconnectInformation { get; private set; }

    /// To `AskAfter`. None: the relay hasn't given it.
    public RaidAnswer? Answer { get; private set; }

    /// False: there is a connection already. Where nobody can be reached, listeners hear that as of any other connection.
    public bool Connect(RelaySettings settings, string nickname)
    {
        if (UserId == "") UserId = nickname;
        return Connect(settings, Wish.Rooms);
    }

    public bool JoinOrCreate(RoomOptions options)
    {
        if (_stage != Stage.Outside) return false;
        (_wantedRoom, ReconnectInformation) = (options, null);
        Ask(RoomMessage.JoinOrCreate, options);
        return true;
    }

    /// Takes up a lost connection and goes back to the same place in the same room. `place`: of another client, or of a program that has ended.
    public bool ReconnectAndRejoin(ReconnectInformation? place = null) => (place ?? ReconnectInformation) is { } known && Reconnect(known, Wish.Rejoin);

    /// What has become of the raid there? `staysAway`: nobody waits for him any longer. The connection ends with the answer.
    public bool AskAfter(ReconnectInformation place, bool staysAway)
    {
        _staysAway = staysAway;
        return Reconnect(place, Wish.Answer);
    }

    private bool Reconnect(ReconnectInformation place, Wish wish)
    {
        if (_stage != Stage.Away) return false;
        (UserId, Key, Secret, _wantedRoom, ReconnectInformation) = (place.UserId, place.Key, place.Secret, new RoomOptions(place.Room, TickRecord.MaxSlots), place);
        return Connect(new RelaySettings { Address = place.Address, Port = place.Port, AppVersion = place.AppVersion }, wish);
    }

    public void Disconnect()
    {
        if (_stage != Stage.Away) End(DisconnectCause.ClientRequest);
    }

    /// Ends the connection without a word, as a broken line does: the relay keeps the player's place for a while.
    public void Drop() => Close(isSaid: false);

    public void AddListener(IRoomListener listener) => _listeners.Add(listener);

    /// Tells all news. Called each drawn frame.
    public void Service()
    {
        GreetWhenFound();
        _caller?.Empty();
        _net?.PollEvents();
        if (!_hasThread) UpdateByHand();
        DoubtLine();
        while (_news.TryDequeue(out var news))
        {
            // Listeners may come and go meanwhile.
            foreach (var listener in _listeners.ToArray()) news(listener);
        }
    }

    /// A whole message. Whoever says what no relay would say now may be anybody: the line counts as broken, or his words could cost the player his
    /// kit, or leave him waiting for good.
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

        if (message.IsCorrupt || regions is not [{ Code: var here }, ..] || !ForeignText.IsLine(here)) return false;
        if (_settings.FixedRegion != "" && _settings.FixedRegion != here)
        {
            GoTo(regions.Find(region => region.Code == _settings.FixedRegion));
            return true;
        }

        (_stage, _isElsewhere) = (Stage.Outside, false);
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
        Send(_out.Written, MessageChannel.Certain);
        Await(Stage.Asking);
    }

    /// The relay owes him an answer now.
    private void Await(Stage stage) => (_stage, _askedAt) = (stage, _time.GetTimestamp());

    /// Follows one pointer to another relay. Two that point at each other would never end.
    private void GoTo(Region? region)
    {
        Close();
        var isLost = region == null || _isElsewhere;
        _isElsewhere = true;
        if (isLost) End(DisconnectCause.ConnectFailed);
        else Connect(_settings with { Address = region!.Address, Port = region.Port }, _wish);
    }

    private bool TryTakeJoined(MessageReader message)
    {
        var (isNew, number) = (message.Byte() != 0, message.Short());

        // Who plays there, and for what, depends on the name.
        if (RoomOptions.Read(ref message) is not { } room || room.Name != _wantedRoom!.Name) return false;
        (_stage, Room, ActorNumber) = (Stage.Inside, room, number);
        ReconnectInformation = new(
            UserId, Key, _settings.Address, _settings.Port, _settings.AppVersion, room.Name, message.Text(), Secret);
        if (isNew) _news.Enqueue(listener => listener.OnCreatedRoom());
        _news.Enqueue(listener => listener.OnJoinedRoom());
        return true;
    }

    private bool TryTakeRefusal(MessageReader message)
    {
        var why = ForeignText.Line(message.Text());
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

    /// False: it would fill the game's memory.
    private bool TryKeep(ReadOnlySpan<byte> message)
    {
        _raid.Enqueue(message.ToArray());
        _waiting += message.Length + Envelope;
        return _waiting <= MostWaiting;
    }

    private void End(DisconnectCause cause, bool isSaid = true)
    {
        _isElsewhere = false;
        if (Room != null) _news.Enqueue(listener => listener.OnLeftRoom());
        _news.Enqueue(listener => listener.OnDisconnected(cause));
        Close(isSaid);
    }
}
