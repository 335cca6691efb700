using System.Net;
using System.Security.Cryptography;
using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

/// <summary>Carries the inputs of many rooms. It runs inside the backend's program, or in a program of its own.</summary>
public sealed partial class Relay : IDisposable
{
    /// <summary>How long the relay's thread sleeps at most. Messages such as commands wait no longer than this to be sent.</summary>
    private static readonly TimeSpan LongestSleep = TimeSpan.FromMilliseconds(5);

    private readonly NetManager _net;
    private readonly RelayPacketLayer _packetLayer;
    private readonly RelayConnections _connections;
    private readonly Thread? _thread;
    private readonly TimeProvider _time;
    private readonly long _start;
    private readonly Region[] _regions;
    private readonly JoinAuthorizer _mayEnter;
    private readonly Task<SessionRules> _rules;

    /// <summary>All rooms, the oldest first. Several may have the same name: a squad's rooms are named after its leader, and he may have left his last raid
    /// while others still play it.</summary>
    private readonly List<Room> _rooms = [];
    private readonly MessageWriter _out = new();
    private volatile string[] _openRooms = [];
    private volatile bool _isStopping;
    private TimeSpan _lastUpdate;

    private Relay(Task<SessionRules> rules, JoinAuthorizer? mayEnter, Region[] regions, TimeProvider? time = null)
    {
        SilentLog.Use();
        _rules = rules;
        _mayEnter = mayEnter ?? AdmitAnybody;
        _regions = regions.Length > 0 ? regions : [new Region("local", "", 0)];
        _time = time ?? TimeProvider.System;
        _start = _time.GetTimestamp();
        ThrottledLog = new ThrottledLog(connection => Log?.Invoke(connection), _time);
        Stepping = time == null ? RaidThreads.Run : static (_, work) => SteppedRaid.AtOnce(work);
        _capacity = new RaidCapacity(Environment.ProcessorCount, time == null ? static () => Environment.CpuUsage.TotalTime : static () => default);
        _connections = new RelayConnections(() => Now) { HasPlace = (user, secret) => _rooms.Exists(room => room.Knows(user, secret)) };
        _packetLayer = new RelayPacketLayer(_connections, () => Now, (to, number) => _net!.SendUnconnectedMessage(number, to));
        _net = new NetManager(this, _packetLayer)
        {
            ChannelsCount = PeerChannels.Channels,
            MaxFragmentsCount = PeerChannels.MostFragments,
            DisconnectTimeout = PeerChannels.SilenceUntilLost,
            AutoRecycle = true,
            UseNativeSockets = true,
            MaxPacketPerManualReceive = 2000,
        };
        if (time == null) _thread = new Thread(Run) { Name = "Relay", IsBackground = true };
    }

    public int Port => _net.LocalPort;

    /// <summary>The relay's own frame of the newest room's raid. Only for trials, which run the relay by hand and change that frame.</summary>
    public Frame? Truth => _rooms.LastOrDefault()?.Session.Frame;

    /// <summary>The names of all rooms that a player is in, or may come back to. For any thread.</summary>
    public string[] Rooms => _openRooms;

    /// <summary>Runs the work of stepping a raid, on behalf of the network that plays it.</summary>
    internal Func<IPAddress, Action, Task> Stepping { get; set; }

    internal RaidSeeds Seeds { get; set; } = new(static () => RandomNumberGenerator.GetBytes(32));

    private TimeSpan Now => _time.GetElapsedTime(_start);

    /// <summary>The secret that the server gives all its relays. Each player gets one that is made from it, with which he proves who he is. Null: the relay doesn't have
    /// it yet, and nobody gets in. Empty: no server vouches for the players.</summary>
    public string? Secret
    {
        get => _packetLayer.Secret;
        set => _packetLayer.Secret = value;
    }

