/*
 * Checks when, where and for whom a raid sends enemies and supplies. The constructor builds a raid
 * around _coming; a test then fills _coming, starts the raid with Play and lets time run with
 * Pass, in that order. Pass sets the raid's clock by hand, so ten minutes cost 600 ticks, and it
 * removes the enemies it reports. A test whose enemies have to live on steps the raid itself.
 * xUnit makes a new instance for each test case, so settings and raid aren't shared between them.
 */
namespace Draskel.Simulation.Tests;

/// <summary>Enemies and supplies that come during a raid. Ann and bob are in different teams. In <c>Pass</c>, a second of the raid passes with each
/// tick.</summary>
public sealed class ArrivalTests : IDisposable
{
    private static readonly AssetRefEntityPrototype Zombie = AssetGuid.Of("enemy_zombie"), Brute = AssetGuid.Of("boss_brute");
    /// <summary>
    /// With a single entry, a weighted choice has only one outcome, so the tests needn't reckon
    /// with others.
    /// </summary>
    private static readonly List<FPWeightedValue<AssetRefEntityPrototype>> Zombies = [new() { Value = Zombie, Weight = 1 }],
        Rings = [new() { Value = AssetGuid.Of("pattern_ring"), Weight = 1 }];

    /// <summary>
    /// Play picks a modifier by its place in this list: 0 is a plain raid, 1 a friendly one, 2 has
    /// a boss, 3 sends packs. Inserting one in front shifts the numbers that the tests pass.
    /// </summary>
    private readonly RaidArrivals _coming = new()
    {
        Groups = Rings, Enemies = [Zombies], GroupsForNoise = 2,
        Modifiers =
        [
            default, new() { IsFriendly = true, SprintBonus = 1 }, new() { Boss = Brute, BossItems = 1, BossGold = 150 },
            new() { SecondsBetweenPacks = 45, Packs = Rings },
        ],
    };
    private readonly Arena _raid;

    public ArrivalTests()
    {
        // Tests change _coming after this, so they count on the raid reading this very object when
        // it plays.
        _raid = Arena.WithDesignersData(config => (config.PlayerCount, config.TeamSize, config.Arrivals) = (2, 1, _coming));
        _raid.Join("ann").Join("bob").Step();
    }

    [Fact]
    public void Waves_come_once_or_again_and_again()
    {
        _coming.Waves =
        [
            new()
            {
                From = 60, To = 540, EveryFrom = 45, EveryTo = 75,
                CountFrom = 2, CountTo = 6, DistanceFrom = 14, DistanceTo = 21, Enemies = Zombies,
            },
            new() { From = 240, DistanceFrom = 20, DistanceTo = 20, Always = [Brute, Zombie, Zombie, Zombie, Zombie, Zombie, Zombie] },
        ];
        Play();
        var came = Pass(600);
        // The wave that comes once has seven enemies from its Always list. That sets it apart from
        // the repeated one, which brings 2 to 5, as CountTo is exclusive.
        var once = Assert.Single(came, static wave => wave.Enemies.Length > 6);
        Assert.Equal((240, 7), (once.Second, once.Enemies.Length));
        came.Remove(once);
        Assert.All(came, static wave => Assert.InRange(wave.Enemies.Length, 2, 5));
        int[] again = [.. came.Select(static wave => wave.Second)];
        Assert.Equal(60, again[0]);
        // The bound leaves two seconds beyond EveryTo, as the clock moves in whole seconds here.
        // The last wave must lie within about one wait of 540, or the waves stopped too early, and
        // none may come after it.
        Assert.All(again.Zip(again.Skip(1)), static two => Assert.InRange(two.Second - two.First, 45, 77));
        Assert.InRange(again[^1], 540 - 76, 540);
    }

    /// <summary>Waves mustn't fall on the middle of the map, into a house, or on a player's head.</summary>
    [Theory]
    [InlineData(0, 55)]
    [InlineData(56, 55)]
    [InlineData(300, 400)]   // where there is no ground far and wide
    public void Waves_fall_around_somebody_under_the_sky(int edge, int farthest)
    {
        var wave = new EnemyWave
        {
            From = 1, CountFrom = 40, CountTo = 40, DistanceFrom = 18, DistanceTo = 18, IsClump = true, Enemies = Zombies,
        };
        _coming.Waves = [wave, wave, wave, wave];
        Play();
        var ground = _raid.Frame.FindAsset<MapDefinition>(AssetGuid.Of("desert"))!.NavMeshes[0];
        // From here on the raid uses the desert's first mesh, the same one that the places are
        // checked against below.
        _raid.Global.CurrentNavMeshRef = ground.Id;
        // Both stand on one spot, so the distance to it holds for whomever a wave was aimed at.
        foreach (var name in (string[])["ann", "bob"]) _raid.Place(_raid.Character(name), edge, edge);
        var enemies = Assert.Single(Pass(2)).Enemies;
        // Four waves of 40 come in the same second, so 160 is the most there can be; the test
        // accepts up to 60 missing.
        Assert.InRange(enemies.Length, 100, 160);
        Assert.All(enemies, enemy =>
        {
            Assert.InRange(FixedVector3.Distance(enemy, new(edge, 0, edge)).ToInt(), 9, farthest);
            Assert.True(ground.Contains(enemy, NavMesh.NoRegion), "In a house.");
        });
    }

