/*
 * Runs single AI steps, written as text, on an agent in a Stage and compares heading, trigger,
 * goal, speed or equipment afterwards. Run executes a step for a number of turns, Ask evaluates a
 * condition, and Step lets the whole simulation go on. Agents are enemies when a prototype is
 * named; otherwise the stage holds a bot with a PlayerCharacter. Timers live in the agent's
 * components, so turns add up over several Run calls in one test.
 */
namespace Draskel.Simulation.Tests;

/// <summary>How agents turn, step aside, pull the trigger and dress for a fight.</summary>
public sealed class FightingTests
{
    /// <summary>
    /// The delay of 0.5 seconds is 30 turns, and a target more than 10 degrees off the line of
    /// sight doesn't count as ahead.
    /// </summary>
    private const string Fire = "TryToUseWeapon(AngleThreshold=10, Delay=0.5)";
    /// <summary>
    /// Equal bounds take the chance out of the delay, so sides change after one second, or 60
    /// turns.
    /// </summary>
    private const string StepAside = "Strafe(HasStrafeAbility=true, StrafeDirectionSwitchDelayBounds=(1,1))";

    /// <summary>
    /// Thirty turns are half a second: at 60 degrees a second the agent gets to 30, while at 600 it
    /// stops at the target's 90 instead of overshooting to 300. A speed of -1 turns it at once, so
    /// one turn is enough for -135. Without a target it keeps its heading.
    /// </summary>
    [Theory]
    [InlineData("foe 5 0", "RotateTowardsTarget(RotationSpeed=60)", 30, 30)]
    [InlineData("foe 5 0", "RotateTowardsTarget(RotationSpeed=600)", 30, 90)]
    [InlineData("foe -5 -5", "RotateTowardsTarget(RotationSpeed=-1)", 1, -135)]
    [InlineData("", "RotateTowardsTarget(RotationSpeed=-1)", 1, 0)]
    [InlineData("foe 5 0", "RotateTowardMoveDirection(RotationSpeed=60)", 30, -30)]
    public void An_agent_that_runs_to_the_left_turns(string scene, string step, int turns, int heading)
    {
        using var stage = new Stage("enemy_pistol", scene);
        // Running to the left matters just for the last row; the others show that turning to a
        // target ignores the direction of movement.
        stage.Own<NavMeshSteeringAgent>().Velocity = new FixedVector2(-3, 0);
        Assert.InRange(stage.Run(step, turns).Heading, heading - 1, heading + 1);
    }

    [Fact]
    public void An_aim_sways_to_both_sides_but_stands_while_a_sniper_winds_up()
    {
        const string aim = "RotateTowardsTarget(RotationSpeed=-1, Randomness=0.3, RandomnessVariationSpeed=0.05, RandomnessAmplitude=1)";
        using var stage = new Stage("enemy_sniper", "foe 0 5");
        int[] headings = [.. Enumerable.Range(0, 60).Select(_ => stage.Step().Run(aim).Heading)];
        // The foe stands straight ahead at heading 0, so the heading itself is the sway, about 10
        // degrees to either side.
        Assert.InRange(headings.Min(), -12, -8);
        Assert.InRange(headings.Max(), 8, 12);

        // A running anticipation timer marks the wind-up. The foe then jumps to heading 90, and
        // the aim must not follow.
        stage.Own<WeaponSlot>().WeaponInventoryItem.Data.Weapon.AnticipationTimer = Fixed.Half;
        stage.Move(stage.Things[0], 5, 0);
        Assert.Equal(headings[^1], stage.Run(aim).Heading);
    }

    /// <summary>
    /// The foe at 2 5 is about 22 degrees off the line of sight, beyond the threshold of 10, so a
    /// trigger already pulled is let go.
    /// </summary>
    [Theory]
    [InlineData("foe 0 5", false, true)]
    [InlineData("foe 2 5", true, false)]
    [InlineData("", true, true)] // without a target, the trigger stays as it is
    public void An_enemy_pulls_the_trigger_while_its_target_is_ahead(string scene, bool before, bool after)
    {
        using var stage = new Stage("enemy_pistol", scene);
        stage.Run(before ? "StartTryingToUseWeapon" : "StopTryingToUseWeapon").Run(Fire);
        Assert.Equal(after, (bool)stage.Own<Enemy>().IsTryingToUseWeapon);
    }