    /// <summary>Takes lines for the person who runs the relay.</summary>
    public Action<string>? Log
    {
        get;
        set => field = connection =>
        {
            try
            {
                value?.Invoke(connection);
            }
            catch (IOException)
            {
                // The disk may be full. That can't be logged, and must not end the raids.
            }
        };
    }

    /// <summary>Writes to <c>Log</c> what would otherwise be repeated again and again.</summary>
    internal ThrottledLog ThrottledLog { get; }

    /// <summary>Starts a relay for the first of the regions. <c>port</c>: 0 takes any free port. <c>isPublic</c>: false if only this machine may reach the
    /// relay.
    /// <para><c>rules</c>: may still be loading. Until they are loaded, no player gets into a room.</para>
    /// <para><c>mayEnter</c>: asks a server, which also has to give the relay its <c>Secret</c>. Null: every player may enter.</para></summary>
    public static Relay Start(Task<SessionRules> rules, int port, bool isPublic, JoinAuthorizer? mayEnter = null, params Region[] regions) =>
        new Relay(rules, mayEnter, regions) { Secret = mayEnter == null ? "" : null }.Open(port, isPublic);

    /// <summary>Starts a relay without a thread of its own, which only this machine can reach. It does its work only when <c>Service</c> is called, and takes
    /// the time from <c>time</c>.</summary>
    public static Relay StartByHand(SessionRules rules, TimeProvider time, JoinAuthorizer? mayEnter = null) =>
        new Relay(Task.FromResult(rules), mayEnter, [], time) { Secret = "" }.Open(port: 0, isPublic: false);

    private static Task<Pass?> AdmitAnybody(string userId, Guid game, string room) => Task.FromResult<Pass?>(Pass.Unchecked);

    private Relay Open(int port, bool isPublic)
    {
        var address = isPublic ? IPAddress.Any : IPAddress.Loopback;
        if (!_net.StartInManualMode(address, isPublic ? IPAddress.IPv6Any : IPAddress.IPv6Loopback, port))
            throw new IOException($"Port {port} is taken.");
        _thread?.Start();
        return this;
    }

    public void Dispose()
    {
        if (_isStopping) return;
        _isStopping = true;
        if (_thread == null) End();
        else _thread.Join();
    }

    private void Run()
    {
        using var sleep = new ShortSleep();
        while (!_isStopping)
        {
            try
            {
                // Without rooms, nobody feels a longer pause.
                if (!Service()) sleep.For(_rooms.Count > 0 ? TimeSpan.FromMilliseconds(1) : LongestSleep);
            }
            catch (Exception error)
            {
                // The fault is caught here because all raids would end with this thread.
                Log?.Invoke($"The relay goes on after a fault: {error}");
                Thread.Sleep(LongestSleep);
            }
        }

        End();
    }

    private void End()
    {
        _net.DisconnectAll([(byte)DisconnectCause.ServerClosed]);
        _net.Stop(sendDisconnectMessages: true);
    }

    /// <summary>Receives what has come, and does what is due. False: nothing was due.</summary>
    public bool Service()
    {
        _net.PollEvents();
        CutEnded();
        LetIn();
        var now = Now;
        var hasNews = now - _lastUpdate > LongestSleep;

        // Backwards, because a room may close.
        for (var i = _rooms.Count - 1; i >= 0; i--) hasNews |= Advance(_rooms[i], now);
        if (!hasNews) return false;

        // Sends waiting messages, and checks all connections. That is too much work for each call, so it is done only when a tick was sent or after
        // `LongestSleep`.
        _net.ManualUpdate((float)(now - _lastUpdate).TotalMilliseconds);
        _lastUpdate = now;
        DropStrangers(now);
        RefuseWaitingGuests(now);
        DropIdlers(now);
        DropDeaf(now);
        CloseForgotten(now);
        _capacity.Measure(Played.Count(), Played.Count(static room => !room.Session.IsEarly), now);
        _connections.ForgetSilent();
        CutEnded();
        return true;
    }
}
