using System.Diagnostics;
using Draskel.Online;

namespace Draskel.Client.Tests;

/// The whole client in a room of a true relay at this machine.
public sealed class RelayedRaidTests : PlayedTest
{
    const string Room = "room";

    readonly Relay relay = Relay.Start(0, isPublic: false);
    Stranger? stranger;

    public RelayedRaidTests() => MultiplayerManager.RelayAddress = RelaySettings.Parse($"127.0.0.1:{relay.Port}");

    static bool HasBegun => Q.IsRunning && Q.FV.Global.Playing && Q.FV.Exists(Q.Me);

    [Theory]
    [InlineData("Try Again")]
    [InlineData("CANCEL")]
    public void A_raid_begins_and_a_relay_that_closes_is_told_and_leads_home_without_the_bag(string answer)
    {
        StartAtHome();
        var story = new List<string>();
        MultiplayerManager.OnConnectedToRoomEvent.Subscribe(MultiplayerManager.Instance, () => story.Add("room"));
        MultiplayerManager.OnGameStarted.Subscribe(MultiplayerManager.Instance, () => story.Add("raid"));
        MultiplayerManager.OnDisconnectedEvent.Subscribe(MultiplayerManager.Instance, () => story.Add("gone"));

        Join(players: 1);
        UntilTheRelay(() => HasBegun);
        Assert.NotSame(Q.FP, Q.FV);
        Assert.True(Q.FV.Count<Container>() > 0);

        // Nobody cheats where others could join.
        DebugPanel.Show();
        Assert.Equal(
            [false, true], ((string[])["Unalive", "ToggleProfiler"]).Select(name => Scenes.FindAll<Button>(inactive: true)
                .Single(button => button.Node.Name == name).Interactable));
        DebugPanel.Hide();

        relay.Dispose();
        UntilTheRelay(() => UIManager.Instance!.GetScreen<DialogScreen>()!.IsOpen);
        Assert.Equal(["room", "raid", "gone"], story);

        var lmg = ItemRecord.Make(GameAssets.Find<ItemConfig>("lmg"));
        Assert.True(Q.FP.Ref<Inventory>(Q.Me).AddWhole(Q.FP, ref lmg));
        Assert.Single(Scenes.FindAll<Button>(), button => button.Caption == answer).Clicked.Raise();
        Frame(2);
        Until(() => IsAtHome && !UIManager.Instance!.LoadingScreen.Active, "The headquarters");
        var things = PlayerDataManager.Instance!.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FP).Items).Select(item => item.Config);
        Assert.DoesNotContain(lmg.Config, things);
    }

    [Fact]
    public void Who_inherits_the_lead_before_the_raid_is_filled_fills_it()
    {
        StartAtHome();
        stranger = new(new RuntimeConfig
        {
            GameplaySettings = AssetGuid.Of("gameplay"), Map = AssetGuid.Of("transit"), PlayerCount = 2, TeamSize = 2,
            GameModeCode = GameMode.Raid, SecondsBeforeAutoGeneration = 600, SecondsBeforeAutoStart = 1,
        });
        UntilTheRelay(() => stranger.Raid?.Game?.Verified.Number > 0);
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && Q.FV.Global.AskedForGenerationCommand);
        Assert.False(Q.IsLeader());

        stranger.Raid!.Shutdown();
        UntilTheRelay(() => HasBegun);
        Assert.Equal(GameManager.Instance!.PlayData.numberOfContainers + 1, Q.FV.Count<Container>());
    }

    [Fact]
    public void Who_leaves_a_raid_and_comes_back_may_only_watch()
    {
        StartAtHome();
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
        stranger = new(new RuntimeConfig()) { IsReady = true };
        UntilTheRelay(() => HasBegun);

        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        UntilTheRelay(() => IsAtHome);
        Join(players: 2);

        // On the way there the raid may be told from its beginning, with the old character.
        UntilTheRelay(() => Q.IsPlaying && Q.Me.IsNone && CameraRig.Subject.Alive() && !UIManager.Instance!.LoadingScreen.Active);
        Assert.Equal(1, Q.FV.Count<CharacterController3D>());
    }

    public override void Dispose()
    {
        MultiplayerManager.RelayAddress = null;
        stranger?.Leave();
        relay.Dispose();
        base.Dispose();
    }

    static void Join(int players) =>
        MultiplayerManager.Instance!.ConnectToSessionGame(Room, "", players, MultiplayerManager.SessionMode.Networked);

    /// A relay goes by the true clock. The limit is only there so that a failure ends.
    void UntilTheRelay(Func<bool> happened)
    {
        for (var clock = Stopwatch.StartNew(); !happened(); Thread.Yield())
        {
            if (clock.Elapsed > TimeSpan.FromMinutes(2)) Assert.Fail($"It never happened. {string.Join('\n', Faults())}");
            stranger?.Play();
            Frame();
        }
    }

    /// Somebody who opens the room, and never does what is asked of a leader.
    sealed class Stranger : IRoomListener, ISessionCallbacks
    {
        readonly RoomClient client = new();
        readonly RuntimeConfig config;

        public Stranger(RuntimeConfig config)
        {
            this.config = config;
            client.AddListener(this);
            Assert.True(client.Connect(MultiplayerManager.RelayAddress! with { AppVersion = Device.Version }, "stranger"));
        }

        public NetworkedSession? Raid { get; private set; }

        /// Says so again and again, whatever is going on.
        public bool IsReady { get; init; }

        public void Play()
        {
            client.Service();
            if (IsReady && Clock.Frame % 30 == 0) Raid?.Game?.Send(Clock.Frame % 60 == 0 ? new ReadyToStartCommand() : new ReadyToStartVerificationCommand());
            Raid?.Update(TimeSpan.FromSeconds(Clock.Delta));
        }

        public void Leave()
        {
            Raid?.Shutdown();
            Raid?.ReleaseFrames();
            client.Disconnect();
        }

        void IRoomListener.OnConnectedToMaster(string region) => client.JoinOrCreate(new(Room, 9));

        void IRoomListener.OnJoinedRoom() =>
            Raid = new(new() { Game = new DraskelGame(), Config = config, Assets = GameAssets.All, Callbacks = this }, client);

        void ISessionCallbacks.OnGameStarted(Game game) =>
            game.SetPlayerData(game.LocalSlots[0], new RuntimePlayer { CharacterPrototype = AssetGuid.Of("player"), UserID = "stranger" });

        PlayerInput ISessionCallbacks.PollInput(Game game, int slot) => default;
    }
}
