/*
 * Runs the enemies' attack actions by name on a Stage and checks the phase events, areas, turns
 * and moves that come of them. Each attack string puts UpdateAttackTimer before one attack, so
 * that the clock advances first in the same turn. Sixty turns make a second: with the durations in
 * Times, an attack is announced until turn 30, strikes until 90 and rests until 180. Tests stop a
 * little short of these borders or past them on purpose, and Phases turns the raised events into
 * text to compare.
 */
namespace Draskel.Simulation.Tests;

/// <summary>Special attacks: each is announced for half a second, lasts one second, and is followed by a rest of one and a half.</summary>
public sealed class AttackTests
{
    private const string Times = "AnticipationDuration=0.5, Duration=1, RemissionDuration=1.5";
    private const string Clock = $"UpdateAttackTimer({Times})";
    private const string Slam = $"{Clock}; SlamAttack({Times}, DamageArea=slam_area)";
    private const string Jump = $"{Clock}; JumpAttack({Times}, UpwardFactor=3, DamageArea=jump_area)";
    private const string Charge = $"{Clock}; ChargeAttack({Times}, RotationSpeed=180, DamageArea=charge_area)";
    private const string Summon =
        $"{Clock}; SummonAddsAttack({Times}, EnemyPatternAssetRef=summon_pattern, EnemyAssetRef=enemy_fodder, EnemyCount=4)";

    [Theory]
    [InlineData("enemy_brute", "foe 0 5", Slam, "SlamAttack announced")]
    [InlineData("enemy_brute", "foe 0 5", Jump, "JumpAttack announced, JumpAttack begun")]
    [InlineData("dog", "foe 0 5", Jump, "JumpAttack announced, JumpAttack begun, JumpAttack over")]
    [InlineData("enemy_brute", "foe 0 5", Charge, "ChargeAttack announced, ChargeAttack begun, ChargeAttack over")]
    [InlineData("enemy_brute", "", Charge, "ChargeAttack announced, ChargeAttack begun, ChargeAttack over")] // its target is gone
    [InlineData("enemy_brute", "", Jump, "JumpAttack announced, JumpAttack begun")]
    [InlineData("dog", "foe 0 5", Slam, "")]
    public void An_attack_tells_its_phases_and_leaves_one_area_until_it_is_reset(string agent, string scene, string attack, string phases)
    {
        using var stage = new Stage(agent, scene);
        for (var round = 1; round <= 2; round++)
        {
            // Forget drops the first round's events, or the second would show both. The areas
            // stay, so their count grows with the round.
            stage.Forget();
            // 300 turns go well beyond the attack's 180, which shows that it doesn't start again
            // before ResetAttackTimer.
            stage.Run(attack, turns: 300).Run("ResetAttackTimer");
            Assert.Equal(phases, Phases(stage));
            Assert.Equal(phases == "" ? 0 : round, stage.All<DamageArea>().Count);
        }
    }

    /// <summary>
    /// Being over doesn't end the rest: at turn 184 two questions get a yes.
    /// </summary>
    [Theory]
    [InlineData(0, "")]
    [InlineData(29, "IsInAttackAnticipationPhase")]
    [InlineData(32, "IsInAttackPhase")]
    [InlineData(93, "IsInAttackRemissionPhase")]
    [InlineData(178, "IsInAttackRemissionPhase")]
    [InlineData(184, $"IsInAttackRemissionPhase IsCurrentAttackOver({Times})")]
    public void One_phase_follows_the_other(int ticks, string answers)
    {
        using var stage = new Stage("enemy_brute");
        stage.Run(Slam, ticks);
        string[] questions =
            ["IsInAttackAnticipationPhase", "IsInAttackPhase", "IsInAttackRemissionPhase", $"IsCurrentAttackOver({Times})"];
        Assert.Equal(answers, string.Join(' ', questions.Where(stage.Ask)));
    }

    [Theory]
    [InlineData("enemy_brute", true)]
    [InlineData("dog", true)]
    [InlineData("bot_medium", false)]
    public void The_pause_between_attacks_is_counted_and_reset(string agent, bool ends)
    {
        const string isUp = "IsAttackCooldownUp(AttackCooldownDuration=1)";
        using var stage = new Stage(agent);
        // 59 turns fall just short of the cooldown's second, and the 2 that follow go just past
        // it.
        Assert.False(stage.Run("UpdateAttackCooldown", turns: 59).Ask(isUp));
        Assert.Equal(ends, stage.Run("UpdateAttackCooldown", turns: 2).Ask(isUp));
        Assert.False(stage.Run("ResetAttackCooldown").Ask(isUp));
    }