    [Theory]
    [InlineData("ann opens a safe", true)]
    [InlineData("a bot opens a safe", false)]   // no enemies come for bots
    [InlineData("ann calls the helicopter", true)]
    public void Two_groups_come_for_a_noise(string noise, bool come)
    {
        _coming.HelicopterRate = 100;
        Play();
        var ann = _raid.Character("ann");
        // Without a player linked to her, ann counts as a bot.
        if (noise.Contains("bot")) _raid.Frame.Ref<PlayerLink>(ann).Player = PlayerHandle.None;
        var place = new FixedVector3(0, 0, 20);
        if (noise.Contains("safe"))
        {
            var safe = _raid.Frame.SpawnAt(AssetGuid.Of("box_safe"), place, 0);
            _raid.Frame.FindAsset<InteractableConfig>(_raid.Frame.Ref<Interactable>(safe).Config.Id)!.Interact(_raid.Frame, ann, safe);
        }
        else
        {
            // She goes to her own team's exit, and place moves there too, since the groups are
            // expected around the noise.
            var exit = _raid.All<Extraction>().Single(exit => _raid.Frame.Ref<Extraction>(exit).TeamId == _raid.TeamOf(ann));
            place = _raid.PositionOf(exit);
            _raid.Place(ann, place.X, place.Z).Step(2).Send(0, new TriggerExtractionCommand { ExtractionEntity = exit }).Step();
        }

        _raid.Global.TimeSpentInRaid = 0;
        var came = Pass(20);
        // GroupsForNoise is 2: one group comes in the first second, the other five seconds later.
        // A bot's noise brings none.
        Assert.Equal(come ? [1, 6] : [], came.Select(static group => group.Second));
        Assert.All(
            came.SelectMany(static group => group.Enemies),
            enemy => Assert.InRange(FixedVector3.Distance(enemy, place).ToInt(), 0, 8));
    }

    [Fact]
    public void Ambushes_and_supplies_come_now_and_then()
    {
        (_coming.AmbushesFrom, _coming.AmbushesTo) = (75, 120);
        (_coming.SuppliesFrom, _coming.SuppliesTo) = (100, 101);
        // The map needs something to supply; nine rings are more than the five boxes expected.
        var map = Arena.Map();
        map.Supplies = [.. Enumerable.Repeat(Arena.Item("ring"), 9)];
        Play(map: map);
        var boxes = new List<(int Second, FixedVector3 Place)>();
        var came = Pass(590, second =>
        {
            foreach (var spawned in _raid.Raised<EventContainerSpawned>()) boxes.Add((second, _raid.PositionOf(spawned.Container)));
        });
        // SuppliesTo is exclusive, so the wait is 100 seconds, and the box appears in the second
        // after it: 101, 202 and so on.
        Assert.Equal([101, 202, 303, 404, 505], boxes.Select(static box => box.Second));
        Assert.Distinct(boxes.Select(static box => box.Place));
        Assert.All(boxes, box => Assert.Contains(came, group => group.Second == box.Second));
        // Boxes bring enemies in their own second, so the arrivals left over are ambushes. 590
        // seconds hold 4 waits of 120 and 7 of 75.
        Assert.InRange(came.Count - boxes.Count, 4, 7);
    }

