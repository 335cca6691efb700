/*
 * Checks what happens between falling and standing up or dying: help by a mate, its interruption,
 * bleeding to death, the fall of a whole team, and revival. A hit of 200 takes a player down if a
 * mate still stands, and kills at once if nobody does, so the fighters of a team must be created
 * before the blow. Help starts by writing the mate into AssistingEntity of the fallen one's
 * LastStand, and the steps that follow carry it on. Tests keep refs to LastStand or Health to
 * watch the state change.
 */
namespace Draskel.Simulation.Tests;

public sealed class LastStandTests
{
    [Fact]
    public void A_mate_helps_up_whoever_went_down()
    {
        using var fight = new Fight();
        // Bob must exist before the blow, for without a standing mate ann would die and never
        // enter her last stand.
        var (ann, bob) = (fight.Fighter(1), fight.Fighter(1, x: 1));
        fight.Hit(fight.Foe(), ann, 200);
        ref var stand = ref fight.Frame.Ref<LastStand>(ann);
        Assert.True(stand.IsActive);

        stand.AssistingEntity = bob;
        // One second of help is enough. It gives her 20 health and leaves one charge, but she
        // remains in the last stand until she has finished getting up.
        Assert.Single(fight.Step(60).Raised<EventRecoverAlly>());
        Assert.Equal((20, 1, true), (fight.HealthOf(ann), stand.CurrentCharges, (bool)stand.IsGettingUp));
        stand.AssistingEntity = bob; // once more, though she is getting up already
        fight.Step(61);
        Assert.Equal((false, EntityHandle.None), ((bool)stand.IsActive, stand.AssistingEntity));
        Assert.True(fight.Frame.Ref<PhysicsCollider3D>(ann).Enabled);
    }

    [Theory]
    [InlineData("aims")]
    [InlineData("is struck down")]
    [InlineData("disconnects")]
    [InlineData("is stunned")]
    [InlineData("is pushed away")]
    public void A_helper_is_gone_as_soon_as_he(string what)
    {
        using var fight = new Fight();
        var (ann, bob) = (fight.Fighter(1), fight.Fighter(1, x: 1));
        // A third member, at x 9, keeps the team standing. Without him ann would die as soon as
        // bob is struck down, and the case could not show that only the help ends.
        fight.Fighter(1, x: 9);
        fight.Hit(fight.Foe(), ann, 200);
        ref var stand = ref fight.Frame.Ref<LastStand>(ann);
        stand.AssistingEntity = bob;
        Assert.True(fight.Step(10).Frame.Ref<LastStand>(ann).IsRecovering);

        if (what == "aims") fight.Frame.Ref<PlayerCharacter>(bob).IsAiming = true;
        else if (what == "is struck down") fight.Hit(fight.Foe(), bob, 200);
        else if (what == "is stunned") fight.Frame.Signals.OnStunned(new StunInfo { Target = bob, Duration = 1 });
        else if (what == "is pushed away") fight.Frame.Place(bob, new FixedVector3(6, 0, 0), FixedQuaternion.Identity);
        else fight.Frame.Destroy(bob);
        fight.Step(2);
        Assert.Equal((true, false, EntityHandle.None), ((bool)stand.IsActive, (bool)stand.IsRecovering, stand.AssistingEntity));
    }

    [Fact]
    public void A_helper_gets_up_when_whom_he_helps_leaves_the_raid()
    {
        using var fight = new Fight();
        var (ann, bob) = (fight.Fighter(1), fight.Fighter(1, x: 1));
        fight.Hit(fight.Foe(), ann, 200);
        fight.Frame.Ref<LastStand>(ann).AssistingEntity = bob;
        fight.Step(10);
        fight.Frame.Destroy(ann);
        // No step runs after Destroy, so removing ann must itself release her helper, or bob would
        // go on kneeling beside nobody.
        Assert.Equal(bob, Assert.Single(fight.Raised<EventStoppedAssistingCharacterInLastStand>()).Source);
    }

    /// <summary>
    /// Unaided, ann lives for 30 seconds of 60 ticks. The killing of her mate ends it within two
    /// steps, and a hit after the protection has passed ends it as well.
    /// </summary>
    [Theory]
    [InlineData("nobody helps", 30 * 60)]
    [InlineData("the mate is killed", 1)]
    [InlineData("a late hit", 0)]
    public void Whoever_is_down_dies_when(string reason, int ticks)
    {
        using var fight = new Fight();
        var (ann, bob) = (fight.Step(100).Fighter(1), fight.Fighter(1, x: 1));
        fight.Hit(fight.Foe(), ann, 200);
        fight.Hit(fight.Foe(), ann, 1);
        Assert.False(fight.Frame.Ref<Health>(ann).IsDead); // protected for half a second

        if (reason == "the mate is killed") fight.Hit(fight.Foe(), bob, 200);
        if (reason == "a late hit")
        {
            // Protection lasts 30 ticks, so 31 steps lead just past it and a single point of
            // damage is then enough.
            fight.Step(31);
            fight.Hit(fight.Foe(), ann, 1);
        }

        // Only the long wait gets here: she is still alive after 1799 steps, and the two steps
        // below pass the limit of 1800.
        if (ticks > 1) Assert.False(fight.Step(ticks - 1).Frame.Ref<Health>(ann).IsDead);
        fight.Step(2);
        Assert.True(fight.Frame.Ref<Health>(ann).IsDead);
    }

