using Draskel.Lockstep;
using Draskel.Trials.Raids;
using BalancingSettings = Draskel.Generation.BalancingSettings;
using ClientRandom = Draskel.Generation.ClientRandom;
using ItemDatabase = Draskel.Generation.ItemDatabase;
using PlayData = Draskel.Generation.PlayData;
using RaidGenerator = Draskel.Generation.RaidGenerator;

namespace Draskel.Simulation.Tests;

/// Ann leads, and her rival bob plays with her. Her client may be a changed one.
public sealed class LeaderTests : IDisposable
{
    private static readonly AssetRefEntityPrototype Zombie = AssetGuid.Of("enemy_zombie"), Brute = AssetGuid.Of("boss_brute");

    private readonly RaidLimits _limits = new()
    {
        Maps = [AssetGuid.Of("field")], Seconds = 600, Devices = [AssetGuid.Of("barrel")], Enemies = [Zombie],
        Modifiers = [default, new() { IsFriendly = true }, new() { Boss = Brute, BossItems = 4, BossGold = 150 }, new() { SecondsBetweenPacks = 45 }],
        Waves = [new() { From = 60, To = 500, Every = 45, Most = 3, Distance = 14 }, new() { From = 120, Most = 5, Distance = 18 }],
        SecondsBetweenAmbushes = 75, SecondsBetweenDrops = 120, GroupsForNoise = 2, BoxItems = 5, BoxGold = 400,
    };
    private readonly Arena _raid;

    public LeaderTests() => _raid = Arena.WithDesignersData(config => (config.PlayerCount, config.TeamSize, config.Limits) = (2, 1, _limits)).Join("ann").Join("bob").Step();

    private int Enemies => _raid.All<Enemy>().Length;

    [Theory]
    [InlineData("another map", false)]
    [InlineData("gold without end", false)]
    [InlineData("a raid of a second", false)]
    [InlineData("people as devices", false)]
    [InlineData("bosses as guards", false)]
    [InlineData("endless devices", false)]
    [InlineData("endless boxes", false)]
    [InlineData("endless pots", false)]
    [InlineData("honest content", true)]
    public void A_raid_is_made_of_what_its_mode_has(string content, bool counts)
    {
        var (map, ready) = (Arena.Map(), new ReadyRaidCommand { RaidDuration = content == "a raid of a second" ? 1 : 600 });
        if (content == "another map") map.Map = AssetGuid.Of("lobby");
        if (content == "gold without end") map.PotGoldRange = new(1, 60_000);
        _raid.Send(0, map).Step();
        var before = _raid.Frame.Count<Transform3D>();
        _raid.Send(0, content switch
        {
            "people as devices" => new SpawnInteractableCommand { InteractableData = [At("player", 1)] },
            "endless devices" => new SpawnInteractableCommand { InteractableData = [At("barrel", 4000)] },
            "bosses as guards" => new SpawnEnemiesCommand { EnemySpawnData = [At("boss_brute", 1)] },
            "endless boxes" => new SpawnLootCommand { LootSpawnInfo = [.. Enumerable.Repeat(new LootSpawnInfo(), 4000)] },
            "endless pots" => new SpawnPotGroupsCommand { Positions = [.. new FixedVector3[90]], Amounts = [.. Enumerable.Repeat(100, 90)] },
            _ => new SpawnInteractableCommand { InteractableData = [At("barrel", 5)] },
        }).Step();
        var made = _raid.Frame.Count<Transform3D>() - before;
        _raid.Send(0, ready).Step();
        var begins = content is not ("another map" or "gold without end" or "a raid of a second");
        Assert.Equal((counts ? 5 : 0, begins), (begins ? made : 0, (bool)_raid.Global.IsRaidReady));
    }

    [Theory]
    [InlineData(LootPointType.Small, false, 5, 400, true)]
    [InlineData(LootPointType.Small, false, 6, 1, false)]
    [InlineData(LootPointType.Small, false, 1, 401, false)]
    [InlineData(LootPointType.Small, true, 2, 1, false)]
    [InlineData(LootPointType.Safe, false, 20, 400, true)]
    [InlineData(LootPointType.Safe, false, 21, 1, false)]
    public void Boxes_are_as_rich_as_the_modes_own(LootPointType type, bool isSolo, int finds, int coins, bool counts)
    {
        var gold = Arena.Item("coin") with { StackSize = (ushort)coins };
        LootSpawnInfo box = new() { LootPointType = type, IsSolo = isSolo, Items = [.. Enumerable.Repeat(gold, finds)] };
        _raid.Send(0, Arena.Map()).Step().Send(0, new SpawnLootCommand { LootSpawnInfo = [box] }).Step();
        Assert.Equal(counts ? 1 : 0, _raid.All<Container>().Length);
    }

