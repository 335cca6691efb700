/*
 * Gives movement actions to one agent on a `Stage` and compares where it wants to go. `Run`
 * performs one or several actions for a number of turns, `Step` moves the world on, and `Goal` is
 * the agent's destination as "x z", or empty if it has none. Scenes use the same two coordinates,
 * and the agent starts at 0 0. Timers, goals and speeds last from one call to the next on the same
 * stage, so the order of the calls is part of each test.
 */
namespace Draskel.Simulation.Tests;

/// <summary>Where agents go.</summary>
public sealed class MovingTests
{
    /// <summary>
    /// Equal bounds fix the distance along each axis and the length of the break, so only the
    /// direction is left to chance.
    /// </summary>
    private const string Wander = "Roam(RoamingRadiusBounds=(3,3), RoamingBreaksDurationBounds=(0.04,0.04))";

    /// <summary>
    /// Fleeing goes one unit straight away from the foe: 3 4 is five units off, which gives -0.6
    /// -0.8. The point beside the owner is 4-1 and 0+4, so 3 4; a unit less on the way there is 2.4
    /// 3.2, and a unit less along the owner's direction is 2 4. Circling aims six units past the
    /// foe, at eleven units on the same line, so 6.6 8.8.
    /// </summary>
    [Theory]
    [InlineData("enemy_fodder", "foe 3 4", "ChaseTarget", "3 4")]
    [InlineData("enemy_fodder", "", "ChaseTarget", "")]
    [InlineData("enemy_fodder", "foe 3 4", "FleeFromTarget", "-0.6 -0.8")]
    [InlineData("enemy_fodder", "", "FleeFromTarget", "")]
    [InlineData("enemy_fodder", "", "MoveForward", "0 2")]
    [InlineData("enemy_fodder", "barrel 0 3, barrel -2 0", "MoveAwayFromNearestBarrel(AvoidanceRange=3)", "1 0")]
    [InlineData("bot_medium", "barrel 0 4", "MoveAwayFromNearestBarrel(AvoidanceRange=3)", "")]
    [InlineData("bot_medium", "mate 1 1, leader 8 2", "MoveTowardTeamLeader", "8 2")]
    [InlineData("bot_medium", "mate 1 1", "MoveTowardTeamLeader", "")]
    [InlineData("bot_medium", "down-foe 1 0, mate 2 0, down-mate 9 0, down-mate 3 0", "MoveTowardDownAlly", "9 0")] // the first one, not the nearest
    [InlineData("bot_medium", "down-mate 1 0, down-foe 7 0, down-foe 0 5", "MoveTowardNearestExecutablePlayer(Threshold=8)", "0 5")]
    [InlineData("bot_medium", "down-foe 9 0", "MoveTowardNearestExecutablePlayer(Threshold=8)", "")]
    [InlineData("bot_medium", "other-ready 2 0, own-triggered -9 9", "MoveTowardExtraction", "-9 9")]
    [InlineData("bot_medium", "other-ready 2 0", "MoveTowardExtraction", "")]
    [InlineData("dog", "owner 4 0", "MoveTowardOwner(Offset=(-1,0,4))", "2.4 3.2")] // a unit short of the point
    [InlineData("attack_drone", "owner 4 0", "MoveTowardOwner(Offset=(-1,0,4))", "2 4")] // a unit short of it in the owner's direction
    [InlineData("dog", "", "MoveTowardOwner(Offset=(-1,0,4))", "")]
    [InlineData("dog", "foe 3 4", "CircleAroundTarget", "6.6 8.8")]
    public void A_step_sends_its_agent_to_a_goal(string agent, string scene, string step, string goal)
    {
        using var stage = new Stage(agent, scene);
        // Standing idle for 31 turns first lets just over half a second pass, because a step that
        // looks for its target only twice a second wouldn't set a goal before.
        Assert.Equal(goal, stage.Run("IdleAction", turns: 31).Run(step).Goal);
    }