    /// <summary>When a team's last standing player falls, nobody is left to help, so all its players on the ground die. A player who is getting up counts as
    /// standing.</summary>
    [Theory]
    [InlineData("lies there with a little health", true)]
    [InlineData("is aboard", true)]
    [InlineData("is getting up", false)]
    public void The_last_of_a_team_doesnt_wait_for_help_that_cant_come(string mate, bool dies)
    {
        using var fight = new Fight();
        var (ann, bob) = (fight.Step(100).Fighter(1), fight.Fighter(1, x: 1));
        // Someone who has left the field can't help either, so bob has no standing mate although
        // ann was never hurt.
        if (mate == "is aboard")
        {
            fight.Frame.Ref<PlayerCharacter>(ann).Extracted = true;
        }
        else
        {
            fight.Hit(fight.Foe(), ann, 200);
            fight.Frame.Signals.OnHeal(new HealingInfo { Target = ann, Value = 5 });
            if (mate == "is getting up")
            {
                fight.Frame.Ref<LastStand>(ann).IsGettingUp = true;
                fight.Frame.Ref<Health>(ann).CurrentValue = 20;
            }
        }

        fight.Hit(fight.Foe(), bob, 200);
        // Read without a step: bob's fate is settled within the hit itself, while ann's is looked
        // at two steps later.
        Assert.Equal(dies, fight.Frame.IsDead(bob));
        if (mate != "is aboard") Assert.Equal((dies, dies ? 0 : 20), (fight.Step(2).Frame.IsDead(ann), fight.HealthOf(ann)));
    }

    /// <summary>
    /// The state is set by hand, with one second of getting up still to go. A last hit 10 ticks ago
    /// is within the 30 protected ones, so the blow only puts her down again; after 100 ticks it
    /// kills.
    /// </summary>
    [Theory]
    [InlineData(10, false, true)]    // without health she is down again
    [InlineData(100, true, false)]   // the dead don't get up
    public void Whoever_is_struck_while_getting_up_doesnt_stand(int ticksSinceLastHit, bool dies, bool isDown)
    {
        using var fight = new Fight();
        var ann = fight.Step(200).Fighter(1);
        // A standing mate, so that ann can't die merely for being the last of her team.
        fight.Fighter(1, x: 1);
        ref var stand = ref fight.Frame.Ref<LastStand>(ann);
        stand.IsActive = true;
        stand.IsGettingUp = true;
        stand.GettingUpTimer = 1;
        fight.Frame.Ref<Health>(ann).LastDamageTakenFrame = fight.Frame.Clock - ticksSinceLastHit;

        fight.Hit(fight.Foe(), ann, 200);
        fight.Step(120);

        Assert.Equal((dies, isDown, false), ((bool)fight.Frame.Ref<Health>(ann).IsDead, (bool)stand.IsActive, (bool)stand.IsGettingUp));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_dead_come_back_with_full_health_unless_they_die_again(bool diesAgain)
    {
        using var fight = new Fight();
        var ann = fight.Fighter(1);
        fight.Hit(fight.Foe(), ann, 200); // alone: no last stand
        ref var health = ref fight.Frame.Ref<Health>(ann);
        Assert.True(health.IsDead);

        health.IsReviving = true;
        health.ReviveTimer = Fixed.Half;
        health.ReviveRecoveryDuration = Fixed.Half;
        Assert.Single(fight.Step(31).Raised<EventRevived>());
        // She is alive with full health, but her collider stays off for the half second of
        // recovery.
        Assert.Equal((100, false, false), (health.CurrentValue, (bool)health.IsDead, fight.Frame.Ref<PhysicsCollider3D>(ann).Enabled));
        // A death during the recovery must stop it, or the timer would switch on the collider of a
        // corpse.
        if (diesAgain) fight.Hit(default, ann, 200);
        fight.Step(31);
        Assert.Equal(!diesAgain, (bool)fight.Frame.Ref<PhysicsCollider3D>(ann).Enabled);
    }
}