    /// Else one shot zombie would make her rich, or give her a gun that kills at the first hit.
    [Fact]
    public void Enemies_carry_only_what_players_may_have()
    {
        var rifle = Arena.Item("rifle", ItemType.Weapon);
        rifle.Data.Weapon.Level = 300;
        InventoryItem[] wanted = [Arena.Item("coin") with { StackSize = 60_000 }, Arena.Item("turret_gun"), rifle, Arena.Item("ring") with { StackSize = 60_000 }];
        var map = Arena.Map();
        map.lootTable = [.. wanted.Select(static item => new FPWeightedValue<InventoryItem> { Value = item, Weight = 1 })];
        _raid.Send(0, map).Step();
        var carried = _raid.Frame.Heap.List(_raid.Global.lootTable.Entries).Span.ToArray().Select(static entry => entry.Item).ToArray();
        Assert.Equal([rifle.Config.Id, AssetGuid.Of("ring")], carried.Select(static item => item.Config.Id));
        Assert.Equal(_raid.Frame.GameplaySettings!.HighestItemLevel, carried[0].Data.Weapon.Level);
        Assert.InRange(carried[1].StackSize, 1, 999);
    }

    [Theory]
    [InlineData(1, 0, true, 0)]    // the mode's own cease-fire
    [InlineData(0, 0, false, 0)]   // it isn't this raid's
    [InlineData(1, 20, false, 0)]  // she would switch it on while she is shot at
    [InlineData(2, 0, false, 1)]   // one boss, however often she asks
    [InlineData(2, 20, false, 0)]
    public void Modifiers_count_once_at_the_start(int modifier, int seconds, bool isFriendly, int bosses)
    {
        Play(modifier, seconds);
        for (var i = 0; i < 3; i++)
        {
            _raid.Send(0, new SetFriendlyCommand { IsFriendly = true }).Step().Send(0, new SetFriendlyCommand()).Step();
            _raid.Send(0, new SetSprintBonusCommand { SprintBonus = 5 }).Step();
            _raid.Send(0, new SpawnBossCommand { BossPrototype = Brute, LootItems = 4, GoldAmount = 150 }).Step();
            _raid.Send(0, new SpawnBossCommand { BossPrototype = Brute, LootItems = 900, GoldAmount = 9999 }).Step();
        }

        Assert.Equal((isFriendly, Fixed.Zero, bosses), ((bool)_raid.Global.Friendly, _raid.Global.SprintBonus, Enemies));
    }

    [Theory]
    [InlineData(30, 3, 0)]
    [InlineData(70, 3, 3)]     // the second one comes too soon
    [InlineData(70, 4, 0)]
    [InlineData(130, 5, 5)]
    [InlineData(130, 3, 6)]    // two kinds of waves are due
    [InlineData(130, 100, 0)]
    public void Waves_are_as_large_and_as_rare_as_the_modes_own(int seconds, int count, int come)
    {
        Play(modifier: 0, seconds);
        for (var i = 0; i < 5; i++) _raid.Send(0, new SpawnDroppingEnemiesCommand { EnemySpawnData = [At("enemy_zombie", count)] }).Step();
        Assert.Equal(come, Enemies);
    }

    [Fact]
    public void Nobody_falls_on_a_rivals_head()
    {
        Play(modifier: 0, seconds: 70);
        var bob = _raid.PositionOf(_raid.Character("bob"));
        SpawnData<AssetGuid> around = new() { Data = Zombie.Id, Positions = [bob, bob + new FixedVector3(0, 0, 15)] };
        _raid.Send(0, new SpawnDroppingEnemiesCommand { EnemySpawnData = [around] }).Step();
        Assert.Equal(1, Enemies);
    }