    [Theory]
    [InlineData("enemy_brute", "0 4.5", "0 5")]
    [InlineData("dog", "2 4.5", "2 5")] // it aims ahead of a running target
    public void A_jump_goes_to_where_the_target_was_when_it_began(string agent, string landing, string area)
    {
        using var stage = new Stage(agent, agent == "dog" ? "foe 0 5, owner -3 0" : "foe 0 5");
        // Only the dog makes use of this speed: 2 a second over a jump of one second moves its aim
        // from x 0 to x 2.
        stage.Frame.Ref<NavMeshSteeringAgent>(stage.Things[0]).Velocity = new FixedVector2(2, 0);
        // At turn 35 the jump has begun, so moving the target away now mustn't change where it
        // lands.
        stage.Run(Jump, turns: 35).Move(stage.Things[0], 0, 20);
        // Turn 61 is halfway through the jump, where the height equals the UpwardFactor of 3.
        Assert.Equal("3", Stage.Text(stage.Run(Jump, turns: 26).Own<Transform3D>().Position.Y));

        stage.Run(Jump, turns: 32);
        var blow = Assert.Single(stage.All<DamageArea>());
        Assert.Equal((landing, area), (stage.PlaceOf(stage.Self), stage.PlaceOf(blow)));
        Assert.Equal(agent == "dog" ? stage.Things[1] : stage.Self, stage.Frame.Ref<DamageArea>(blow).Emitter);
    }

    [Theory]
    [InlineData(Slam, 5, 0, 90, 0)]
    [InlineData(Slam, 5, 0, 121, 30)]    // slowly while it rests
    [InlineData(Charge, 5, 0, 15, 45)]   // fast while it aims
    [InlineData(Charge, 1, -5, 61, 102)] // a tenth of that while it runs
    public void An_attacker_turns_after_its_target(string attack, int x, int z, int ticks, int heading)
    {
        using var stage = new Stage("enemy_brute", $"foe {x} {z}");
        // For the last case, 30 turns of aiming at 180 degrees a second give 90, and 31 turns at a
        // tenth of that about 9 more, which is within 3 of 102.
        Assert.InRange(stage.Run(attack, ticks).Heading, heading - 3, heading + 3);
    }

    [Fact]
    public void A_charge_gains_speed_carries_its_area_along_and_runs_past_a_target_behind()
    {
        using var stage = new Stage("enemy_brute", "foe 0 5");
        // The target now stands at 135 degrees, behind the attacker, so the heading stays 0.
        stage.Run(Charge, turns: 32).Move(stage.Things[0], 3, -3);
        stage.Run(Charge, turns: 29);
        Assert.Equal((0, "0 2"), (stage.Heading, stage.Goal));
        Assert.InRange(stage.Own<NavMeshSteeringAgent>().MaxSpeed.ToInt(), 5, 5);

        var area = Assert.Single(stage.Step(10).All<DamageArea>());
        Assert.Equal(Stage.Text(stage.Own<Transform3D>().Position + (FixedVector3.Forward / 4)), stage.PlaceOf(area));
    }

    [Fact]
    public void A_wall_stops_a_charge_dead()
    {
        using var stage = new Stage("enemy_brute", "foe 0 -20");
        stage.Frame.Place(stage.Self, new FixedVector3(0, 0, -9), FixedQuaternion.Euler(0, 180, 0));
        // At turn 32 the charge would have nearly a second left, so it is the wall that ended it.
        Assert.EndsWith("over", Phases(stage.Run(Charge, turns: 32)));
        Assert.Equal(0, stage.Own<NavMeshSteeringAgent>().MaxSpeed);
    }

    [Fact]
    public void Helpers_come_where_there_is_ground_and_need_a_moment_to_look_around()
    {
        using var stage = new Stage("boss_juggernaut", "mate 25 20");
        stage.Move(stage.Self, 28, 20);
        stage.Run("MoveForward; StopNavMeshAgent").Run(Summon, turns: 300);

        EntityHandle[] helpers = [.. stage.Raised<EventOnPatternSpawned>().Select(arrival => arrival.Enemy)];
        // Each helper stands 2.5 from the boss at 28 20. The fourth place, 30.5 20, would have no
        // ground, so only three of the four come.
        Assert.Equal(["25.5 20", "28 22.5", "28 17.5"], helpers.Select(stage.PlaceOf));
        Assert.Equal("SummonAdds announced", Phases(stage));
        Assert.True(stage.Step(65).Frame.Ref<TargetProvider>(helpers[1]).TargetEntity.IsNone);
        Assert.Equal(stage.Things[0], stage.Step(30).Frame.Ref<TargetProvider>(helpers[1]).TargetEntity);
    }

