/*
 * Checks whom a searcher's TargetProvider picks, and which events tell that somebody is hidden.
 * The search tests place a doubtful candidate nearer than a certain one, so the result shows
 * whether the nearer was passed over. Layers, teams and targets are set by hand, then a step runs,
 * and only then is GetTarget asked.
 */
namespace Draskel.Simulation.Tests;

public sealed class TargetingTests
{
    [Theory]
    [InlineData("foe", "nobody", false)]
    [InlineData("foe", "ann", false)]
    [InlineData("foe", "the searcher", true)]
    [InlineData("ann's mate", "nobody", false)]
    [InlineData("ann's mate", "ann", true)]
    [InlineData("a rival", "ann", false)]
    public void A_dog_is_hostile_only_to_those_it_is_after(string who, string hunted, bool isHostile)
    {
        using var fight = new Fight();
        var ann = fight.Fighter(1, z: 8);
        var searcher = who == "foe" ? fight.Foe() : fight.Fighter(who == "a rival" ? 2 : 1);
        var dog = fight.Foe(z: 2);
        fight.Frame.Ref<PhysicsCollider3D>(dog).Layer = Layers.Companions;
        fight.Frame.Ref<TargetProvider>(dog).TargetEntity = hunted switch { "ann" => ann, "the searcher" => searcher, _ => default };

        var found = fight.Step().Frame.Ref<TargetProvider>(searcher).GetTarget(fight.Frame, searcher, new()
        {
            Origin = FixedVector3.Up, Direction = FixedVector3.Forward, Distance = 10, ToleranceAngle = 360,
            Targets = Layers.EnemyHits, VisualObstacles = Layers.Sight, OnlyConsiderHostileTargets = true,
        });
        // The dog at 2 is nearer than ann at 8, so it wins when it counts as hostile. When it
        // doesn't, the foe and the rival fall back on ann, while ann's mate has nobody left and
        // gets the default handle.
        Assert.Equal(isHostile ? dog : who == "ann's mate" ? default : ann, found);
    }

    [Theory]
    [InlineData("turret")]
    [InlineData("drone")]
    [InlineData("dog")]
    public void What_serves_the_own_team_is_spared(string what)
    {
        using var fight = new Fight();
        var (bob, foe, own) = (fight.Fighter(1), fight.Foe(z: 8), fight.Foe(z: 4));
        fight.Frame.Ref<PhysicsCollider3D>(own).Layer = Layers.Deployables;
        if (what == "turret") fight.Frame.Set(own, new AutomaticTurret { TeamId = 1 });
        else if (what == "drone") fight.Frame.Set(own, new Drone { TeamId = 1 });
        else fight.Frame.Set(own, new Dog { TeamId = 1 });

        // The device stands at 4, right before the foe at 8. It can only be passed over because of
        // its team, as the same search finds it once TeamId is 2.
        Assert.Equal(foe, Find());
        if (what == "turret") fight.Frame.Ref<AutomaticTurret>(own).TeamId = 2; // another team has taken it over
        else if (what == "drone") fight.Frame.Ref<Drone>(own).TeamId = 2;
        else fight.Frame.Ref<Dog>(own).TeamId = 2;
        Assert.Equal(own, Find());

        // Steps once per call, so a changed TeamId has gone through a tick before the search.
        EntityHandle Find() => fight.Step().Frame.Ref<TargetProvider>(bob).GetTarget(fight.Frame, bob, new()
        {
            Origin = FixedVector3.Up, Direction = FixedVector3.Forward, Distance = 10, ToleranceAngle = 22,
            Targets = Layers.PlayerHits, VisualObstacles = Layers.Sight,
        });
    }

    [Fact]
    public void Every_change_of_how_somebody_is_hidden_is_told()
    {
        using var fight = new Fight();
        var (frame, ann) = (fight.Frame, fight.Fighter(1));
        var target = frame.Ref<Target>(ann);
        target.AddInvisibilityStack(frame, ann, ann, "cloak", InvisibilityType.Partial);
        target.AddInvisibilityStack(frame, ann, ann, "smoke", InvisibilityType.Total);
        target.AddInvisibilityStack(frame, ann, ann, "smoke", InvisibilityType.Total);
        foreach (var cause in (string[])["fog", "smoke", "smoke"]) target.RemoveInvisibilityStack(frame, cause, ann);
        // Stacks are counted by cause, and an event comes only when the overall state changes. The
        // cloak makes it Partial, the first smoke Total, the second smoke nothing new. Removing
        // fog, which was never added, and one of two smokes changes nothing; removing the last
        // smoke leaves the cloak, so Partial again.
        Assert.Equal(
            [InvisibilityType.Partial, InvisibilityType.Total, InvisibilityType.Partial],
            fight.Raised<EventEntityTurnedInvisible>().Select(raised => raised.InvisibilityType));
        Assert.Empty(fight.Raised<EventEntityTurnedVisible>());

        target.RemoveInvisibilityStack(frame, "cloak", ann);
        Assert.Single(fight.Raised<EventEntityTurnedVisible>());
    }
}
