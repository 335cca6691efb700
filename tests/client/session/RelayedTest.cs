using Draskel.Online;
using Microsoft.Extensions.Time.Testing;

namespace Draskel.Client.Tests;

/// <summary>The whole client and a real relay on this machine. Other players may join.
/// Time passes for all of them only with the client's frames, so the tests run alike on busy machines.</summary>
public abstract class RelayedTest : PlayedTest
{
    internal const string Room = "room";

    private const int LongestWait = 3 * 60 * 64;

    private static readonly TimeSpan OneFrame = TimeSpan.FromSeconds(1d / 64);

    private readonly FakeTimeProvider _time = new();
    private readonly Func<RoomClient> _usualClient = MultiplayerManager.NewClient;
    private readonly Random _raids;
    private Relay _relay;
    private bool _hasChangedTruth;

    /// <summary><c>raids</c>: the seed of all raids that the relay draws. So each run of a test plays the same ones. Otherwise, an enemy could sometimes kill a
    /// character at the wrong moment, and the test would fail by chance.</summary>
    protected RelayedTest(int raids = 1)
    {
        _raids = new(raids);
        TimerManager.Time = _time;
        MultiplayerManager.NewClient = () => new RoomClient(hasThread: false, _time) { Rules = SharedRaid.HashOf(GameAssets.All) };
        _relay = OpenRelay(Admit);
        MeetAt(Port);
    }

    protected static bool HasBegun => Q.IsRunning && Q.FV.Global.Playing && Q.FV.Exists(Q.Me);

    protected int Port => _relay.Port;

    /// <summary>The relay's frame of the raid. A change there soon reaches all players. Without a relay: the client's own frame.</summary>
    protected Frame Truth
    {
        get
        {
            _hasChangedTruth = true;
            return _relay.Truth ?? Q.FV;
        }
    }

    protected Stranger? Stranger { get; set; }

    /// <summary>Protects characters from all attackers: which enemies they meet in a raid is random.</summary>
    protected void Protect(params EntityHandle[] characters)
    {
        Truth.Global.Friendly = true;
        foreach (var character in characters)
        {
            Truth.Ref<Target>(character).IsActive = false;
            Truth.Ref<Dodge>(character).InitialChances = 100;
        }
    }

    protected static void Join(int players) =>
        MultiplayerManager.Instance!.ConnectToSessionGame(Room, "", players, MultiplayerManager.SessionMode.Networked);

    /// <summary>Begins a raid for two, with <c>Stranger</c> as the second player.</summary>
    protected void BeginBesideStranger(string raid, string id = "stranger")
    {
        if (!IsAtHome) StartAtHome();
        SocialManager.Instance!.Choice.SelectRaid(raid);
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
        Stranger = new(Port, id) { IsReady = true };
        UntilTheRelay(() => HasBegun);
    }

    /// <summary>Gives the player at home a new weapon, and equips it.</summary>
    protected void TakeUp(string weapon)
    {
        var belongings = PlayerDataManager.Instance!.Belongings;
        belongings.Stash.Keep([ItemConfigs.Make(GameAssets.Find<ItemConfig>(weapon))]);
        belongings.EquipBest(EquipmentSlotType.Weapon);
        Frame(5);
    }

    /// <summary>Takes off everything that could be lost.</summary>
    protected void TakeOff()
    {
        foreach (var slot in LoadoutSlot.All.Where(static slot => slot.CanBeLost))
            MultiplayerManager.Send(new RemoveEquippedItemCommand { Owner = Q.Me, SlotType = slot.Slot });
        Frame(20);
    }

    /// <summary>Lets the server send all players to the relay at this port.</summary>
    protected void MeetAt(int port) => Backend.Relay = new("local", "127.0.0.1", port);

    protected void StartRelay(JoinAuthorizer? mayEnter = null) => _relay = OpenRelay(mayEnter ?? Admit);

    private Relay OpenRelay(JoinAuthorizer mayEnter)
    {
        var relay = Relay.StartByHand(SharedRaid.Rules(GameAssets.All), _time, mayEnter);
        relay.Seeds = new(() => BitConverter.GetBytes(_raids.Next()));
        return relay;
    }

    /// <summary>Admits every player. In a private room, the first player chooses the raid. In any other room, the players get the raid for which the client has
    /// set out. If the client is still at home, they get the raid that is chosen there, for two players.</summary>
    private static Task<Pass?> Admit(string user, Guid game, string room)
    {
        var (own, chosen) = (MultiplayerManager.Instance!.Config, GameManager.Instance!.PlayData.RaidId);
        var plan = own.IsLobby ? new(chosen, 2) : new RaidPlan(GameAssets.All.Find<PlayData>(own.Mode)!.RaidId, own.PlayerCount, own.SoloMode);
        return Task.FromResult<Pass?>(PrivateRooms.IsPrivate(room) ? Pass.Unchecked : Pass.Unchecked with { Plan = plan });
    }

    protected void EndRelay() => _relay.Dispose();

    protected void UntilTheRelay(Func<bool> happened)
    {
        for (var frames = 0; !happened(); frames++)
        {
            if (frames > LongestWait) Assert.Fail($"It never happened. {string.Join('\n', Faults())}");
            Stranger?.Play();
            Frame();
            _time.Advance(OneFrame);
            Carry();
            _relay.Service();
            Carry();
        }
    }

    protected void TurnClock(TimeSpan by) => _time.Advance(by);

    /// <summary>Called before and after the relay runs. Tests that put something between the client and the relay override it to pass messages on.</summary>
    protected virtual void Carry() { }

    public override void Dispose()
    {
        // After a change to the relay's frame, the client's own one is wrong for a moment, which is logged.
        if (_hasChangedTruth) Assert.All(Faults(), static fault => Assert.Contains("tick", fault, StringComparison.OrdinalIgnoreCase));
        Stranger?.Leave();
        _relay.Dispose();
        MultiplayerManager.NewClient = _usualClient;
        TimerManager.Time = TimeProvider.System;
        base.Dispose();
    }
}