    [Fact]
    public void A_bot_aims_before_it_fires_and_again_after_every_break()
    {
        using var stage = new Stage(scene: "foe 0 5");
        for (var round = 0; round < 2; round++)
        {
            // After 29 turns the bot aims but holds its fire; two more take it past the 30 of the
            // delay. The second round would fire too early if a break didn't set the delay back to
            // zero.
            Assert.Equal((true, false), Hands(stage.Run(Fire, turns: 29)));
            Assert.Equal((true, true), Hands(stage.Run(Fire, turns: 2)));
            Assert.Equal((false, false), Hands(stage.Run("StopTryingToUseWeapon")));
        }

        static (bool, bool) Hands(Stage stage) => (stage.Own<PlayerCharacter>().IsAiming, stage.Own<PlayerCharacter>().IsTryingToUseWeapon);
    }

    [Fact]
    public void An_enemy_knows_when_it_winds_up_and_when_it_reloads()
    {
        using var stage = new Stage("enemy_pistol", "foe 0 5");
        Assert.False(stage.Ask("IsUsingWeapon or IsWeaponFireTimer or IsReloadingWeapon"));
        stage.Run("StartTryingToUseWeapon").Step(5);
        Assert.True(stage.Ask("IsUsingWeapon and IsWeaponFireTimer"));

        stage.Step(60).Run("StopTryingToUseWeapon; TryToReloadWeapon");
        Assert.True(stage.Ask("IsReloadingWeapon"));
        Assert.False(stage.Step(300).Ask("IsReloadingWeapon"));
    }

    [Fact]
    public void An_agent_forgets_its_target_and_finds_one_only_while_it_looks()
    {
        using var stage = new Stage("enemy_fodder", "foe 0 5");
        // Looking has to stop before the target is cleared, or the foe in plain view could be
        // found again in the next ticks.
        stage.Run("StopTryingToAcquireTarget; ClearTarget");
        Assert.Equal("TargetChanged", stage.Events);
        Assert.False(stage.Step(30).Ask("HasTarget"));
        Assert.True(stage.Run("StartTryingToAcquireTarget").Step(30).Ask("HasTarget"));
    }

    [Fact]
    public void Stepping_aside_changes_sides_after_a_while_or_when_told()
    {
        using var stage = new Stage("enemy_burst");
        stage.Own<Enemy>().StrafeSide = 1;
        stage.Own<Enemy>().StrafeDirectionSwitchDelay = 1;
        // Without the ability no goal is set, and these 60 turns don't use up the delay either.
        Assert.Equal("", stage.Run("Strafe(HasStrafeAbility=false)", turns: 60).Goal);
        Assert.Equal("1 0", stage.Run(StepAside, turns: 20).Goal);
        // Turns 20 and 60 still go to side 1, since the delay must be exceeded and not just
        // reached. By turn 100 the side has changed to -1, and SwitchStrafeSide turns it back
        // without waiting.
        Assert.Equal("1 0", stage.Run(StepAside, turns: 40).Goal);
        Assert.Equal("-1 0", stage.Run(StepAside, turns: 40).Goal);
        Assert.Equal("1 0", stage.Run("SwitchStrafeSide").Run(StepAside, turns: 20).Goal);
    }

    [Theory]
    [InlineData(-8, 1)]
    [InlineData(-9, -1)]
    public void A_wall_within_half_a_unit_ends_a_step_aside(int z, int side)
    {
        using var stage = new Stage("enemy_burst");
        // Facing 90 degrees, side 1 points towards falling z. From -8.2 the wall is still out of
        // reach and the side stays; from -9.2 it is within half a unit and the side flips to -1.
        stage.Frame.Place(stage.Self, new FixedVector3(0, 0, z - Fixed.Ratio(2, 10)), FixedQuaternion.Euler(0, 90, 0));
        stage.Own<Enemy>().StrafeSide = 1;
        stage.Own<Enemy>().StrafeDirectionSwitchDelay = 1;
        Assert.Equal(side, stage.Run("StopNavMeshAgent").Run(StepAside).Own<Enemy>().StrafeSide);
    }

