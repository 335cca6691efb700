using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>A second player. He may come first and open the room, but his game does nothing that the raid asks of its leader, such as sending the raid's
/// content.</summary>
public sealed class Stranger : IRoomListener, ISessionCallbacks, ISessionConnection
{
    const int TicksBetweenWords = 30;

    readonly RoomClient client = MultiplayerManager.NewClient();
    readonly string id;
    Command? saidLast;
    int saidAt;

    public Stranger(int relay, string id = "stranger")
    {
        this.id = id;
        client.AddListener(this);
        Assert.True(client.Connect(new() { Port = relay, AppVersion = Device.Version }, id));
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
        client.Service();
        if (IsBusy) return;
        Raid?.Update(TimeSpan.FromSeconds(Clock.Delta));
        if (!IsReady || Raid?.Game is not { } game || game.Verified.Number < saidAt + TicksBetweenWords) return;
        saidAt = game.Verified.Number;
        game.Send(saidLast = saidLast is ReadyToStartCommand ? new ReadyToStartVerificationCommand() : new ReadyToStartCommand());
    }

    public void Leave()
    {
        Raid?.Shutdown();
        Raid?.ReleaseFrames();
        client.Disconnect();
    }

    void ISessionConnection.Send(ReadOnlySpan<byte> message, MessageChannel channel) => client.Send(message, channel);

    bool ISessionConnection.TryReceive(out ReadOnlySpan<byte> message) => client.TryReceive(out message);

    void IRoomListener.OnConnectedToMaster(string region) => client.JoinOrCreate(new(Room, 9));

    void IRoomListener.OnJoinedRoom() =>
        Raid = new(new()
        {
            Game = new DraskelGame(), Assets = GameAssets.All, Callbacks = this, Mode = Mode, Slots = RoomOptions.Places,
            MakeConfig = static (plan, seed) => SharedRaid.Draw(plan, seed, GameAssets.All),
        }, this);

    void ISessionCallbacks.OnGameStarted(Game game) =>
        game.SetPlayerData(game.LocalSlots[0], new RuntimePlayer { CharacterPrototype = AssetGuid.Of("player"), UserID = id, Username = "Wim_" });

    PlayerInput ISessionCallbacks.PollInput(Game game, int slot) => default(Input).Pack();
}
