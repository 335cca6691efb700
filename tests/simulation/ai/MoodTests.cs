/*
 * Puts a single agent on a `Stage`, writes the state of its components or its equipment by hand,
 * and asks the stage conditions by name. Parameters stand in brackets after the name, and a `$`
 * takes a value from the agent's configuration. Each test builds and disposes its own stage, so
 * state is shared only within a test, where its order counts. The last test finds the conditions
 * and actions by reflection and only demands that they run without an exception.
 */
namespace Draskel.Simulation.Tests;

/// <summary>What agents know of themselves, of time and of chance.</summary>
public sealed class MoodTests
{
    /// <summary>
    /// The order counts: the answers are joined in this order, so the expected strings in the cases
    /// below must name them in the same order.
    /// </summary>
    private static readonly string[] Moods =
        ["IsDown", "IsDead", "IsStunned", "IsKnockedDown", "IsBeingHealedOverTime", "IsUsingItem", "HasHealingItemEquipped", "HasWeapon"];

    [Theory]
    [InlineData("nothing", "")]
    [InlineData("stun", "IsStunned")]
    [InlineData("fall", "IsKnockedDown")]
    [InlineData("death", "IsDead")]
    [InlineData("grenade", "")]
    [InlineData("pills", "HasHealingItemEquipped")]
    [InlineData("bandage", "IsBeingHealedOverTime IsUsingItem HasHealingItemEquipped")]
    [InlineData("rifle", "HasWeapon")]
    public void A_bot_knows_how_it_is(string cause, string moods)
    {
        using var stage = new Stage();
        // Leaves something to heal. At full health, the bandage would be refused and
        // `IsBeingHealedOverTime` would stay false.
        stage.Own<Health>().CurrentValue = 50;
        stage.Own<Stun>().IsActive = cause == "stun";
        stage.Own<KnockDown>().IsActive = cause == "fall";
        stage.Own<Health>().IsDead = cause == "death";
        if (cause == "rifle") stage.Wear<WeaponSlot>(cause);
        if (cause is "grenade" or "pills" or "bandage") stage.Wear<QuickActionItemSlot2>(cause);
        // Wearing an item only makes `HasHealingItemEquipped` true, as the pills show. The other
        // two answers need the item in use.
        if (cause == "bandage") stage.Run("TryUseHealItem");
        Assert.Equal(moods, string.Join(' ', Moods.Where(stage.Ask)));
    }

    /// <summary>
    /// The limit itself is low: 50 of 100 is exactly half, and 51 is just above it. With the vest,
    /// 60 can only count as low if the greatest health has become at least 120.
    /// </summary>
    [Theory]
    [InlineData("", 50, true)]
    [InlineData("", 51, false)]
    [InlineData("vest", 60, true)] // armour raises the greatest health
    public void Half_of_the_health_is_low(string armor, int health, bool isLow)
    {
        using var stage = new Stage();
        stage.Wear<ArmorSlot>(armor);
        stage.Own<Health>().CurrentValue = health;
        Assert.Equal(isLow, stage.Ask("IsHealthValueUnderThreshold(HealthThreshold=0.5)"));
    }

    /// <summary>
    /// The threshold of 1.5 seconds is 90 ticks. The raid is 30 ticks old at the start, so 60 are
    /// left; the last damage is 20 ticks old, so 70 are left; the agent has just spawned and needs
    /// all 90. Equal bounds leave nothing to chance.
    /// </summary>
    [Theory]
    [InlineData("TimeSinceGameStartedIsGreaterThanThreshold(ThresholdBounds=(1.5,1.5))", 60)]
    [InlineData("TimeSinceLastDamageIsGreaterThanThreshold(Threshold=1.5)", 70)]
    [InlineData("TimeSinceSpawnedIsGreaterThanThreshold(ThresholdBounds=(1.5,1.5))", 90)]
    public void A_time_is_up_in_the_very_tick(string question, int ticks)
    {
        using var stage = new Stage("enemy_fodder", "mate 5 5");
        stage.Frame.Global.GameStartFrame = stage.Frame.Clock - 30;
        stage.Own<Health>().LastDamageTakenFrame = stage.Frame.Clock - 20;
        // One tick earlier, the age is 89 ticks and the answer is still no. At exactly 90 it is
        // yes, although the names say "greater than".
        Assert.False(stage.Step(ticks - 1).Ask(question));
        Assert.True(stage.Step().Ask(question));
    }