    /// <summary>
    /// With a delay of 1 second, the percentage is the part of the step already done. Speed rises
    /// from 0 to its peak of 4.3 halfway; past the end, at 150, it is 0 and not negative.
    /// </summary>
    [Theory]
    [InlineData(0, "0")]
    [InlineData(25, "3.2")]
    [InlineData(50, "4.3")]
    [InlineData(150, "0")]
    public void A_bot_is_fastest_in_the_middle_of_a_step_aside(int percent, string speed)
    {
        using var stage = new Stage();
        ref var bot = ref stage.Own<PlayerCharacter>();
        bot.StrafeDirectionSwitchDelay = 1;
        bot.TimeSinceLastStrafeDirectionSwitch = Fixed.Ratio(percent, 100);
        Assert.Equal(speed, Stage.Text(stage.Run("StopNavMeshAgent").Run(StepAside).Own<NavMeshSteeringAgent>().MaxSpeed));
    }

    [Theory]
    [InlineData(true, 2, "vest pills grenade runner", "ring bandage")] // the last items of the backpack are put on first
    [InlineData(false, 1, " pills  runner", "vest ring bandage grenade")]
    [InlineData(false, 0, "   ", "vest ring bandage grenade pills runner")]
    public void A_bot_fills_the_slots_that_its_skills_have_opened(bool mayWearArmor, ushort slots, string worn, string left)
    {
        using var stage = new Stage();
        ref var skills = ref stage.Own<PlayerCharacter>().UpgradeStatsData;
        skills.ArmorSlotUnlock = mayWearArmor;
        skills.QuickItemSlotUnlock = slots;
        skills.GearSlotUnlock = slots;
        stage.Put(stage.Self, "vest", "ring", "bandage", "grenade", "pills", "runner", "pistol");
        stage.Run("ManageEquipment");

        string[] now =
        [
            stage.Worn<ArmorSlot>(), stage.Worn<QuickActionItemSlot1>(), stage.Worn<QuickActionItemSlot2>(),
            stage.Worn<PassiveItemSlot1>(),
        ];
        Assert.Equal(("pistol", worn, left), (stage.Worn<WeaponSlot>(), string.Join(' ', now), stage.In(stage.Self)));
    }

    /// <summary>
    /// The revolver at exactly 2 units is still in reach, the one at 3 isn't. A bot with empty
    /// hands swaps nothing.
    /// </summary>
    [Theory]
    [InlineData("pistol", "ring 1 0, revolver 2 0", "revolver")]
    [InlineData("pistol", "revolver 3 0", "pistol")]
    [InlineData("sniper", "revolver 1 0", "sniper")] // it isn't rarer
    [InlineData("pistol", "smg 1 0, revolver 2 0", "pistol")] // only the nearest weapon counts
    [InlineData("", "revolver 1 0", "")]
    public void A_bot_changes_to_a_rarer_weapon_in_reach(string held, string scene, string after)
    {
        using var stage = new Stage(scene: scene);
        stage.Wear<WeaponSlot>(held);
        Assert.Equal(after, stage.Run("TrySwapWeapon(DistanceThreshold=2)").Worn<WeaponSlot>());
        // Each scene lists the weapon in question last, so it must still lie there exactly when
        // the bot kept its own.
        Assert.Equal(held == after, stage.Frame.Exists(stage.Things[^1]));
        if (held == after) return;

        var taken = Assert.Single(stage.Raised<EventOnPickablePickedUp>());
        // The old weapon goes into the backpack and isn't dropped.
        Assert.Equal((held, stage.Self, true), (stage.In(stage.Self), taken.Picker, taken.Equipped && taken.InstantEquipped));
    }
}
