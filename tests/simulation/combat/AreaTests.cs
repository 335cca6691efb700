/*
 * Checks areas that hurt, heal or slow those who stand in them. Each test wraps one area component
 * in a prototype named "area", places it at the origin of a Fight, runs ticks and looks at health,
 * modifiers or events. Emitter, teams and health are written before the first Step, because a
 * prewarmed area acts as early as the second tick. Expected ticks follow from 60 ticks to one unit
 * of time.
 */
namespace Draskel.Simulation.Tests;

public sealed class AreaTests
{
    /// <summary>
    /// A delay of 0.5 is 30 ticks, so damage falls on ticks 31 and 61, or on 2, 32 and 62 if
    /// prewarmed. Damage on spawning comes in tick 1. The duration of 1.2 is 72 ticks, so the final
    /// damage comes in tick 73. Values of 50 and 80 are divided by ten and give 5 and 8.
    /// </summary>
    [Theory]
    [InlineData(false, 0, 0, "31 61")]
    [InlineData(true, 0, 0, "2 32 62")]
    [InlineData(false, 50, 0, "1 31 61")]
    [InlineData(false, 0, 80, "31 61 73")]
    public void An_area_hurts_at_its_beginning_now_and_then_and_at_its_end(bool prewarm, int first, int last, string ticks)
    {
        using var fight = new Fight(Area(new DamageAreaPrototype
        {
            Damage = 1, OnSpawnDamage = first / 10, OnDestroyDamage = last / 10, Prewarm = prewarm, Radius = 3, Angle = 360,
            Duration = Fixed.Ratio(12, 10), DelayBetweenDamageTicks = Fixed.Half, TargetsLayerMask = Layers.PlayerHits,
        }));
        fight.Foe();
        var area = fight.Place("area");

        var found = new List<int>();
        // Existence is checked before the step, so the tick in which the area ends is still
        // counted. The loop relies on the area ending.
        for (var tick = 1; fight.Frame.Exists(area); tick++)
        {
            if (fight.Step().Raised<EventDamaged>().Any()) found.Add(tick);
        }

        Assert.Equal(ticks, string.Join(' ', found));
    }

    /// <summary>
    /// The cone is 60 degrees wide and opens along z. Emitter and targets are within its radius of
    /// 3, so only team and direction decide.
    /// </summary>
    [Theory]
    [InlineData("emitter", false)]
    [InlineData("mate", false)]
    [InlineData("rival", true)]
    [InlineData("foe", true)]
    [InlineData("foe behind", false)]     // the area is a cone
    [InlineData("mate", false, true)]
    [InlineData("rival", true, true)]
    public void An_area_spares_its_emitters_team(string who, bool hurts, bool hasLeft = false)
    {
        using var fight = new Fight(Area(new DamageAreaPrototype
        {
            Damage = 10, Prewarm = true, Radius = 3, Angle = 60, Duration = 1, DelayBetweenDamageTicks = 2,
            TargetsLayerMask = Layers.PlayerHits,
            KnockBackForce = 1, StunDuration = 1, SpeedModifierPercentageValue = -10, SpeedModifierDuration = 1,
            ApplyDamageOverTime = true, DamageOverTimeElement = Element.Fire, DamageOverTimeDuration = 1, DamageOverTimeValuePerSecond = 1,
        }));
        var emitter = fight.Fighter(1, z: 1);
        var target = who switch
        {
            "emitter" => emitter,
            "mate" => fight.Fighter(1, z: 2),
            "rival" => fight.Fighter(2, z: 2),
            _ => fight.Foe(z: who == "foe" ? 2 : -2),
        };
        fight.Frame.Ref<DamageArea>(fight.Place("area")).Emitter = emitter;
        fight.Frame.Heap.List(fight.Frame.Global.Teams).Add(new() { Id = 1 });
        // The emitter goes after its handle is stored and before the first tick. The area must
        // still tell its mate from a rival.
        if (hasLeft) fight.Frame.Destroy(emitter);
        // Two ticks take in the prewarmed hit and no other, as the next is 120 ticks later. Health
        // is then 100 - 10 = 90; the fire has not yet taken a point.
        fight.Step(2);

        Assert.Equal(hurts ? 90 : 100, fight.HealthOf(target));
        // Whoever is spared the damage must be spared the fire and the slow as well.
        Assert.Equal(hurts, fight.Frame.Ref<DamageOverTime>(target).FireDot.Element == Element.Fire);
        Assert.Equal(hurts ? 1 : 0, Slows(fight, target));
    }

