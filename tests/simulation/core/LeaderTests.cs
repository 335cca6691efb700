/*
 * Checks that a leader's client can get no more out of the raid than its RaidLimits grant. The
 * constructor lets two rivals join but doesn't start the raid; each test does so through Play,
 * which picks the modifier and the time already spent. The test then repeats its commands over
 * several ticks and counts the enemies that came. The repetition matters, as it shows that a grant
 * is used up once taken.
 */
namespace Draskel.Simulation.Tests;

/// Ann leads, and her rival bob plays with her. Her client may be a changed one.
public sealed class LeaderTests : IDisposable
{
    private static readonly AssetRefEntityPrototype Zombie = AssetGuid.Of("enemy_zombie"), Brute = AssetGuid.Of("boss_brute");

    /// <summary>
    /// The tests pick a modifier by its place in this list: 0 grants nothing, 1 the cease-fire, 2
    /// one boss, and 3 a pack every 45 seconds.
    /// </summary>
    private readonly RaidLimits _limits = new()
    {
        Enemies = [Zombie],
        Modifiers = [default, new() { IsFriendly = true }, new() { Boss = Brute, BossItems = 4, BossGold = 150 }, new() { SecondsBetweenPacks = 45 }],
        Waves = [new() { From = 60, To = 500, Every = 45, Most = 3, Distance = 14 }, new() { From = 120, Most = 5, Distance = 18 }],
        SecondsBetweenAmbushes = 75, SecondsBetweenDrops = 120, GroupsForNoise = 2, BoxGold = 400,
    };
    private readonly Arena _raid;

    public LeaderTests() => _raid = Arena.WithDesignersData(config => (config.PlayerCount, config.TeamSize, config.Limits) = (2, 1, _limits)).Join("ann").Join("bob").Step();

    private int Enemies => _raid.All<Enemy>().Length;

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
            // Asks for the cease-fire and at once for its end. It must still hold after three
            // rounds, so the leader can't take it back either.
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
        // At 70 seconds only the first kind of wave has begun, with three enemies at most: four
        // are refused outright and not cut down to three. At 130 seconds both kinds are due, so
        // two groups of three make 6, while a group of five fits only the second kind.
        Play(modifier: 0, seconds);
        for (var i = 0; i < 5; i++) _raid.Send(0, new SpawnDroppingEnemiesCommand { EnemySpawnData = [At("enemy_zombie", count)] }).Step();
        Assert.Equal(come, Enemies);
    }

    [Fact]
    public void Nobody_falls_on_a_rivals_head()
    {
        Play(modifier: 0, seconds: 70);
        var bob = _raid.PositionOf(_raid.Character("bob"));
        // One place is bob's own and the other is 15 units away. The wave asks for a distance of
        // 14, so the first is left out and the second still gets its enemy.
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
            // Bob opens the safe, not ann, and its noise still allows ambushes there.
            // GroupsForNoise is 2, so two rings of four make the 8 enemies expected.
            if (where == "an opened safe")
                _raid.Frame.FindAsset<InteractableConfig>(_raid.Frame.Ref<Interactable>(safe).Config.Id)!.Interact(_raid.Frame, _raid.Character("bob"), safe);
        }
        else place = _raid.PositionOf(_raid.Character(where));

        // Four rounds in a row show that one ambush uses up the grant. The brute isn't among the
        // permitted Enemies, so it must not add to the count in any case.
        for (var i = 0; i < 4; i++)
        {
            _raid.Send(0, new SpawnPatternCommand { Pattern = AssetGuid.Of("pattern_ring"), Position = place, Prototypes = [Zombie, Zombie, Zombie, Zombie] }).Step();
            _raid.Send(0, new SpawnPatternCommand { Pattern = AssetGuid.Of("pattern_ring"), Position = place, Prototypes = [Brute] }).Step();
        }

        Assert.Equal(come, Enemies);
    }

    public void Dispose() => _raid.Dispose();

    private void Play(int modifier, int seconds)
    {
        var map = Arena.Map();
        map.gameModeIndexes = [modifier];
        _raid.Play(slots: 2, map);
        // The time is set by hand once the raid runs, which saves stepping through the seconds.
        _raid.Global.TimeSpentInRaid = seconds;
    }

    /// <summary>
    /// Lines the places up at z = 25 with x from -25 to 24. From the 51st on they start over, so a
    /// count of 100 uses each place twice.
    /// </summary>
    private static SpawnData<AssetGuid> At(string prototype, int count) =>
        new() { Data = AssetGuid.Of(prototype), Positions = [.. Enumerable.Range(0, count).Select(place => new FixedVector3(place % 50 - 25, 0, 25))] };
}
