/*
 * Puts conditions of the state machine language to an agent and compares the answers with a table.
 * Each test builds a Stage, changes a place, a flag or the target, and calls Ask, which passes no
 * tick. Only the cease-fire test runs ticks, since there the systems have to find the target
 * themselves. Several expected values rest on the content, such as the pistol's reach of eight.
 */
namespace Draskel.Simulation.Tests;

/// <summary>What agents know of their target and their own place.</summary>
public sealed class TargetQuestionTests
{
    /// <summary>
    /// A margin narrows the bounds from (2,6) to 3 to 5. "Under" (4,6) with margin 1 begins below
    /// 3, "out of" it beyond 7. For the weapon, margin 5 leaves 8 - 5 = 3, and the factor gives 8 *
    /// 0.5 - 1 = 3, where 3 itself still counts. In the split range the vertical part is the
    /// distance along z, not the height: the foe moves along z, and 3 is the limit.
    /// </summary>
    [Theory]
    [InlineData("IsTargetWithinAttackRangeBounds(AttackRangeBounds=(2,6), Margin=1)", "3 4 5")]
    [InlineData("IsTargetUnderAttackRangeBounds(AttackRange=(4,6), Margin=1)", "1 2")]
    [InlineData("IsTargetOutOfAttackRangeBounds(AttackRange=(4,6), Margin=1)", "8 9")]
    [InlineData("IsTargetWithinWeaponAttackRangeBounds(Margin=5)", "1 2 3")]
    [InlineData("IsTargetWithinWeaponAttackRangeBounds(Margin=$AttackMargin)", "1 2 3 4 5 6 7")]
    [InlineData("IsTargetUnderWeaponAttackMinRange(MinRangeFactor=0.5, Margin=1)", "1 2 3")]
    [InlineData("IsTargetOutOfWeaponAttackRangeBounds", "9")]
    [InlineData("IsTargetOutOfChasingMaxRange(ChasingMaxRange=7)", "8 9")]
    [InlineData("IsTargetUnderRange(Range=2)", "1 2")]
    [InlineData("IsTargetUnderSplitRange(HorizontalRange=9, VerticalRange=3)", "1 2 3")]
    public void Ranges_hold_at_these_distances_for_a_reach_of_eight_and_never_without_a_target(string question, string distances)
    {
        using var stage = new Stage("enemy_pistol");
        // Asked before there is a foe. The "out of" questions must say no here too.
        Assert.False(stage.Ask(question));

        var foe = stage.Add("foe", 0, 0);
        // Lists each whole distance from 1 to 9 with a yes, so a limit that moves by one at either
        // end shows up.
        Assert.Equal(distances, string.Join(' ', Enumerable.Range(1, 9).Where(HoldsAt)));

        bool HoldsAt(int distance)
        {
            stage.Move(foe, 0, distance);
            return stage.Ask(question);
        }
    }

    /// <summary>
    /// The foe at 3 -3 is about 4.24 away, yet neither axis exceeds 3. The one at -3 4 stands about
    /// 36.9 degrees to the left, between the thresholds 36 and 38. The fodder at 4 0 is just within
    /// 4, the one at 4 1 is about 4.12 away. Parts joined by "or" with the answer false prove that
    /// all of them are false; parts joined by "and" with true prove all true.
    /// </summary>
    [Theory]
    [InlineData("foe 3 -3", "IsTargetUnderSplitRange(HorizontalRange=3, VerticalRange=3)", true)] // farther than 3 as the crow flies
    [InlineData("foe -4 0", "IsTargetUnderSplitRange(HorizontalRange=3, VerticalRange=9)", false)]
    [InlineData("foe -3 4", "IsFacingTarget(AngleThreshold=38)", true)]
    [InlineData("foe -3 4", "IsFacingTarget(AngleThreshold=36)", false)]
    [InlineData("", "IsFacingTarget(AngleThreshold=180) or HasTarget or IsTargetAlive or IsTargetActive or HasVisionOnTarget", false)]
    [InlineData("foe 0 5", "HasTarget and IsTargetAlive and IsTargetActive and IsTargetActiveAndAlive and HasVisionOnTarget", true)]
    [InlineData("dead-foe 0 5", "HasTarget and not IsTargetAlive and not IsTargetActiveAndAlive", true)]
    [InlineData("foe 0 1", "IsTargetOutOfWeaponAttackRangeBounds and not IsTargetWithinWeaponAttackRangeBounds", true)] // it holds no weapon
    [InlineData("", "IsTargetOutOfWeaponAttackRangeBounds", true)]
    [InlineData("", "IsNearAnEnemy(DetectionRange=4)", false)] // it doesn't count itself
    [InlineData("enemy_fodder 4 0", "IsNearAnEnemy(DetectionRange=4)", true)]
    [InlineData("enemy_fodder 4 1", "IsNearAnEnemy(DetectionRange=4)", false)]
    public void A_brute_looks_around(string scene, string question, bool answer)
    {
        using var stage = new Stage("enemy_brute", scene);
        Assert.Equal(answer, stage.Ask(question));
    }