    [Fact]
    public void Every_attack_has_its_turn_before_any_comes_again()
    {
        using var stage = new Stage("boss_juggernaut");
        Assert.True(stage.Ask("IsFirstAttack"));
        // Sorting leaves the order within a round open; only the set has to be complete. Max is
        // included.
        for (var round = 0; round < 3; round++) Assert.Equal([2, 3, 4, 5], Enumerable.Range(0, 4).Select(_ => Pick()).Order());
        Assert.False(stage.Ask("IsFirstAttack"));

        // The index is found by asking about 0 to 8 in turn; Single throws unless exactly one
        // fits.
        int Pick()
        {
            stage.Run("PickRandomAttackIndex(Min=2, Max=5)");
            return Enumerable.Range(0, 9).Single(index => stage.Ask($"CurrentAttackIndexEquals(IntToTest={index})"));
        }
    }

    [Fact]
    public void A_pattern_fans_its_waves_out_on_its_own_clock_and_says_when_it_is_over()
    {
        const string dance = "SpawnBulletHellPattern(Damage=7, Projectile=pattern_shot, PatternConfig=dance)";
        using var stage = new Stage("boss_juggernaut");
        stage.Frame.Context.Assets.Add(new BulletHellPatternConfig
        {
            Name = "dance", AttackType = AttackType.Spin, AnimationClipLength = 4, PlayBackSpeed = 2, RemissionDelayBounds = new(0, 1),
            PatternSteps =
            [
                new() { SpawnData = new() { Count = 3, Spread = 180, Radius = 2, Speed = 5 } },
                new() { StartingDelay = 1, SpawnData = new() { Count = 1, Direction = new(0, 90, 0), PositionOffset = new(1, 1, 3) } },
                new() { StartingDelay = 2, SpawnData = new() { Count = 9 } }, // after the animation's end, so it never comes
            ],
        });

        // Three shots across 180 degrees head for -90, 0 and 90, each 2 away from the boss. A text
        // holds x, z and heading.
        Assert.Equal(["-2 0 -90", "0 2 0", "2 0 90"], Shots(stage.Run(dance, turns: 29)));
        var shot = stage.Frame.Ref<Projectile>(stage.All<Projectile>()[0]);
        Assert.Equal((stage.Self, 7, (Fixed)5), (shot.Emitter, shot.Damage, shot.TravelSpeed));
        // The clock runs at double speed, so a delay of 1 ends at turn 30. The offset of 1 and 3
        // turns by 90 degrees with the direction and becomes 3 and -1.
        Assert.Equal("3 -1 90", Shots(stage.Run(dance, turns: 2))[^1]);

        Assert.False(stage.Run(dance, turns: 58).HasPendingEvent(stage.Self, "StopPattern"));
        // Turn 89 was too early; turn 90 or 91 must bring the event. Contains stops at the first
        // match, so the action runs once or twice.
        Assert.Contains(Enumerable.Range(0, 2), _ => stage.Run(dance).HasPendingEvent(stage.Self, "StopPattern"));
        Assert.Equal((4, "Spin begun"), (Shots(stage).Length, Phases(stage)));

        static string[] Shots(Stage stage) => [.. stage.All<Projectile>().Select(shot => $"{stage.PlaceOf(shot)} {stage.HeadingOf(shot)}")];
    }

    [Fact]
    public void A_pattern_that_doesnt_exist_is_over_at_once()
    {
        using var stage = new Stage("boss_juggernaut");
        Assert.True(stage.Run("SpawnBulletHellPattern(PatternConfig=$Unwritten)").HasPendingEvent(stage.Self, "StopPattern"));
    }

    /// <summary>
    /// Events of other types become null and OfType drops them, so the text holds phases alone, in
    /// the order that Raised gives.
    /// </summary>
    private static string Phases(Stage stage) => string.Join(", ", stage.Raised<EventBase>().Select(raised => raised switch
    {
        EventEnemyStartedAttackAnticipation attack => $"{attack.AttackType} announced",
        EventEnemyStartedAttack attack => $"{attack.AttackType} begun",
        EventEnemyStartedAttackRemission attack => $"{attack.AttackType} over",
        _ => null,
    }).OfType<string>());
}
