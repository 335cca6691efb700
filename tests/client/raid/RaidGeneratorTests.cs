using System.Numerics;

namespace Draskel.Client.Tests;

public sealed class RaidGeneratorTests
{
    private static BalancingSettings Balancing => GameAssets.Only<BalancingSettings>();

    /// <summary>A generated raid fits the figures of its mode, whatever the seed.</summary>
    [Theory]
    [InlineData("mode_desert")]
    [InlineData("mode_apo")]
    [InlineData("mode_rome")]
    [InlineData("mode_constru")]
    [InlineData("mode_resi")]
    [InlineData("mode_scifi")]
    public void A_raid_is_whole(string name)
    {
        var mode = GameAssets.Find<PlayData>(name);
        for (var seed = 0; seed < 5; seed++)
        {
            var raid = Generate(mode, seed);
            Assert.Equal(mode.NumberOfContainers, raid.Containers.DistinctBy(box => box.Position).Count());
            Assert.True(raid.Containers.Count(box => box.Items.Count > 0) > raid.Containers.Count / 2);
            Assert.Equal(mode.NumberOfContainers / 2, raid.Containers.Count(box => box.IsSolo));
            Assert.All(raid.Containers, box => Assert.InRange(box.Items.Count, 0, box.IsSolo ? 1 : mode.ItemCountRange.Y - 1));
            Assert.DoesNotContain(raid.Containers,
                box => box.IsSolo && box.Items.Exists(item => ItemConfigs.ConfigOf(item) is TrinketConfig));
            Assert.Distinct(raid.Containers.Append(raid.Safe!).SelectMany(box => box.Items).Select(item => item.InstanceId));

            Assert.NotEmpty(raid.Enemies);
            Assert.All(raid.Enemies.Concat(raid.FillEnemies), enemy => Assert.True(
                raid.SpawnPoints.Min(spawn => FixedVector3.Distance(spawn, enemy.Position)) >= Balancing.RadiusSpawnExtractEnemies));
            Assert.DoesNotContain(raid.Interactables, device => raid.GoldPots.ContainsKey(device.Position));

            // Nobody lands beside another team while there are places in between.
            var teams = raid.SpawnPoints[..mode.TotalTeams];
            Assert.Equal(8, raid.SpawnPoints.Distinct().Count());
            Assert.All(teams, team => Assert.All(teams.Where(other => other != team),
                other => Assert.InRange(FixedVector3.Distance(team, other).ToInt(), 55, 200)));
        }
    }

    /// <summary>A turret near a landing place would shoot players before they can walk.</summary>
    [Theory]
    [InlineData("mode_resi")]
    [InlineData("mode_desert")]
    public void Nobody_lands_in_front_of_a_turret(string name)
    {
        var (mode, turret) = (GameAssets.Find<PlayData>(name), AssetGuid.Of("map_turret"));
        var raids = Enumerable.Range(0, 60).Select(seed => Generate(mode, seed)).ToArray();
        var turrets = raids.SelectMany(raid => raid.Interactables.Where(device => device.AssetGuid == turret)
            .Select(device => raid.SpawnPoints.Min(spawn => FixedVector3.Distance(spawn, device.Position)))).ToArray();
        Assert.NotEmpty(turrets);
        Assert.All(turrets, distance => Assert.True(distance >= Balancing.RadiusSpawnExtractEnemies));
    }

    [Fact]
    public void A_raid_is_sent_in_its_order_and_in_portions()
    {
        var raid = Generate(GameAssets.Find<PlayData>("mode_desert"), 1);
        raid.Enemies.Clear();
        raid.FillEnemies.Clear();
        raid.Enemies.AddRange(Enumerable.Range(0, 141).Select(place => new AssetRefEntityPairAtPosition(Kind(place), new(place, 0, 0))));

        var commands = raid.ToCommands().ToArray();
        Type[] order =
        [
            typeof(SpawnMapCommand), typeof(SpawnLootCommand), typeof(SpawnSafeCommand), typeof(SpawnEnemiesCommand),
            typeof(SpawnInteractableCommand), typeof(SpawnPotGroupsCommand), typeof(ReadyRaidCommand),
        ];
        Assert.Equal(order, commands.Select(command => command.GetType()).Distinct());

        var portions = commands.OfType<SpawnEnemiesCommand>().Select(command => command.EnemySpawnData).ToArray();
        Assert.Equal([70, 70, 1], portions.Select(portion => portion.Sum(kind => kind.Positions.Length)));
        Assert.All(portions.SelectMany(kinds => kinds),
            kind => Assert.All(kind.Positions, at => Assert.Equal(Kind(at.X.ToInt()), kind.Data)));

        static AssetGuid Kind(int place) => AssetGuid.Of(place % 3 == 0 ? "enemy_pistol" : "enemy_fodder");
    }

    [Fact]
    public void A_deathmatch_has_neither_loot_nor_enemies()
    {
        var commands = Generate(GameAssets.Find<PlayData>("mode_arena"), 1).ToCommands();
        Assert.DoesNotContain(commands, command => command is SpawnLootCommand or SpawnSafeCommand or SpawnEnemiesCommand);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 0)]     // an enemy must cost less than what is left
    [InlineData(2, 1)]
    [InlineData(40, 39)]
    public void Guards_cost_their_budget_but_for_one(int budget, int least)
    {
        var (table, random) = (GameAssets.Find<EnemyTable>("foes_army"), new ClientRandom(1));
        for (var i = 0; i < 20; i++)
        {
            var spent = table.GetEnemyBatch(budget, GameAssets.All, random).Sum(Cost);
            Assert.InRange(spent, least, least == 0 ? 0 : budget);
        }

        static int Cost(AssetRefEntityPrototype enemy) =>
            GameAssets.All.Find<EnemyConfig>(GameAssets.All.Find<EntityPrototype>(enemy.Id)!.Find<EnemyPrototype>()!.Config.Id)!.Cost;
    }

    [Fact]
    public void Points_fill_their_area_and_keep_apart()
    {
        var points = PoissonDiscSampling.GeneratePoints(5, new(80, 40), new(100, -20), 30, new ClientRandom(1));
        Assert.All(points, point => Assert.True(point is { X: >= 60 and < 140, Y: >= -40 and < 0 }));
        Assert.All(points, point => Assert.Single(points, other => Vector2.Distance(point, other) < 5));
        for (var x = 60; x <= 140; x += 10)
            for (var y = -40; y <= 0; y += 10)
                Assert.Contains(points, point => Vector2.Distance(point, new(x, y)) < 10);
    }

    private static GeneratedRaid Generate(PlayData mode, int seed) =>
        new RaidGenerator(GameAssets.All, GameAssets.Only<ItemDatabase>(), Balancing, new ClientRandom(seed)).GenerateRaid(mode);
}
