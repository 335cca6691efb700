/*
 * Builds a small world with Stage for each case, acts on it through frame.Signals, Enemy.Spawn or
 * plain ticks, and reads the outcome from components and raised events. The spawning test feeds a
 * list of waiting spawns to the stage's own entity and compares arrivals tick by tick. The other
 * two write a config and a prototype of their own or start from a big enemy, then compare what is
 * carried, dropped or changed. Raised events are read in the tick that brought them, so the order
 * of stepping and reading matters.
 */
namespace Draskel.Simulation.Tests;

/// <summary>How enemies come, what they carry and what a hit does to them.</summary>
public sealed class EnemyLifeTests
{
    /// <summary>
    /// In the first row 12 comes at tick 0 and -12 at tick 15, while 13 is too far away and comes
    /// not at all, without holding up the one behind it. In the second row 8 and -5 join 12 in tick
    /// 0, and 13 is again left out.
    /// </summary>
    [Theory]
    [InlineData(new[] { 12, 13, -12 }, "0: 12 1 False, 15: -12 1 True")]
    [InlineData(new[] { 12, 8, 13, -5 }, "0: 12 1 False, 0: 8 1 False, 0: -5 1 True")] // within the player's view, all appear at once
    public void Those_near_a_player_come_one_after_the_other_once_the_raid_has_begun(int[] places, string comes)
    {
        using var stage = new Stage();
        stage.Frame.Set(stage.Self, default(EnemySpawnerContainer));
        var waiting = stage.Own<EnemySpawnerContainer>().Spawners;
        foreach (var x in places)
        {
            stage.Frame.Heap.List(waiting).Add(
                new EnemySpawningData { EnemyPrototype = AssetGuid.Of("enemy_fodder"), Position = new(x, 1), Animated = x < 0 });
        }

        // Steps up to frame 59 with the raid not yet begun, so that the count of sixty ticks below
        // starts at the same frame number whatever the Stage has used up, and no earlier tick lets
        // anyone in.
        stage.Frame.Global.Playing = false;
        Assert.Empty(stage.Step(59 - stage.Frame.Number).All<Enemy>());

        stage.Frame.Global.Playing = true;
        // The query is lazy: string.Join pulls each stage.Step() in turn, so PlaceOf and
        // IsAnimated look at the world in the very tick of the arrival.
        var arrivals = Enumerable.Range(0, 60).SelectMany(tick => stage.Step().Raised<EventEnemySpawned>().Select(
            arrival => $"{tick}: {stage.PlaceOf(arrival.Entity)} {IsAnimated(arrival.Entity)}"));
        Assert.Equal(comes, string.Join(", ", arrivals));

        bool IsAnimated(EntityHandle enemy) => stage.Raised<EventOnPatternSpawned>().Any(shown => shown.Enemy == enemy);
    }

    [Theory]
    [InlineData(40, 1, "ring", "crown coin ring")]
    [InlineData(40, 1, "", "crown coin")]
    [InlineData(0, 0, "ring", "crown")]
    public void An_enemy_carries_what_it_was_given_its_gold_and_perhaps_loot(int gold, int lootRate, string loot, string carried)
    {
        using var stage = new Stage();
        var frame = stage.Frame;
        frame.Context.Assets.Add(new EnemyConfig { Name = "worth", GoldValue = gold, LootRate = lootRate });
        frame.Context.Assets.Add(Arena.Prototype(
            "carrier", new Transform3DPrototype(), new NavMeshSteeringAgentPrototype(),
            new EnemyPrototype { Config = AssetGuid.Of("worth") }, new InventoryPrototype { InitWidth = 4, InitHeight = 4 }));
        // The table exists in each case. In the second row it stays empty, so even a loot rate of
        // 1 adds nothing to crown and coin.
        var table = frame.Global.LootTable.Entries = frame.Heap.Allocate<LootTableEntry>();
        if (loot != "") frame.Heap.List(table).Add(new LootTableEntry { Weight = 1, Item = stage.Item(loot) });

        var enemy = Enemy.Spawn(frame, AssetGuid.Of("carrier"), new FixedVector3(3, 0, 4), [stage.Item("crown")]);
        Assert.Equal((carried, "3 4"), (stage.In(enemy), Stage.Text(frame.Ref<Enemy>(enemy).SpawnPoint)));
        frame.Signals.OnKilled(enemy, stage.Self);
        var fallen = stage.All<Pickable>().Select(thing => frame.Ref<Pickable>(thing).InventoryItem).ToArray();
        // Sums the stacks, so the gold may fall in one pile or several; with 0 gold the sum over
        // no coins is 0 as well.
        Assert.Equal(gold, fallen.Where(item => item.Type == ItemType.Coin).Sum(item => item.StackSize));
    }

    [Fact]
    public void A_hit_turns_a_big_one_on_its_attacker_and_makes_it_run_once()
    {
        using var stage = new Stage("enemy_big", "mate 0 8");
        stage.Step(10).Own<TargetProvider>().TargetEntity = EntityHandle.None;
        var hit = new DamageInfo { Source = stage.Things[0], Target = stage.Self, Value = 1 };
        // Both hits land before the next tick. If each added its own bonus, the sum would be 2.8
        // instead of 1.4.
        for (var i = 0; i < 2; i++) stage.Frame.Signals.OnDamage(hit);
        Assert.Equal((stage.Things[0], true), (stage.Own<TargetProvider>().TargetEntity, stage.HasPendingEvent(stage.Self, "Damaged")));
        Assert.Equal("1.4", Stage.Text(stage.Own<NavMeshSteeringAgent>().SpeedBonus));

        stage.Run("SetMaxSpeed(MaxSpeed=1); ResetMoveSpeed").Step(190);
        Assert.Equal("2.4", Stage.Text(stage.Own<NavMeshSteeringAgent>().MaxSpeed + stage.Own<NavMeshSteeringAgent>().SpeedBonus));
    }
}