    /// <summary>
    /// Ten percent of 100 lifts 50 to 60, ten percent of 250 lifts it to 75. The patient of team 2
    /// stays at 50.
    /// </summary>
    [Theory]
    [InlineData(1, 100, 60)]       // its own team
    [InlineData(1, 250, 75)]       // percent of the greatest health
    [InlineData(2, 100, 50)]
    public void A_healing_area_heals_its_emitters_team(int team, int max, int health)
    {
        using var fight = new Fight(Area(new HealingAreaPrototype
        {
            HealingPerTick = 10, HealMaxHealthPercentage = true, Prewarm = true, Radius = 3, Angle = 360, Duration = 1,
            DelayBetweenHealingTicks = 2, TargetsLayerMask = Layers.PlayerHits,
        }));
        var patient = fight.Fighter(team, z: 1);
        fight.Frame.Ref<Health>(patient).MaxValue = max;
        fight.Frame.Ref<Health>(patient).CurrentValue = 50;
        // The emitter stands at z 9, outside the area: its team matters, not its place.
        fight.Frame.Ref<HealingArea>(fight.Place("area")).Emitter = fight.Fighter(1, z: 9);
        fight.Step(2);
        Assert.Equal(health, fight.HealthOf(patient));
    }

    /// <summary>
    /// With duration 1 the area lasts about 60 ticks. The first step and the 30 after it leave it
    /// standing; the 31 ticks of Story bring the total to 62 and so take in its end.
    /// </summary>
    [Theory]
    [InlineData(-1, "leaves")]   // it lasts for ever, and so does its slow
    [InlineData(1, "stays")]
    public void Slow_ground_holds_others_for_as_long_as_they_stand_on_it(int duration, string victim)
    {
        using var fight = new Fight(Area(new SpeedModifierAreaPrototype { TeamId = 1, Duration = duration, PercentModifierValue = -30 }));
        var (mate, rival) = (fight.Fighter(1, z: 1), fight.Fighter(2, z: 2));
        fight.Place("area");
        // Mate and rival both stand on the ground, but only the rival may raise an event.
        Assert.Equal(rival, Assert.Single(fight.Step().Raised<EventEntityEnteredSpeedModifierArea>()).OtherEntity);
        fight.Step(30);
        // After 31 ticks on the ground the rival has one slow, not one for each tick.
        Assert.Equal((0, 1), (Slows(fight, mate), Slows(fight, rival)));

        if (victim == "leaves") fight.Frame.Ref<Transform3D>(rival).Position.Z = 9;
        Assert.Equal(victim == "leaves" ? "" : "Destroyed", fight.Story(31, "SpeedModifierArea"));
        Assert.Equal(0, Slows(fight, rival));
    }

    [Fact]
    public void Slow_ground_from_the_bag_spares_its_thrower()
    {
        // The prototype names no team, and the rival is of team 0. If the throw left the area with
        // team 0, the rival would be spared and the thrower slowed, the reverse of what is
        // expected.
        using var fight = new Fight(Area(new SpeedModifierAreaPrototype { Duration = -1, PercentModifierValue = -30 }));
        var (thrower, rival) = (fight.Fighter(1), fight.Fighter(0, z: 2));
        QuickActionItem trap = default;
        // The area itself takes the place of the projectile, so nothing has to fly or land first.
        new QuickActionItemThrowableConfig { ProjectilePrefab = Arena.Ref<AssetRefEntityPrototype>("area") }
            .QuickAction(fight.Frame, thrower, ref trap, default, slotIndex: 0);
        fight.Step(2);
        Assert.Equal((0, 1), (Slows(fight, thrower), Slows(fight, rival)));
    }

    /// <summary>A character walks over slow ground. Either two events are raised, for entering and for leaving it, or none.</summary>
    [Theory]
    [InlineData(false, "EnteredSpeedModifierArea ExitedSpeedModifierArea")]
    [InlineData(true, "")]
    public void Slow_ground_is_left_by_those_who_entered_it(bool isTruce, string story)
    {
        using var fight = new Fight(Area(new SpeedModifierAreaPrototype { TeamId = 1, Duration = -1, PercentModifierValue = -30 }));
        fight.Frame.Global.Friendly = isTruce;
        var rival = fight.Fighter(2, z: 2);
        fight.Frame.Ref<SpeedModifierArea>(fight.Place("area")).Emitter = fight.Fighter(1, z: 9);
        // Must be read before the rival is moved, as Story runs the ticks. Trim removes the space
        // that is left when both stories are empty.
        var entered = fight.Story(2, "Entity");
        fight.Frame.Ref<Transform3D>(rival).Position.Z = 20;
        Assert.Equal(story, $"{entered} {fight.Story(2, "Entity")}".Trim());
    }

    /// <summary>
    /// Counts all speed modifiers of the entity, whatever they come from.
    /// </summary>
    private static int Slows(Fight fight, EntityHandle entity) =>
        fight.Frame.Heap.List(fight.Frame.Ref<SpeedModifier>(entity).Modifiers).Count;

    /// <summary>
    /// A speed area names no radius of its own, so the trigger's 3 units are its size: 1 and 2 are
    /// inside, 9 and 20 outside.
    /// </summary>
    private static EntityPrototype Area(ComponentPrototype area) =>
        Arena.Prototype("area", new Transform3DPrototype(), Fight.Trigger(Layers.Triggers, 3), area);
}