    /// <summary>Enemies come only for the living. If they also came for thrown walls or the dead, a player could put walls beside a rival to send him more
    /// enemies.</summary>
    [Fact]
    public void Enemies_come_for_the_living_alone()
    {
        _coming.Waves =
        [
            new()
            {
                From = 1, To = 500, EveryFrom = 1, EveryTo = 1,
                CountFrom = 1, CountTo = 2, DistanceFrom = 5, DistanceTo = 5, Enemies = Zombies,
            },
        ];
        Play();
        var (ann, bob) = (_raid.Character("ann"), _raid.Character("bob"));
        // Ann and bob stand on opposite sides of x = 0, so the sign of X tells beside whom an
        // enemy falls. The walls stand on bob's side.
        _raid.Place(ann, -30, 0).Place(bob, 30, 0);
        for (var wall = 0; wall < 6; wall++) _raid.Frame.SpawnAt(AssetGuid.Of("thrown_wall"), new(30, 0, 3 + wall), 0);
        _raid.Strike(bob);
        var came = Pass(100);
        // A wave may come each second; 40 leaves room for longer gaps. Without the lower bound, a
        // raid that sends nobody would pass the check below.
        Assert.InRange(came.Count, 40, 100);
        Assert.All(came.SelectMany(static wave => wave.Enemies), static enemy => Assert.True(enemy.X < 0, "He falls beside the walls."));
    }

    /// <summary>Waves of enemies appear farther from players than enemies can see. They must still find the players for whom they were sent.</summary>
    [Fact]
    public void Waves_find_whom_they_are_sent_for_and_lose_him_like_any_enemy_from_then_on()
    {
        _coming.Waves = [new() { From = 60, CountFrom = 8, CountTo = 8, DistanceFrom = 20, DistanceTo = 20, Enemies = Zombies }];
        Play();
        _raid.Step(5 * 60);   // enemies don't aim at players who have just come
        var (ann, bob) = (_raid.Character("ann"), _raid.Character("bob"));
        _raid.Place(ann, -30, 0).Place(bob, -30, 1);
        // So much health keeps both alive while eight zombies are after them for half a minute;
        // the dead would no longer be hunted.
        foreach (var victim in (EntityHandle[])[ann, bob])
        {
            _raid.Frame.Ref<Health>(victim).MaxValue = 1_000_000;
            _raid.Frame.Ref<Health>(victim).CurrentValue = 1_000_000;
        }

        // Jumps just past From, so that the next step sends the wave. Pass would remove the
        // enemies, which have to live on here.
        _raid.Global.TimeSpentInRaid = 61;
        _raid.Step();
        var sent = _raid.All<Enemy>();
        Assert.Equal(8, sent.Length);

        // Ann and bob run away together.
        _raid.Place(ann, 10, 0).Place(bob, 10, 1).Step(30 * 60);
        // The two were moved 40 units away, farther than the 20 at which the wave appeared, and
        // the enemies still came within 4 of ann.
        Assert.All(sent, enemy => Assert.InRange(FixedVector3.Distance(_raid.PositionOf(enemy), _raid.PositionOf(ann)).ToInt(), 0, 4));

        _raid.Place(ann, -30, 0).Place(bob, -30, 1).Step(60);
        // The same 40 units lie between them again, but this time the enemies have lost their
        // targets after a second.
        Assert.All(sent, enemy => Assert.True(_raid.Frame.Ref<TargetProvider>(enemy).TargetEntity.IsNone));
    }

    [Fact]
    public void Packs_fall_upon_each_team()
    {
        Play(modifier: 3);
        var came = Pass(100);
        // Packs come every 45 seconds, so twice in 100. Both times there must be an enemy within
        // 10 of ann and one within 10 of bob; a pack for one of them isn't enough.
        Assert.Equal([45, 90], came.Select(static packs => packs.Second));
        Assert.All(came, packs => Assert.All((string[])["ann", "bob"], name =>
            Assert.Contains(packs.Enemies, enemy => FixedVector3.Distance(enemy, _raid.PositionOf(_raid.Character(name))) < 10)));
    }

    [Fact]
    public void A_raid_has_its_modifier_from_the_first_tick_on()
    {
        Play(modifier: 1);
        // No Pass runs before this, so the modifier must be in force as soon as Play returns.
        Assert.Equal((true, (Fixed)1), ((bool)_raid.Global.Friendly, _raid.Global.SprintBonus));
        Assert.Empty(_raid.All<Enemy>());
    }

    [Fact]
    public void A_boss_waits_in_the_middle_of_maps_without_a_place_for_him()
    {
        Play(modifier: 2);
        var boss = Assert.Single(_raid.All<Enemy>());
        Assert.InRange(_raid.PositionOf(boss).XOZ.Length.ToInt(), 0, 1);
        // BossGold arrives as one stack among the things he carries.
        Assert.Contains(_raid.ItemsOf(boss), static item => item.StackSize == 150);
    }

