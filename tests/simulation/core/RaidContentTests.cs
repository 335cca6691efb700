/*
 * Sends the commands that add content to a running raid and checks what then stands in it. The
 * constructor starts a raid on a map with its own gold range and loot table, and the tests send
 * commands from Ann's slot 0 and step once. They read the results from the raised events or from
 * the frame. Names that no asset has, such as nobody and nothing, have to be skipped with one
 * logged error while the rest of the command still takes effect.
 */
namespace Draskel.Simulation.Tests;

/// <summary>Commands with which a client adds boxes, enemies and supplies to a running raid. Ann plays alone: in a raid for several players, these commands are
/// refused.</summary>
public sealed class RaidContentTests : IDisposable
{
    private readonly Arena _raid = Arena.WithDesignersData(slots: 1);

    public RaidContentTests()
    {
        var map = Arena.Map();
        // The upper end isn't drawn: with 5 and 6, each pot has to hold exactly 5.
        map.PotGoldRange = new(5, 6);
        // The weights make the boss's loot telling: the smg with weight 0 must not appear, and the
        // statue has to win against the ring in spite of 1 to 999.
        map.LootTable = [new() { Value = Arena.Item("smg"), Weight = 0 }, new() { Value = Arena.Item("ring"), Weight = 999 },
            new() { Value = Arena.Item("statue"), Weight = 1 }];
        _raid.Join("ann").Play(map: map);
    }

    private Frame Frame => _raid.Frame;

    [Fact]
    public void Boxes_are_filled_with_the_items_that_exist()
    {
        // No asset is called nothing, so the box comes with the rifle alone.
        LootSpawnInfo shared = new() { Position = new(3, 0, 4), Items = [Arena.Item("rifle", ItemType.Weapon), Arena.Item("nothing")] };
        LootSpawnInfo single = new() { LootPointType = LootPointType.Crate, IsSolo = true };
        _raid.Send(0, new SpawnLootCommand { LootSpawnInfo = [shared, single] }).Step();
        var boxes = _raid.Raised<EventContainerSpawned>().Select(raised => raised.Container).ToArray();
        // The first box counts as a weapon box, as the rifle is what it holds. The second was sent
        // without items and takes any kind.
        Assert.Equal(
            [(false, ItemType.Weapon), (true, ItemType.All)],
            boxes.Select(box => ((bool)Frame.Ref<Container>(box).IsSolo, Frame.Ref<Container>(box).Kind)));
        Assert.Equal(shared.Position, _raid.PositionOf(boxes[0]));
        var rifle = Assert.Single(_raid.ItemsOf(boxes[0]));
        Assert.Equal(AssetGuid.Of("rifle"), rifle.Data.Weapon.Config.Id);
        Assert.StartsWith("ItemConfig with id", Assert.Single(_raid.Errors));
    }

    [Fact]
    public void Supplies_say_why_they_come_without_tags()
    {
        // Removing the opening bracket is enough to keep a tag from starting, so the closing one
        // may stay in the expected text.
        _raid.Send(0, new SpawnDropCommand { DropLootSpawnInfo = new() { LootPointType = LootPointType.Drop }, Context = "<b>Supplies" });
        var drop = Assert.Single(_raid.Step().Raised<EventContainerSpawned>());
        Assert.Equal((LootPointType.Drop, "b>Supplies"), (drop.Type, drop.Context.ToString()));
    }

    [Fact]
    public void Enemies_wait_only_where_they_can_walk()
    {
        // The zombie gets two places. (99, 0, 0) can't be walked on and is dropped, while (25, 0,
        // 25) stays.
        SpawnData<AssetGuid>[] enemies = [At("nobody", new FixedVector3(1, 0, 1)), At("enemy_zombie", new(99, 0, 0), new(25, 0, 25))];
        _raid.Send(0, new SpawnEnemiesCommand { EnemySpawnData = enemies }).Step();

        var waiting = Frame.Heap.List(Frame.Ref<EnemySpawnerContainer>(_raid.All<GameMap>()[0]).Spawners).Span.ToArray();
        Assert.Equal(new FixedVector2(25, 25), Assert.Single(waiting).Position);
        // The command creates waiting places and no enemies yet, unlike the one for enemies who
        // drop in.
        Assert.Empty(_raid.All<Enemy>());
        Assert.StartsWith("EnemyConfig with id", Assert.Single(_raid.Errors));
    }