    [Theory]
    [InlineData(0, "ann", 80, 4)]        // as the mode does it now and then
    [InlineData(0, "bob", 80, 0)]
    [InlineData(0, "ann", 20, 0)]
    [InlineData(3, "bob", 50, 4)]        // packs for every team
    [InlineData(0, "a shut safe", 20, 0)]
    [InlineData(0, "an opened safe", 20, 8)]
    public void Ambushes_come_where_and_as_often_as_the_mode_sends_them(int modifier, string where, int seconds, int come)
    {
        Play(modifier, seconds);
        var place = new FixedVector3(0, 0, 20);
        if (where.Contains("safe"))
        {
            var safe = _raid.Frame.SpawnAt(AssetGuid.Of("box_safe"), place, 0);
            if (where == "an opened safe")
                _raid.Frame.FindAsset<InteractableConfig>(_raid.Frame.Ref<Interactable>(safe).Config.Id)!.Interact(_raid.Frame, _raid.Character("bob"), safe);
        }
        else place = _raid.PositionOf(_raid.Character(where));

        for (var i = 0; i < 4; i++)
        {
            _raid.Send(0, new SpawnPatternCommand { Pattern = AssetGuid.Of("pattern_ring"), Position = place, Prototypes = [Zombie, Zombie, Zombie, Zombie] }).Step();
            _raid.Send(0, new SpawnPatternCommand { Pattern = AssetGuid.Of("pattern_ring"), Position = place, Prototypes = [Brute] }).Step();
        }

        Assert.Equal(come, Enemies);
    }

    /// A leader who answers too late has a successor, who makes the raid once more.
    [Fact]
    public void Every_mode_gets_whole_what_its_own_leaders_draw()
    {
        var content = GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly).Assets;
        var generator = new RaidGenerator(
            content, content.All.OfType<ItemDatabase>().Single(), content.All.OfType<BalancingSettings>().Single(), new ClientRandom(7));
        foreach (var mode in content.All.OfType<PlayData>().Where(mode => mode.GetMaxPlayers() > 1))
        {
            var config = RaidHost.Configure(mode, seed: 1, bots: 0);
            config.Limits = mode.LimitsIn(content);
            var refused = new List<string>();
            using var raid = new TestFrame(new DraskelGame(), config, content, log: (level, line) =>
            {
                if (level == LogLevel.Warning) refused.Add($"{mode.id}: {line}");
            });
            foreach (var slot in (int[])[0, 1]) raid.With(slot, new RuntimePlayer { UserID = $"{slot}", CharacterPrototype = AssetGuid.Of("player") }).Step();
            foreach (var command in generator.GenerateRaid(mode).ToCommands().SkipLast(1)) raid.With(0, command).Step();
            while (raid.Frame.Global.Leader.Slot == 0) raid.Step();
            Command[] answers = [.. generator.GenerateRaid(mode).ToCommands()];
            foreach (var command in answers) raid.With(1, command).Step();
            Assert.Empty(refused);
            Assert.True(raid.Frame.Global.IsRaidReady, $"{mode.id} never begins.");
            Assert.Equal(
                answers.OfType<SpawnMapCommand>().Single().lootTable.Select(static choice => Describe(choice.Value)),
                raid.Frame.Heap.List(raid.Frame.Global.lootTable.Entries).Span.ToArray().Select(static entry => Describe(entry.Item)));

            // No honest item is changed on its way into its box.
            InventoryItem[] drawn = [.. answers.OfType<SpawnLootCommand>().SelectMany(command => command.LootSpawnInfo).SelectMany(box => box.Items)];
            var found = new List<InventoryItem>();
            foreach (var box in raid.Frame.Each<Container, Inventory>())
            {
                if (raid.Frame.Ref<Container>(box).type != LootPointType.Safe) found.AddRange(raid.Frame.Heap.List(raid.Frame.Ref<Inventory>(box).InventoryItems).Span);
            }

            Assert.Equal(drawn.Select(Describe).Order(), found.Select(Describe).Order());
        }
    }

    public void Dispose() => _raid.Dispose();

    private static string Describe(InventoryItem item) => $"{item.Config.Id} {item.StackSize} {(item.Data.Kind == ItemData.WEAPON ? item.Data.Weapon.Level : 0)}";

    private void Play(int modifier, int seconds)
    {
        var map = Arena.Map();
        map.gameModeIndexes = [modifier];
        _raid.Play(slots: 2, map);
        _raid.Global.TimeSpentInRaid = seconds;
    }

    private static SpawnData<AssetGuid> At(string prototype, int count) =>
        new() { Data = AssetGuid.Of(prototype), Positions = [.. Enumerable.Range(0, count).Select(place => new FixedVector3(place % 50 - 25, 0, 25))] };
}
