using System.Net;
using System.Net.Sockets;
using Draskel.Lockstep;
using LiteNetLib;
using LiteNetLib.Utils;

namespace Draskel.Online;

public sealed partial class RoomClient : ISessionConnection, INetEventListener
{
    /// <summary>At most how many bytes of unfinished messages are kept. Even the largest frame is far shorter.</summary>
    private const int MostUnfinished = 16 << 20;

    /// <summary>After how many milliseconds of silence the client checks whether the connection is dead. It can be dead even if the relay is there: the relay
    /// may have restarted, or a router may have changed the client's address. The sockets' library itself would wait for
    /// <c>PeerChannels.SilenceUntilLost</c>.</summary>
    private const int Doubtful = 2000;

    /// <summary>How many milliseconds the relay has to answer the question whether it is still there. If it answers while the connection stays silent, the
    /// connection is given up. If it doesn't, it is asked again.</summary>
    private const int TimeToAnswer = 1000;

    /// <summary>Milliseconds between two pings, which the relay answers over the same connection. Before anybody plays, nothing else is sent. So if a bad
    /// connection loses some pings, it seems dead. That is why more are sent while the connection is in doubt.</summary>
    private const int BetweenPings = 1000, BetweenPingsInDoubt = 100;

    private readonly MessageWriter _out = new();

    /// <summary>How much memory a waiting message takes besides its own bytes. It counts toward <c>MostWaiting</c>, too.</summary>
    private const int Envelope = 40;

    /// <summary>The relay's messages about the raid, until the session asks for them.</summary>
    private readonly Queue<byte[]> _raid = new();
    private int _waiting;

    /// <summary>At most how many bytes of the relay's messages may wait for the session. A player who comes back after minutes has two megabytes to take.</summary>
    internal int MostWaiting { get; set; } = 64 << 20;

    /// <summary>How long the relay may take to answer. It may answer late, since guests have to wait for their squad's leader, and the relay asks the server
    /// about each player.</summary>
    internal TimeSpan LongestAnswer { get; set; } = TimeSpan.FromMinutes(1);

    private readonly bool _hasThread;
    private readonly TimeProvider _time;
    private FragmentAssembler _fragments = new();
    private AcknowledgementWatchdog _acknowledgements = new();
    private bool _hasLeft;
    private long _lastUpdate, _askedAt;
    private int _doubtedAt;
    private ClientPacketLayer? _packetLayer;
    private NetManager? _net;

    /// <summary>The relay's address while it is looked up. Nothing waits for it: a silent name server
    /// would hold up the game for ten seconds. Its result is null if nobody knows the name.</summary>
    private Task<IPEndPoint?>? _address;
    private Hello _hello;
    private NetPeer? _relay;

    /// <summary>Milliseconds that a message takes to the relay and back.</summary>
    public int RoundTripTime => _relay?.RoundTripTime ?? 0;

    /// <summary>Milliseconds since the relay was last heard.</summary>
    public int Silence => (int)(_relay?.TimeSinceLastPacket ?? 0);

    public void Send(ReadOnlySpan<byte> message, MessageChannel channel)
    {
        if (_relay is not { ConnectionState: ConnectionState.Connected }) return;
        if (channel == MessageChannel.Quick) _relay.Send(message, channel);
        else
        {
            _acknowledgements.Expect();
            _relay.Send(message, channel, _acknowledgements.Take);
        }

        _hasLeft |= message[0] == (byte)MessageKind.Leave;

        // Sends the message now. Otherwise, it would wait until the library's thread wakes up next.
        if (_hasThread) _net!.TriggerUpdate();
    }

    public bool TryReceive(out ReadOnlySpan<byte> message)
    {
        var has = _raid.TryDequeue(out var next);
        if (has) _waiting -= next!.Length + Envelope;
        message = next;
        return has;
    }

    public void Break()
    {
        if (_stage != Stage.Away) End(DisconnectCause.Timeout, isSaid: false);
    }

    private bool Connect(RelaySettings settings, Wish wish)
    {
        if (_stage != Stage.Away) return false;
        _settings = settings;
        _wish = wish;
        _hasLeft = false;
        Await(Stage.Greeting);
        _lastUpdate = _time.GetTimestamp();
        _fragments = new();
        _acknowledgements = new();
        _hello = new Hello(UserId, Key, settings.AppVersion, Guid.NewGuid());
        var secret = Secret != "" ? Secret : PacketSeal.SecretOf(UserId, Key, relays: "");
        _packetLayer = new ClientPacketLayer(secret, _hello.Connection) { MostWaiting = MostWaiting };
        _net = new NetManager(this, _packetLayer)
        {
            ChannelsCount = PeerChannels.Channels,
            MaxFragmentsCount = PeerChannels.MostFragments,
            DisconnectTimeout = PeerChannels.SilenceUntilLost,
            AutoRecycle = true,
            UseNativeSockets = !_hasThread,

            // The relay answers the first greeting only with a number, with which the client has to seal the next one. So the client repeats its greeting soon.
            ReconnectDelay = 100,
            MaxConnectAttempts = 50,
        };
        if (!(_hasThread ? Start(_net, settings) : _net.StartInManualMode(0))) _address = Task.FromResult<IPEndPoint?>(null);
        else _address = LookUp(settings);
        GreetWhenFound();
        return true;
    }

