using Draskel.Lockstep;

namespace Draskel.Simulation.Tests;

public sealed class RaidTests
{
    [Fact]
    public void A_raid_starts_step_by_step()
    {
        using var raid = new Arena(config => config.PlayerCount = 2);
        raid.Join("ann").Step();
        Assert.Empty(raid.Raised<EventRequestGenerationCommandRequired>());
        raid.Join("bob").Step();
        Assert.Equal(PlayerHandle.OfSlot(0), Assert.Single(raid.Raised<EventRequestGenerationCommandRequired>()).Leader);

        raid.Send(1, Arena.Map()).Step();
        Assert.Equal(0, raid.Frame.Heap.List(raid.Global.listSpawns).Count); // bob doesn't lead
        raid.Send(0, Arena.Map()).Step();
        Assert.Single(raid.Raised<EventMapDataReceived>());

        raid.Send(0, new ReadyRaidCommand { RaidDuration = 60 }).Step();
        Assert.Equal(2, raid.Raised<EventPlayerReadyToStartRaid>().Count());
        raid.Send(0, new ReadyToStartCommand()).Send(1, new ReadyToStartCommand()).Step();
        Assert.Empty(raid.Raised<EventOnGameReadyToStart>());
        raid.Step();
        Assert.Single(raid.Raised<EventOnGameReadyToStart>());

        raid.Send(0, new ReadyToStartVerificationCommand()).Step().Send(1, new ReadyToStartVerificationCommand()).Step().Step();
        Assert.Single(raid.Raised<EventOnGameStart>());
        Assert.Equal(raid.Frame.Number, raid.Global.GameStartFrame);

        // A minute, and five seconds of grace.
        Assert.Equal(65 * 60, TicksUntil<EventRaidTimerExpired>(raid), 5.0);
        Assert.Empty(raid.Errors);
    }

    [Fact]
    public void Nobody_waits_for_ever_for_players_who_never_come()
    {
        using var raid = new Arena(config => (config.PlayerCount, config.SecondsBeforeAutoGeneration, config.SecondsBeforeAutoStart) = (2, 1, 1));
        raid.Join("ann").Step();
        Assert.Equal(60, TicksUntil<EventRequestGenerationCommandRequired>(raid), 1.0);
        raid.Send(0, Arena.Map()).Step().Send(0, new ReadyRaidCommand { RaidDuration = 60 }).Step();
        Assert.Equal(60, TicksUntil<EventOnGameStart>(raid), 1.0);
    }

    [Fact]
    public void The_lead_passes_to_whoever_came_first_and_goes_with_the_character()
    {
        using var raid = new Arena(config => config.PlayerCount = 3);
        raid.Join("ann").Step().Join("bob").Join("cleo").Step();
        raid.Leave(0).Step();
        Assert.Equal(PlayerHandle.OfSlot(1), Assert.Single(raid.Raised<EventLeaderChanged>()).Leader);
        Assert.True(raid.Character("ann").IsNone);
        Assert.False(raid.Character("bob").IsNone);
    }

    [Fact]
    public void Whoever_comes_after_the_others_were_placed_stands_beside_his_mate_or_gets_an_exit()
    {
        using var raid = new Arena();
        raid.Join("ann").Play();
        raid.Join("bob", player => player.Teammates.Add("ann")).Step();
        Assert.Equal(1, Distance(raid, "ann", "bob"));
        raid.Join("cleo", player => player.Teammates.Add("dax")).Step();
        Assert.True(Distance(raid, "ann", "cleo") > 30);
        Assert.Equal(2, raid.Frame.Count<Extraction>());
    }

    [Fact]
    public void The_backpack_has_the_rows_of_the_skills_before_it_is_filled()
    {
        using var raid = new Arena();
        raid.Join("ann", player =>
        {
            player.statsUpgrade.PackpackSlotModifier = 4;
            player.backpack.Add(Painting(x: 0, y: 3));
            player.backpack.Add(Painting(x: 3, y: 0)); // lay upright, which doesn't travel
        }).Step();

        var inventory = raid.Frame.Ref<Inventory>(raid.Character("ann"));
        var items = raid.Frame.Heap.List(inventory.InventoryItems);
        Assert.Equal(4, inventory.CurrentHeight);
        Assert.Equal((2, 3, false), (items.Count, items[0].Y, items[0].IsRotated));
        Assert.Equal((3, 0, true), (items[1].X, items[1].Y, items[1].IsRotated));
    }

    private static InventoryItem Painting(int x, int y) => new()
    {
        Config = Arena.Ref<AssetRefItemConfig>("painting"), StackSize = 1, X = (ushort)x, Y = (ushort)y,
    };

    private static Fixed Distance(Arena raid, string one, string other) => FixedVector3.Distance(
        raid.Frame.Ref<Transform3D>(raid.Character(one)).Position, raid.Frame.Ref<Transform3D>(raid.Character(other)).Position);

    private static double TicksUntil<T>(Arena raid) where T : EventBase
    {
        for (var ticks = 1; ticks < 5000; ticks++)
        {
            if (raid.Step().Raised<T>().Any()) return ticks;
        }

        return double.NaN;
    }
}
