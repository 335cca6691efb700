using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>A second player. He may come first and open the room, but his game does nothing that the raid asks of its leader, such as sending the raid's
/// content.</summary>
public sealed class Stranger : IRoomListener, ISessionCallbacks, ISessionConnection
{
    private const int TicksBetweenWords = 30;

    private readonly RoomClient _client = MultiplayerManager.NewClient();
    private readonly string _id;
    private Command? _saidLast;
    private int _saidAt;

    public Stranger(int relay, string id = "stranger")
    {
        _id = id;
        _client.AddListener(this);
        Assert.True(_client.Connect(new() { Port = relay, AppVersion = Device.Version }, id));
    }

    public NetworkedSession? Raid { get; private set; }

    public string Room { get; init; } = RelayedTest.Room;

    /// <summary>The mode that this player asks for.</summary>
    public string Mode { get; init; } = "";

    /// <summary>Whether the player keeps saying that he is ready, whatever happens.</summary>
    public bool IsReady { get; set; }

    /// <summary>The player's game hangs, but its connection holds.</summary>
    public bool IsBusy { get; set; }

    public void Play()
    {
        _client.Service();
        if (IsBusy) return;
        Raid?.Update(TimeSpan.FromSeconds(Clock.Delta));
        if (!IsReady || Raid?.Game is not { } game || game.Verified.Number < _saidAt + TicksBetweenWords) return;
        _saidAt = game.Verified.Number;
        game.Send(_saidLast = _saidLast is ReadyToStartCommand ? new ReadyToStartVerificationCommand() : new ReadyToStartCommand());
    }

    public void Leave()
    {
        Raid?.Shutdown();
        Raid?.ReleaseFrames();
        _client.Disconnect();
    }

    void ISessionConnection.Send(ReadOnlySpan<byte> message, MessageChannel channel) => _client.Send(message, channel);

    bool ISessionConnection.TryReceive(out ReadOnlySpan<byte> message) => _client.TryReceive(out message);

    void IRoomListener.OnConnectedToMaster(string region) => _client.JoinOrCreate(new(Room, 9));

    void IRoomListener.OnJoinedRoom() =>
        Raid = new(new()
        {
            Definition = new DraskelGame(), Assets = GameAssets.All, Callbacks = this, Mode = Mode, Slots = RoomOptions.Places,
            MakeConfig = static (plan, seed) => SharedRaid.Draw(plan, seed, GameAssets.All),
        }, this);

    void ISessionCallbacks.OnGameStarted(Game game) =>
        game.SetPlayerData(game.LocalSlots[0], new RuntimePlayer { CharacterPrototype = AssetGuid.Of("player"), UserId = _id, Username = "Wim_" });

    PlayerInput ISessionCallbacks.PollInput(Game game, int slot) => default(Input).Pack();
}