    /// <summary>If the relay runs on this machine, no other machine can reach the client's port. Otherwise, Windows could ask a player who plays alone whether others
    /// may reach his game.</summary>
    private static bool Start(NetManager net, RelaySettings relay) =>
        IPAddress.TryParse(relay.Address, out var known) && IPAddress.IsLoopback(known) ? net.Start(IPAddress.Loopback, IPAddress.IPv6Loopback, 0) : net.Start();

    private static async Task<IPEndPoint?> LookUp(RelaySettings relay)
    {
        try
        {
            if (IPAddress.TryParse(relay.Address, out var known)) return new(known, relay.Port);
            var addresses = await Dns.GetHostAddressesAsync(relay.Address).ConfigureAwait(false);
            var first = new IPEndPoint(addresses[0], relay.Port);
            if (addresses.Length == 1) return first;
            var answering = await RelayPing.Ping(addresses, relay.Port, RelayPing.TimeToAnswer).ConfigureAwait(false);
            return answering?.Address ?? first;
        }
        catch (Exception error) when (error is SocketException or ArgumentException)
        {
            return null;
        }
    }

    private void GreetWhenFound()
    {
        if (_address is not { IsCompleted: true, Result: var address }) return;
        _address = null;
        if (address != null) _relay = _net!.Connect(address, NetDataWriter.FromBytes(_hello.ToBytes(), copy: false));
        if (_relay == null) End(DisconnectCause.ConnectFailed);
    }

    private void UpdateByHand()
    {
        var now = _time.GetTimestamp();
        _net?.ManualUpdate((float)_time.GetElapsedTime(_lastUpdate, now).TotalMilliseconds);
        _lastUpdate = now;
    }

    private void DoubtConnection()
    {
        var silence = Silence;
        var isAsked = _doubtedAt != 0;
        var missing = _acknowledgements.Missing(_time.GetElapsedTime(0), isHeard: silence < Doubtful);
        var isDeaf = missing > AcknowledgementWatchdog.TimeUntilDeaf && Room != null;
        var isUnanswered = _stage is Stage.Greeting or Stage.Asking && _time.GetElapsedTime(_askedAt) > LongestAnswer;
        if (isDeaf || isUnanswered)
        {
            Break();
            return;
        }

        if (Room == null || silence < Doubtful)
        {
            _doubtedAt = 0;
            _net?.PingInterval = BetweenPings;
            return;
        }

        if (isAsked && silence - _doubtedAt < TimeToAnswer) return;

        // `Break` ends the connection without notifying the relay: a farewell would give up the player's place.
        if (isAsked && _packetLayer!.IsRelayThere) Break();
        else AskWhetherRelayIsThere(silence);
    }

    private void AskWhetherRelayIsThere(int silence)
    {
        _doubtedAt = silence;
        _net!.PingInterval = BetweenPingsInDoubt;
        var greeting = _hello with { Connection = Guid.NewGuid() };
        _packetLayer!.Doubt(greeting.Connection);
        _net.SendUnconnectedMessage(greeting.ToBytes(), _relay!);
    }

    private void Close(bool isSaid = true)
    {
        _net?.Stop(sendDisconnectMessages: isSaid);
        _stage = Stage.Away;
        _net = null;
        _address = null;
        _relay = null;
        Room = null;
        ActorNumber = 0;
        _raid.Clear();
        _waiting = 0;
    }

    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
    {
        if (peer != _relay) return;
        ReadOnlySpan<byte> bytes = reader.GetRemainingBytesSpan();
        if (!_fragments.TryJoin(ref bytes, channel, MostUnfinished)) Break();
        else if (!bytes.IsEmpty) Hear(bytes);
    }

    void INetEventListener.OnPeerConnected(NetPeer peer)
    {
        peer.ResendSoon();
        peer.Send([(byte)RoomMessage.Here], MessageChannel.Reliable);
    }

    void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info)
    {
        if (peer != _relay) return;
        var said = info.AdditionalData is { AvailableBytes: > 0 } data ? (DisconnectCause)data.GetByte() : DisconnectCause.ServerClosed;

        // The relay can only send causes from `ServerClosed` on. The others happen on the client.
        var isItsOwn = said >= DisconnectCause.ServerClosed && Enum.IsDefined(said);
        End(info.Reason switch
        {
            // The relay ends the connection once it has got the session's `Leave`.
            _ when _hasLeft => DisconnectCause.ClientRequest,
            DisconnectReason.RemoteConnectionClose when isItsOwn => said,
            _ when !IsConnected => DisconnectCause.ConnectFailed,
            _ => DisconnectCause.Timeout,
        });
    }

    void INetEventListener.OnConnectionRequest(ConnectionRequest request) => request.RejectForce();
    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint from, NetPacketReader reader, UnconnectedMessageType type) { }
    void INetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error) { }
    void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) { }
    void INetEventListener.OnMessageDelivered(NetPeer peer, object arrived) => ((Action)arrived)();
    void INetEventListener.OnNtpResponse(NtpPacket packet) { }
    void INetEventListener.OnPeerAddressChanged(NetPeer peer, IPEndPoint previousAddress) { }
}
