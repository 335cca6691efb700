using System.Diagnostics;
using Draskel.Trials.Sync;

namespace Draskel.Online.Tests;

/// <summary>A client of the relay that writes down its news.</summary>
internal sealed class Visitor : IRoomListener, ITickRecorder
{
    private readonly Stopwatch _clock = new();
    private FrameComparison? _frames;

    /// <summary><c>time</c>: with a clock, the client works only while it is serviced. Null: it has a thread of its own.</summary>
    public Visitor(string user, TimeProvider? time = null)
    {
        Client = new(hasThread: time == null, time);
        Client.UserId = user;
        Client.AddListener(this);
    }

    public RoomClient Client { get; }
    public List<string> News { get; } = [];
    public NetworkedSession? Raid { get; private set; }

    /// <summary>Whether the game is connected but still loads, so that it doesn't run the raid yet.</summary>
    public bool IsLoading { get; set; }

    public void StartRaid(FrameComparison frames, ITrialPlayer? player = null)
    {
        var raid = new TrialRaid();
        _frames = frames;
        Raid = new NetworkedSession(
            new SessionArguments
            {
                Definition = raid.Definition,
                Assets = raid.Assets,
                Callbacks = new SeededInput(player ?? raid.CreatePlayer(1), 1),
                Slots = RoomOptions.Places,
                Recorder = this,
                MakeConfig = (_, seed) => raid.CreateConfig(seed),
            },
            Client);
    }

    public void EndRaid()
    {
        Raid!.Shutdown();
        Raid = null;
    }

    public void Play()
    {
        Raid!.Update(_clock.Elapsed);
        _clock.Restart();
    }

    void IRoomListener.OnConnected() => News.Add("connected");
    void IRoomListener.OnConnectedToMaster(string region) => News.Add($"master {region}");
    void IRoomListener.OnCreatedRoom() => News.Add("created");
    void IRoomListener.OnJoinedRoom() => News.Add("joined");
    void IRoomListener.OnJoinRoomFailed(string? message) => News.Add($"refused {message}");
    void IRoomListener.OnLeftRoom() => News.Add("left");
    void IRoomListener.OnDisconnected(DisconnectCause cause) => News.Add($"disconnected {cause}");

    void ITickRecorder.Started(Frame frame) { }
    void ITickRecorder.Stepped(Frame frame, TickData data) => _frames!.Check(frame, isDamaged: false);
}
