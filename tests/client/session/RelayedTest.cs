using Draskel.Online;
using Microsoft.Extensions.Time.Testing;

namespace Draskel.Client.Tests;

/// The whole client and a true relay at this machine. Others may play too.
/// Time passes for all of them only with the client's frames, so it is the same on every machine, however busy.
public abstract class RelayedTest : PlayedTest
{
    internal const string Room = "room";

    const int LongestWait = 3 * 60 * 64;

    static readonly TimeSpan frame = TimeSpan.FromSeconds(1d / 64);

    readonly FakeTimeProvider time = new();
    readonly Func<RoomClient> usualClient = MultiplayerManager.NewClient;
    Relay relay;
    bool hasChangedTruth;

    protected RelayedTest()
    {
        TimerManager.Time = time;
        MultiplayerManager.NewClient = () => new RoomClient(hasThread: false, time) { Rules = SharedRaid.HashOf(GameAssets.All) };
        relay = Relay.StartByHand(SharedRaid.Rules(GameAssets.All), time, Admit);
        MeetAt(Port);
    }

    protected static bool HasBegun => Q.IsRunning && Q.FV.Global.Playing && Q.FV.Exists(Q.Me);

    protected int Port => relay.Port;

    /// The raid as its relay sees it. Whatever is changed there is soon true for everybody. His own, where no relay carries it.
    protected Frame Truth
    {
        get
        {
            hasChangedTruth = true;
            return relay.Truth ?? Q.FV;
        }
    }

    protected Stranger? Stranger { get; set; }

    /// From all who would strike them down before it is time: whom they meet in a raid is chance.
    protected void Protect(params EntityHandle[] characters)
    {
        Truth.Global.Friendly = true;
        foreach (var character in characters) (Truth.Ref<Target>(character).IsActive, Truth.Ref<Dodge>(character).InitialChances) = (false, 100);
    }

    protected static void Join(int players) =>
        MultiplayerManager.Instance!.ConnectToSessionGame(Room, "", players, MultiplayerManager.SessionMode.Networked);

    /// In a raid for two, with somebody whom he doesn't know.
    protected void BeginBesideStranger(string raid, string id = "stranger")
    {
        if (!IsAtHome) StartAtHome();
        SocialManager.Instance!.Choice.SelectRaid(raid);
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
        Stranger = new(Port, id) { IsReady = true };
        UntilTheRelay(() => HasBegun);
    }

    /// At home, with one that he hasn't had before.
    protected void TakeUp(string weapon)
    {
        var belongings = PlayerDataManager.Instance!.Belongings;
        belongings.Stash.Keep([ItemConfigs.Make(GameAssets.Find<ItemConfig>(weapon))]);
        belongings.EquipBest(EquipmentSlotType.Weapon);
        Frame(5);
    }

    /// All that could be lost.
    protected void TakeOff()
    {
        foreach (var slot in LoadoutSlot.All.Where(static slot => slot.CanBeLost))
            MultiplayerManager.Send(new RemoveEquippedItemCommand { Owner = Q.Me, SlotType = slot.Slot });
        Frame(20);
    }

    /// The server sends everybody there.
    protected void MeetAt(int port) => Backend.Relay = new("local", "127.0.0.1", port);

    protected void StartRelay(JoinAuthorizer? mayEnter = null) => relay = Relay.StartByHand(SharedRaid.Rules(GameAssets.All), time, mayEnter ?? Admit);

    /// Anybody. The raid is the one for which the client has set out, or chosen before, and then for two.
    static Task<Pass?> Admit(string user, Guid game, string room)
    {
        var (own, chosen) = (MultiplayerManager.Instance!.Config, GameManager.Instance!.PlayData.id);
        var plan = own.IsLobby ? new(chosen, 2) : new RaidPlan(GameAssets.All.Find<PlayData>(own.Mode)!.id, own.PlayerCount, own.SoloMode);
        return Task.FromResult<Pass?>(RoomRules.IsPrivate(room) ? Pass.Unchecked : Pass.Unchecked with { Plan = plan });
    }

    protected void EndRelay() => relay.Dispose();

    protected void UntilTheRelay(Func<bool> happened)
    {
        for (var frames = 0; !happened(); frames++)
        {
            if (frames > LongestWait) Assert.Fail($"It never happened. {string.Join('\n', Faults())}");
            Stranger?.Play();
            Frame();
            time.Advance(frame);
            Carry();
            relay.Service();
            Carry();
        }
    }

    protected void TurnClock(TimeSpan by) => time.Advance(by);

    /// Whatever lies between the client and the relay.
    protected virtual void Carry() { }

    public override void Dispose()
    {
        // His own machine is wrong for a moment then, and says so.
        if (hasChangedTruth) Assert.All(Faults(), static fault => Assert.Contains("tick", fault, StringComparison.OrdinalIgnoreCase));
        Stranger?.Leave();
        relay.Dispose();
        (MultiplayerManager.NewClient, TimerManager.Time) = (usualClient, TimeProvider.System);
        base.Dispose();
    }
}