    /// <summary>A modified client could run the raid ahead, and drop an item or shoot a tick earlier until it likes what comes.</summary>
    [Fact]
    public void Nobody_chooses_what_the_raid_sends()
    {
        // The runs differ only in extra draws from the frame's RNG. The lists hold place, rotation
        // and items in the order of arrival, so if they are equal, none of this hangs on those
        // draws.
        var (honest, steered) = (Decide(draws: 0), Decide(draws: 1));
        // Keeps the comparison from passing on two lists that are nearly empty.
        Assert.InRange(honest.Count, 60, 600);
        Assert.Equal(honest, steered);

        static List<string> Decide(int draws)
        {
            // Each run gets a raid and settings of its own, so the first can't influence the
            // second.
            using var test = new ArrivalTests();
            var (raid, coming) = (test._raid, test._coming);
            var arrivals = new List<string>();
            var known = new HashSet<EntityHandle>();
            (coming.AmbushesFrom, coming.AmbushesTo) = (20, 40);
            (coming.SuppliesFrom, coming.SuppliesTo) = (30, 60);
            coming.HelicopterRate = 50;
            coming.Waves =
            [
                new()
                {
                    From = 9, To = 300, EveryFrom = 9, EveryTo = 30,
                    CountFrom = 1, CountTo = 6, DistanceFrom = 9, DistanceTo = 20, Enemies = Zombies,
                },
            ];
            // One point of score is enough for this streak; the point is given in second 100
            // below.
            raid.Frame.RuntimeConfig.KillStreakConfigs.Add(new() { Score = 1, Action = AssetGuid.Of("streak_gold") });
            var map = Arena.Map();
            map.Supplies = [.. Enumerable.Repeat(Arena.Item("ring"), 9)];
            // Draws even before the raid starts, so that what Play puts on the map is compared
            // too.
            Draw();
            test.Play(modifier: 2, map);
            NoteNew();
            // Fills the spawn queue by hand, so that enemies who come from it are compared as
            // well.
            for (var place = 0; place < 30; place++)
                raid.Frame.Heap.List(raid.Global.EnemySpawnQueue).Add(new() { EnemyPrototype = Zombie, Position = new(place, 25) });
            var exit = raid.All<Extraction>().Single(exit => raid.Frame.Ref<Extraction>(exit).TeamId == raid.TeamOf(raid.Character("ann")));
            var there = raid.PositionOf(exit);
            // The command is only sent here; the first tick of Pass takes it up.
            raid.Place(raid.Character("ann"), there.X, there.Z).Step(2).Send(0, new TriggerExtractionCommand { ExtractionEntity = exit });
            test.Pass(300, second =>
            {
                NoteNew();
                Draw();
                if (second == 100) ScoreSystem.AddScore(raid.Frame, 1, 1);
            });
            return arrivals;

            void Draw()
            {
                for (var i = 0; i < draws; i++) raid.Frame.RNG.Next();
            }

            void NoteNew()
            {
                // known.Add returns false for what was noted before, so a thing enters the list
                // once, as it was when first seen.
                foreach (var thing in raid.All<Inventory>().Where(thing => raid.Frame.Has<Transform3D>(thing) && known.Add(thing)))
                {
                    var items = string.Join(" ", raid.ItemsOf(thing).Select(item => item.Config.Find(raid.Frame)?.Name));
                    arrivals.Add($"{raid.PositionOf(thing)} {raid.Frame.Ref<Transform3D>(thing).Rotation} {items}");
                }
            }
        }
    }

    public void Dispose() => _raid.Dispose();

    private void Play(int modifier = 0, SpawnMapCommand? map = null)
    {
        map ??= Arena.Map();
        // Chooses the entry of _coming.Modifiers by its index. A map passed in by the caller is
        // changed as well.
        map.GameModeIndexes = [modifier];
        _raid.Play(slots: 2, map);
        // Tests count seconds from zero, whatever time the start itself took.
        _raid.Global.TimeSpentInRaid = 0;
    }

    /// <summary>Lets seconds pass. Returns the seconds in which enemies came, with the enemies' places, and removes the enemies at once.</summary>
    private List<(int Second, FixedVector3[] Enemies)> Pass(int seconds, Action<int>? look = null)
    {
        var came = new List<(int, FixedVector3[])>();
        for (var second = 1; second <= seconds; second++)
        {
            // The clock is set before the step, so that the tick finds this second's arrivals due.
            _raid.Global.TimeSpentInRaid = second;
            EntityHandle[] enemies = [.. _raid.Step().Raised<EventOnPatternSpawned>().Select(static raised => raised.Enemy)];
            look?.Invoke(second);
            if (enemies.Length > 0) came.Add((second, [.. enemies.Select(_raid.PositionOf)]));
            // Comes last, because look and PositionOf read entities that must still exist. Removed
            // enemies can't pile up or disturb later seconds.
            foreach (var enemy in enemies) _raid.Frame.Destroy(enemy);
        }

        return came;
    }
}