    /// <summary>
    /// The wall's near face is at z -9.5: 4.5 units from an agent at -5, but 14.5 from one at 5.
    /// The foe is behind the agent's back in both cases.
    /// </summary>
    [Theory]
    [InlineData(-5, false)]
    [InlineData(5, true)] // the wall is beyond the distance in which it looks for walls
    public void A_wall_hides_the_target(int ownZ, bool sees)
    {
        using var stage = new Stage("enemy_fodder", "foe 0 -12");
        stage.Move(stage.Self, 0, ownZ);
        Assert.Equal(sees, stage.Ask("HasVisionOnTarget"));
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void In_a_cease_fire_a_bot_looks_for_enemies_alone(bool isFriendly, bool aims)
    {
        using var stage = new Stage(scene: "foe 0 5");
        stage.Frame.Global.Friendly = isFriendly;
        // Add has already made the foe the target. It is cleared so that a target found below
        // comes from the ticks.
        stage.Own<TargetProvider>().TargetEntity = EntityHandle.None;
        Assert.Equal(aims, !stage.Step(30).Own<TargetProvider>().TargetEntity.IsNone);
        stage.Add("enemy_fodder", 0, -3);
        // In a cease fire the foe was passed over for 30 ticks, so the target must be the enemy
        // that has just come.
        Assert.False(stage.Step(60).Own<TargetProvider>().TargetEntity.IsNone);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_hidden_and_the_untouchable_are_nobody_to_fight(bool isHidden)
    {
        using var stage = new Stage("enemy_fodder", "foe 0 5");
        var foe = stage.Things[0];
        // Either way the foe stays alive but no longer counts as active. Partial invisibility is
        // enough for that.
        if (isHidden) stage.Frame.Ref<Target>(foe).AddInvisibilityStack(stage.Frame, foe, foe, "smoke", InvisibilityType.Partial);
        else stage.Frame.Ref<Target>(foe).IsActive = false;
        Assert.True(stage.Ask("IsTargetAlive and not IsTargetActive and not IsTargetActiveAndAlive"));
    }

    /// <summary>
    /// Home is the origin, where the agent was spawned; Move doesn't change that. For
    /// IsAtSpawnPoint 2 * 2 = 4 is within 4, and 3 * 3 = 9 is not. ChasingMaxRange is a plain
    /// distance: 9 is still within 9, 10 is out, but only for an agent with a target.
    /// </summary>
    [Theory]
    [InlineData("", 2, "IsAtSpawnPoint(Threshold=4)", true)] // a squared distance
    [InlineData("", 3, "IsAtSpawnPoint(Threshold=4)", false)]
    [InlineData("foe 0 25", 9, "IsTargetOutOfChasingAroundSpawnMaxRange(ChasingMaxRange=9)", false)] // its own distance counts, not its target's
    [InlineData("foe 0 1", 10, "IsTargetOutOfChasingAroundSpawnMaxRange(ChasingMaxRange=9)", true)]
    [InlineData("", 10, "IsTargetOutOfChasingAroundSpawnMaxRange(ChasingMaxRange=9)", false)]
    public void An_enemy_knows_how_far_from_home_it_is(string scene, int z, string question, bool answer)
    {
        using var stage = new Stage("enemy_fodder", scene);
        stage.Move(stage.Self, 0, z);
        Assert.Equal(answer, stage.Ask(question));
    }
}