    [Fact]
    public void Enemies_who_drop_in_are_there_at_once()
    {
        _raid.Send(0, new SpawnDroppingEnemiesCommand { EnemySpawnData = [At("nobody"), At("enemy_zombie", new(1, 0, 0), new(5, 0, 0))] });
        Assert.Equal(
            [new(1, 0, 0), new(5, 0, 0)], _raid.Step().Raised<EventOnPatternSpawned>().Select(raised => _raid.PositionOf(raised.Enemy)));
        Assert.Single(_raid.Errors);

        _raid.Send(0, new KillAllEnemiesCommand { Killer = _raid.Character("ann") }).Step();
        // Both zombies count as Ann's kills, because the command named her as the killer.
        Assert.Equal(2, _raid.Raised<EventKilled>().Count(raised => raised.Killer == _raid.Character("ann")));
    }

    [Fact]
    public void A_pattern_stands_around_its_place()
    {
        _raid.Send(0, new SpawnPatternCommand
        {
            Pattern = AssetGuid.Of("pattern_pincer"), Position = new(10, 0, 0),
            Prototypes = [.. Enumerable.Repeat<AssetRefEntityPrototype>(AssetGuid.Of("enemy_zombie"), 4)],
        }).Step();
        // Doubling keeps the halves through ToInt: the numbers stand for x of about 7, 7.5, 13 and
        // 12.5, whose mean is the 10 of the pattern's place.
        Assert.Equal([14, 15, 26, 25], _raid.All<Enemy>().Select(enemy => (_raid.PositionOf(enemy).X * 2).ToInt()));
    }

    [Fact]
    public void Pots_stand_around_their_places_with_the_raids_gold()
    {
        // Places and amounts belong together by index. The first place gets 3 pots, the second
        // gets none for -1, and the 7 has no place, so 3 pots are left in all.
        _raid.Send(0, new SpawnPotGroupsCommand { Positions = [new(10, 0, 0), new(0, 0, 10)], Amounts = [3, -1, 7] }).Step();

        Assert.Equal(3, _raid.All<Pot>().Length);
        Assert.All(_raid.All<Pot>(), pot =>
        {
            // Distances in hundredths: a pot stands between 0.5 and 1 from its place.
            Assert.InRange((FixedVector3.Distance(_raid.PositionOf(pot), new(10, 0, 0)) * 100).ToInt(), 50, 100);
            Assert.Equal(5, Assert.Single(_raid.ItemsOf(pot)).StackSize);
        });
    }

    [Fact]
    public void A_boss_carries_gold_and_the_best_of_the_raids_table()
    {
        _raid.Send(0, new SpawnBossCommand { BossPrototype = AssetGuid.Of("boss_brute"), LootItems = 2, GoldAmount = 25 }).Step();
        // The boss's own items come first, so the last three are what the command added: the
        // coins, then the two drawn items.
        var carried = _raid.ItemsOf(Assert.Single(_raid.All<Enemy>()))[^3..];
        Assert.Equal(
            [("coin", 25), ("statue", 1), ("statue", 1)], carried.Select(item => (item.Config.Find(Frame)!.Name, (int)item.StackSize)));
        // Two statues are alike in all but their instance id, by which commands pick out an item.
        Assert.Distinct(carried.Select(item => item.InstanceId));
    }

    /// <summary>For each item that has no room among the boss's items, another one is drawn.</summary>
    [Fact]
    public void A_boss_carries_as_much_as_his_raid_promises()
    {
        // Each boss has to end up with 2 + 6 + 1 = 9 items: his own, the drawn ones and one stack
        // of coins.
        const int ofHisOwn = 2;
        var table = Frame.Heap.List(_raid.Global.LootTable.Entries);
        table.Add(new LootTableEntry { Item = Arena.Item("painting"), Weight = 9 });
        var command = new SpawnBossCommand { BossPrototype = AssetGuid.Of("boss_brute"), LootItems = 6, GoldAmount = 25 };
        // What is drawn differs from boss to boss, so ten of them make it likelier that an item
        // without room turns up.
        for (var boss = 0; boss < 10; boss++) _raid.Send(0, command).Step();
        Assert.All(_raid.All<Enemy>(), boss => Assert.Equal(ofHisOwn + 6 + 1, _raid.ItemsOf(boss).Length));
    }

    [Fact]
    public void No_amount_stops_the_others_machines()
    {
        _raid.Send(0, new SpawnPotGroupCommand { Amount = int.MaxValue }).Step();
        _raid.Send(0, new SpawnBossCommand { BossPrototype = AssetGuid.Of("boss_brute"), LootItems = 1_000_000 }).Step();
        // The index shows how many items were made. The upper bound proves that the amounts were
        // cut, the lower one that the commands weren't simply refused.
        Assert.InRange(_raid.Global.InventoryItemIndex, 100, 2000);
    }

    public void Dispose() => _raid.Dispose();

    /// <summary>
    /// Without places, Positions is an empty array and not null.
    /// </summary>
    private static SpawnData<AssetGuid> At(string prototype, params FixedVector3[] places) =>
        new() { Data = AssetGuid.Of(prototype), Positions = places };
}