    [Fact]
    public void A_hunter_looks_twice_a_second_and_at_once_after_a_stop()
    {
        using var stage = new Stage("enemy_fodder", "foe 3 4");
        var foe = stage.Things[0];
        // The stop makes the hunter look at once, so the first goal doesn't depend on the timer.
        Assert.Equal("3 4", stage.Run("StopNavMeshAgent; ChaseTarget").Goal);

        stage.Move(foe, 5, 5);
        // 28 turns are less than half a second, so the old place is still the goal. Three more
        // make 31, and the hunter has looked again.
        Assert.Equal("3 4", stage.Run("ChaseTarget", turns: 28).Goal);
        Assert.Equal("5 5", stage.Run("ChaseTarget", turns: 3).Goal);

        stage.Frame.Destroy(foe);
        // A target that is gone doesn't take the goal away. The hunter keeps heading for the last
        // place it saw, until it is stopped.
        Assert.Equal("5 5", stage.Run("ChaseTarget", turns: 60).Goal);
        Assert.Equal("", stage.Run("StopNavMeshAgent").Goal);

        stage.Move(stage.Self, 7, 7);
        Assert.Equal("0 0", stage.Run("FallBackToSpawnPoint").Goal);
    }

    /// <summary>
    /// The distance is the same in both cases, 0.9 along one axis and 1.4 along the other, so only
    /// the wall can make the difference.
    /// </summary>
    [Theory]
    [InlineData("5.4 -10.4", "4.5 -9", "4.5 -9")]   // the end of a wall is between them
    [InlineData("5.4 -7.6", "4.5 -9", "")]          // both are on the same side of it
    public void A_giant_stops_where_it_touches_its_target_only_in_sight_of_it(string giant, string foe, string goal)
    {
        using var stage = new Stage("enemy_brute", $"foe {foe}");
        var place = giant.Split(' ').Select(static number => Fixed.TryParse(number, out var parsed) ? parsed : default).ToArray();
        stage.Move(stage.Self, place[0], place[1]);
        // `MoveForward` gives a goal, the stop removes it and lets the chase look at once. An
        // empty goal therefore means that the chase itself chose to stand still.
        Assert.Equal(goal, stage.Run("MoveForward; StopNavMeshAgent; ChaseTarget").Goal);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Standing_by_is_a_clock_once_the_raid_has_begun(bool isPlaying)
    {
        using var stage = new Stage();
        stage.Frame.Global.Playing = isPlaying;
        // 61 turns are a little more than one second and less than 1.1, so the two questions below
        // enclose the clock. Before the raid begins, it doesn't run and both answers are no.
        stage.Run("IdleAction", turns: 61);
        Assert.Equal(isPlaying, stage.Ask("IsGameRunning"));
        Assert.Equal(isPlaying, stage.Ask("TimeSinceLastDestinationUpdateIsGreaterThanThreshold(DestinationUpdateThreshold=1)"));
        Assert.False(stage.Ask("TimeSinceLastDestinationUpdateIsGreaterThanThreshold(DestinationUpdateThreshold=1.1)"));
    }

    [Fact]
    public void A_bot_leaps_to_where_it_runs_and_keeps_the_leaps_speed_meanwhile()
    {
        using var stage = new Stage();
        // Slows the bot down first, so that the reset has something to undo and shows the usual
        // speed of 4.3.
        stage.Run("MoveForward; SetMaxSpeed(MaxSpeed=2)");
        Assert.Equal(2, stage.Own<NavMeshSteeringAgent>().MaxSpeed);
        stage.Run("ResetMoveSpeed");
        Assert.Equal("4.3", Stage.Text(stage.Own<NavMeshSteeringAgent>().MaxSpeed));

        // The leap follows the velocity and not the goal: the earlier `MoveForward` points along
        // Z, but the bot must end up at a negative X.
        stage.Own<NavMeshSteeringAgent>().Velocity = new FixedVector2(-4, 0);
        // All three run in a row, so the leap has begun when the reset is reached. A speed of 18
        // instead of 4.3 shows that the reset does nothing meanwhile.
        stage.Run("TryDash; SetMaxSpeed(MaxSpeed=18); ResetMoveSpeed");
        Assert.Equal(18, stage.Own<NavMeshSteeringAgent>().MaxSpeed);
        Assert.InRange(stage.Step(20).Own<Transform3D>().Position.X.RoundToInt(), -6, -2);
    }

    [Theory]
    [InlineData("enemy_fodder", true)]
    [InlineData("foe", false)]           // otherwise, no player could hit it
    public void A_bot_leaps_out_of_an_enemys_blow_but_not_of_a_players(string attacker, bool leaps)
    {
        using var stage = new Stage(scene: $"{attacker} 0 3");
        stage.Frame.Signals.OnDamage(new DamageInfo { Source = stage.Things[0], Target = stage.Self, Value = 1 });
        // Exactly one of the two must happen: a bot that leaps isn't hurt, and one that is hurt
        // hasn't leapt.
        Assert.Equal((leaps, !leaps), (stage.Raised<EventDashStarted>().Any(), stage.Raised<EventDamaged>().Any()));
    }

    [Fact]
    public void A_roaming_bot_leaves_its_first_goal_at_once_and_rests_at_the_next()
    {
        using var stage = new Stage();
        var first = stage.Run(Wander, turns: 17).Goal;
        Assert.Matches("^-?3 -?3$", first);
        // The stop removes the goal, and roaming takes up the same one again instead of drawing
        // another.
        Assert.Equal(first, stage.Run("StopNavMeshAgent").Run(Wander, turns: 60).Goal); // it isn't there yet

        Arrive();
        // A new goal lies three units away along both axes, so it can't equal the place where the
        // bot stands by chance.
        var second = stage.Run(Wander, turns: 16).Goal;
        Assert.NotEqual(first, second);

        Arrive();
        // The break at the second goal still lasts after 32 turns and is over after 48 more.
        Assert.Equal(second, stage.Run(Wander, turns: 32).Goal);
        Assert.NotEqual(second, stage.Run(Wander, turns: 48).Goal);

        // Puts the bot on its goal directly, so that the test doesn't depend on how long the way
        // takes.
        void Arrive() => stage.Own<Transform3D>().Position = stage.Own<NavMeshPathfinder>().Target;
    }

    [Theory]
    [InlineData("bot_medium")]
    [InlineData("dog")]
    public void A_spear_slows_also_those_who_find_their_own_way(string agent)
    {
        using var stage = new Stage(agent);
        stage.Frame.Signals.OnSpeedModifierApplied(new SpeedModifierInfo
        {
            StartFrame = stage.Frame.Clock, Target = stage.Self, Duration = 1, PercentValueModifier = -40,
        });
        // Measured while the modifier lasts. The next line steps 60 ticks, a whole second, after
        // which it has run out; so this order must stay.
        var slowed = Pace();
        var usual = stage.Step(60).Own<NavMeshSteeringAgent>().MaxSpeed;
        // Minus 40 percent leaves 60 of 100, and the full speed is back after the second.
        Assert.Equal((60, 100), ((100 * slowed / usual).RoundToInt(), (100 * Pace() / usual).RoundToInt()));

        // Five ticks let the agent pick up speed, since its velocity follows only when the world
        // moves on.
        Fixed Pace() => stage.Run("MoveForward").Step(5).Own<NavMeshSteeringAgent>().Velocity.Length;
    }

    [Theory]
    [InlineData("bot_medium")]
    [InlineData("dog")]
    public void When_everybody_runs_faster_bots_and_companions_do_too(string agent)
    {
        using var stage = new Stage(agent);
        stage.Frame.Global.SprintBonus = Fixed.Half;
        var walker = stage.Run("MoveForward").Step(5).Own<NavMeshSteeringAgent>();
        // The bonus of one half shows in the velocity alone: it is 150 percent of `MaxSpeed`,
        // which isn't raised itself.
        Assert.Equal(150, (100 * walker.Velocity.Length / walker.MaxSpeed).RoundToInt());
    }

    /// <summary>
    /// On a frame that isn't verified, roaming neither picks a goal nor moves its timer on, even
    /// after 60 turns.
    /// </summary>
    [Fact]
    public void Nobody_roams_on_a_guessed_frame()
    {
        using var stage = new Stage(verified: false);
        Assert.Equal("", stage.Run(Wander, turns: 60).Goal);
        Assert.Equal(0, stage.Own<PlayerCharacter>().TimeSinceLastDestinationUpdate);
    }

    [Fact]
    public void Setting_out_leads_to_every_corner_around_and_never_off_the_ground()
    {
        const string setOut = "StartRoaming(RoamingRadiusBounds=(4,4))";
        using var stage = new Stage("enemy_fodder");
        // With both bounds at 4, there are just four possible goals. A hundred draws make it
        // practically certain that each comes up; sorting makes their order irrelevant.
        Assert.Equal(["-4 -4", "-4 4", "4 -4", "4 4"], Enumerable.Range(0, 100).Select(_ => stage.Run(setOut).Goal).Distinct().Order());

        // From 29, four units outward would be 33, beyond the edge of the ground at 30.
        stage.Move(stage.Self, 29, 29);
        for (var i = 0; i < 20; i++)
        {
            var goal = stage.Run(setOut).Own<NavMeshPathfinder>().Target;
            Assert.All([goal.X, goal.Z], side => Assert.InRange(side.RoundToInt(), 20, 30));
        }
    }

    [Fact]
    public void An_enemy_strolls_around_its_home_but_not_too_near()
    {
        const string stroll = "RoamAroundSpawnPoint(RoamingRadius=4, RoamingMinDistance=3, RoamingBreaksDurationBounds=(1,1))";
        using var stage = new Stage("enemy_fodder");
        stage.Move(stage.Self, -20, 0);
        var goals = new HashSet<FixedVector3>();
        // Looks every ten turns for 20 seconds. With breaks of one second, no goal can come and go
        // unseen, and 20 different ones are expected.
        for (var tick = 0; tick < 20 * 60; tick += 10) goals.Add(stage.Run(stroll, turns: 10).Own<NavMeshPathfinder>().Target);
        Assert.Equal(20, goals.Count);
        // In tenths of a unit, the distance from home is at least 30, and at most 57: the radius
        // of 4 holds along each axis, so a corner is 4 times the root of 2, or 5.66, away.
        // Distances are taken from the home at 0 0, not from where the enemy stands.
        Assert.All(goals, goal => Assert.InRange((goal.Length * 10).RoundToInt(), 30, 57));
    }

    /// <summary>
    /// At exactly the threshold, the companion counts as far. Without an owner, it is neither far
    /// nor near.
    /// </summary>
    [Theory]
    [InlineData("dog", "owner 5 0", true, false)]
    [InlineData("attack_drone", "owner 4 0", false, true)]
    [InlineData("dog", "", false, false)]
    public void A_companion_is_either_far_from_its_owner_or_near(string agent, string scene, bool isFar, bool isNear)
    {
        using var stage = new Stage(agent, scene);
        Assert.Equal(isFar, stage.Ask("IsDistanceToOwnerGreaterThan(DistanceThreshold=5)"));
        Assert.Equal(isNear, stage.Ask("IsDistanceToOwnerLowerThan(DistanceThreshold=5)"));
    }

    [Theory]
    [InlineData(4, true)]
    [InlineData(31, false)] // the ground ends more than a unit before its goal
    public void Somebody_of_the_headquarters_walks_where_he_is_sent_and_says_so_once(int z, bool arrives)
    {
        using var stage = new Stage("dog", "dog -9 0");
        stage.Frame.RuntimeConfig.IsLobby = true;
        // Both dogs become walkers of the headquarters, but only one gets an order, so the other
        // shows that the command moves nobody else.
        foreach (var walker in stage.All<Dog>()) stage.Frame.Set(walker, default(NPC));
        Assert.Equal("NPCSpawned NPCSpawned", stage.Events);

        stage.Order(new MoveNPCToPositionCommand { Entity = stage.Self, Position = new FixedVector3(3, 0, z) });
        // This is lazy: the 480 ticks, eight seconds, run only when `ToArray` reads the query
        // below. The state checked after it is therefore that of the end, and reading the query
        // twice would run the ticks twice.
        var arrivals = Enumerable.Range(0, 480).SelectMany(_ => stage.Step().Raised<EventNPCReachedItsDestination>().Select(e => e.Entity));
        Assert.Equal(arrives ? [stage.Self] : [], arrivals.ToArray());
        // One who can't arrive is still under way after the eight seconds and hasn't reported
        // anything.
        Assert.Equal((!arrives, "-9 0"), ((bool)stage.Own<NPC>().IsMoving, stage.PlaceOf(stage.Things[0])));
    }
}