    /// <summary>
    /// The ranges lie about six standard deviations around the expected count, such as 250 of 1000
    /// for 25 percent. `Max` is exclusive: of 2 and 3, each comes up half the time, and 4 can't. In
    /// the last case, one second has passed and the limit is drawn between 0 and 4, so about a
    /// quarter of the limits have been reached.
    /// </summary>
    [Theory]
    [InlineData("DiceRoll(ChancePercentage=100)", 1000, 1000)]
    [InlineData("DiceRoll(ChancePercentage=25)", 170, 330)]
    [InlineData("RandomIntEquals(IntToTest=2, Min=2, Max=4)", 400, 600)]
    [InlineData("RandomIntEquals(IntToTest=4, Min=2, Max=4)", 0, 0)]
    [InlineData("TimeSinceGameStartedIsGreaterThanThreshold(ThresholdBounds=(0,4))", 170, 330)] // after one second
    public void Chance_is_drawn_anew_for_every_question(string question, int least, int most)
    {
        using var stage = new Stage();
        stage.Frame.Global.GameStartFrame = stage.Frame.Clock - 60;
        Assert.InRange(Enumerable.Range(0, 1000).Count(_ => stage.Ask(question)), least, most);
    }

    /// <summary>
    /// A value that is missing from the configuration, or isn't a yes or no, counts as no instead
    /// of failing.
    /// </summary>
    [Theory]
    [InlineData("enemy_burst", "CanStrafe(HasStrafeAbility=$HasStrafeAbility)", true)]
    [InlineData("enemy_pistol", "CanStrafe(HasStrafeAbility=$HasStrafeAbility)", false)]
    [InlineData("enemy_pistol", "CanMoveWhileReloading(HasMoveWhileReloadingAbility=$HasMoveWhileReloadingAbility)", true)]
    [InlineData("enemy_pistol", "CanMoveWhileAiming(HasMoveWhileAimingAbility=$Unwritten)", false)]
    [InlineData("enemy_pistol", "CanMoveWhileAttacking(HasMoveWhileAttackingAbility=$WalkSpeed)", false)] // the value is of another type
    [InlineData("bot_medium", "CanGoToExtractionByHimself(HasGoToExtractionAbility=$HasGoToExtractionAbility)", true)]
    public void Abilities_come_from_the_agents_configuration(string agent, string question, bool answer)
    {
        using var stage = new Stage(agent);
        Assert.Equal(answer, stage.Ask(question));
    }

    [Fact]
    public void Only_a_route_with_points_can_be_patrolled()
    {
        using var stage = new Stage("enemy_fodder");
        // The three answers belong to three states in a row: no list at all, an empty list, and a
        // list with one point. Both of the first two must be asked before the point is added.
        Assert.False(stage.Ask("CanPatrol"));
        stage.Own<Enemy>().Waypoints = stage.Frame.Heap.Allocate<FixedVector3>();
        Assert.False(stage.Ask("CanPatrol"));
        stage.Frame.Heap.List(stage.Own<Enemy>().Waypoints).Add(FixedVector3.Forward);
        Assert.True(stage.Ask("CanPatrol"));
    }

    /// <summary>Designers may give any action and any condition to any agent, and the agent's target may just have left the raid.</summary>
    [Theory]
    [InlineData("pocket")] // it hasn't even a position
    [InlineData("barrel")]
    [InlineData("dog")]
    [InlineData("magnet_drone")]
    [InlineData("enemy_pistol")]
    [InlineData("bot_medium")]
    public void No_leaf_fails_on_an_agent_that_it_wasnt_made_for(string agent)
    {
        // Takes the types from the assembly itself, so a new public condition or action is tested
        // here without a change to this test.
        var leaves = typeof(AISystem).Assembly.GetExportedTypes().Where(type => !type.IsAbstract).ToArray();
        using var stage = new Stage(agent, "box 1 0, drop 0 1, down-mate 1 1, down-foe -1 0, own-waiting 0 0, barrel 0 -1");
        // An agent that can have a target gets a foe that is destroyed at once, so that the leaves
        // meet a reference to somebody who no longer exists.
        if (stage.Frame.Has<TargetProvider>(stage.Self)) stage.Frame.Destroy(stage.Add("foe", 0, 2));

        // The conditions are asked with no parameters, and their answers are dropped. Only an
        // exception fails the test.
        foreach (var question in leaves.Where(type => type.IsAssignableTo(typeof(Condition)))) stage.Ask(question.Name);

        // Runs each action except `SummonAddsAttack`. An attack that leaves a damage area behind gets the name of one.
        foreach (var step in leaves.Where(type => type.IsAssignableTo(typeof(LeafAction)) && type != typeof(SummonAddsAttack)))
            stage.Run($"StopNavMeshAgent; {step.Name}{(step.GetField("DamageArea") == null ? "" : "(DamageArea=slam_area)")}", turns: 40);
    }
}
