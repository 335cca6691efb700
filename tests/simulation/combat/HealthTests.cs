/*
 * Checks how damage, lasting effects, healing and vulnerability change a character's health. A
 * test builds a Fight, sets component fields straight in its frame, sends a hit or a signal, and
 * then reads health, flags or raised events. Signals and hits act at once, so many results are
 * read without a step, while whatever takes time needs Step, at sixty steps to the second.
 * Characters start with 100 health, which is why costs are subtracted from 100.
 */
namespace Draskel.Simulation.Tests;

public sealed class HealthTests
{
    /// <summary>
    /// In the third case 10 damage gains 1 from the armour, and 11 times 1.5 is 16.5, which costs
    /// 16 because health is whole. DamageReducedToOne overrides that same sum, armour and critical
    /// factor included.
    /// </summary>
    [Theory]
    [InlineData(10, 100, 0, false, 10)]
    [InlineData(10, 150, 0, false, 15)]
    [InlineData(10, 150, 10, false, 16)]  // the armour adds a tenth of the damage before the critical factor
    [InlineData(10, 150, 10, true, 1)]
    [InlineData(500, 100, 0, false, 100)] // never below zero
    public void A_hit_costs_health(int damage, int critical, int armor, bool reducedToOne, int cost)
    {
        using var fight = new Fight(new ArmorConfig { Name = "plate", BonusWeaponDamagePercentage = armor });
        var (source, target) = (fight.Fighter(0), fight.Foe());
        fight.Frame.Ref<ArmorSlot>(source).ArmorInventoryItem.Config = Arena.Ref<AssetRefItemConfig>("plate");
        fight.Frame.Ref<Health>(target).DamageReducedToOne = reducedToOne;

        fight.Frame.Signals.OnDamage(new DamageInfo
        {
            Source = source, Target = target, Value = damage, IsCritical = critical != 100,
            CriticalHitDamageMultiplier = Fixed.Ratio(critical, 100),
        });

        Assert.Equal(100 - cost, fight.HealthOf(target));
    }

    /// <summary>
    /// The number given to Fighter is a team: the victim is of team 1, so 1 makes a mate and 2 a
    /// rival. Friendly shields players from rivals only, and a foe still hurts them.
    /// </summary>
    [Theory]
    [InlineData("mate", false, false)]
    [InlineData("rival", false, true)]
    [InlineData("rival", true, false)]
    [InlineData("foe", true, true)]
    public void Players_hurt_only_other_teams_and_in_a_friendly_raid_nobody(string attacker, bool friendly, bool hurts)
    {
        using var fight = new Fight();
        fight.Frame.Global.Friendly = friendly;
        fight.Hit(attacker == "foe" ? fight.Foe() : fight.Fighter(attacker == "mate" ? 1 : 2), fight.Fighter(1), 10);
        Assert.Equal(hurts, fight.Raised<EventDamaged>().Any());
    }

    [Theory]
    [InlineData("dodges")]
    [InlineData("executes")]
    [InlineData("was just hit")]
    [InlineData("is vulnerable")]
    public void The_end_of_the_raid_spares_nobody(string luck)
    {
        using var fight = new Fight();
        var victim = fight.Step(100).Fighter(1);
        // A ref into the frame, not a copy, so the reads below see what each hit has done to the
        // component.
        ref var health = ref fight.Frame.Ref<Health>(victim);
        if (luck == "dodges") fight.Frame.Ref<Dodge>(victim).InitialChances = 100;
        if (luck == "executes") fight.Frame.Ref<PlayerCharacter>(victim).IsExecuting = true;
        if (luck == "was just hit")
        {
            health.InvulnerabilityFramesAfterHit = 6;
            health.LastDamageTakenFrame = fight.Frame.Clock;
        }

        if (luck == "is vulnerable") health.VulnerabilityDuration = 3;

        fight.Hit(fight.Foe(), victim, 10);
        Assert.Equal(luck == "is vulnerable" ? 90 : 100, health.CurrentValue);
        // The hit above used up the vulnerability, so it is set again; the direct damage has to
        // kill with it as well as without it.
        health.VulnerabilityDuration = luck == "is vulnerable" ? 3 : 0;
        // The value is exactly the health that is left, so even a reduction by one point would
        // keep the victim alive and fail the test.
        fight.Frame.Signals.OnDamage(new DamageInfo { Target = victim, Value = health.CurrentValue, IsDirectDamage = true });
        Assert.True(health.IsDead);
    }

    /// <summary>
    /// Fire costs 3 seconds times 5, and a second fire adds nothing. Two poisons of one second cost
    /// 2 times 5 on each of two ticks, 20 in all; seven count as five, so 5 times 5 twice is 50.
    /// Ice costs nothing and raises neither event.
    /// </summary>
    [Theory]
    [InlineData(Element.Fire, 1, 3, 15)]
    [InlineData(Element.Fire, 2, 3, 15)]     // one fire at a time
    [InlineData(Element.Poison, 2, 1, 20)]   // poisons add up, and last a tick longer
    [InlineData(Element.Poison, 7, 1, 50)]   // up to five
    [InlineData(Element.Ice, 1, 3, 0)]
    public void Effects_hurt_once_a_second_until_they_end(Element element, int times, int seconds, int cost)
    {
        using var fight = new Fight();
        var (source, target) = (fight.Fighter(0), fight.Foe());
        fight.Frame.Ref<Health>(target).VulnerabilityDuration = 60; // the first hit is critical, and must still hurt
        for (var i = 0; i < times; i++)
        {
            fight.Frame.Signals.OnDamageOverTime(new DamageOverTimeInfo
            {
                Element = element, StartFrame = fight.Frame.Clock + 1, ValuePerSecond = 5, Duration = seconds, Source = source,
                Target = target,
            });
        }

        // Counted before the first step, while the events of the signals above are still at hand.
        // Even seven poisons must start only once.
        var started = fight.Raised<EventDamageOverTimeStarted>().Count();
        var ended = 0;
        var tick = fight.Frame.DeltaTime;
        // Six seconds' worth of steps pass without any time. An effect that counted steps would
        // run out here, where its end isn't counted, and the last assertion would fail.
        fight.Frame.DeltaTime = 0; // a pause
        for (var i = 0; i < 60 * 6; i++) fight.Step();
        fight.Frame.DeltaTime = tick;
        for (var i = 0; i < 60 * 6; i++) ended += fight.Step().Raised<EventDamageOverTimeEnded>().Count();

        Assert.Equal(100 - cost, fight.HealthOf(target));
        Assert.Equal((cost > 0 ? 1 : 0, cost > 0 ? 1 : 0), (started, ended));
    }

    /// <summary>
    /// Adding int.MaxValue to 50 would overflow an int, so the second case also proves that the sum
    /// is capped at 100 and doesn't wrap to a negative number.
    /// </summary>
    [Theory]
    [InlineData(50, 30, 80)]
    [InlineData(50, int.MaxValue, 100)]
    [InlineData(15, -20, 15)]    // nobody dies of it
    [InlineData(0, 30, 0)]       // the downed need a mate
    public void Healing_never_takes_health_away(int before, int heal, int after)
    {
        using var fight = new Fight();
        var patient = fight.Fighter(0);
        fight.Frame.Ref<Health>(patient).CurrentValue = before;
        fight.Frame.Signals.OnHeal(new HealingInfo { Value = heal, Target = patient });
        Assert.Equal(after, fight.HealthOf(patient));
    }

    [Fact]
    public void Healing_over_time_comes_in_portions_and_ends()
    {
        using var fight = new Fight();
        var patient = fight.Fighter(0);
        fight.Frame.Ref<Health>(patient).CurrentValue = 10;
        // Prewarm gives the first portion at once, hence 14 after a single step. Three seconds at
        // a rate of 2 bring six more, so seven portions of 4 lead from 10 to 38, and then the
        // component is removed.
        fight.Frame.Set(patient, new HealingOverTime { ValuePerTick = 4, TickRate = 2, Duration = 3, Prewarm = true });
        fight.Frame.Ref<HealingOverTime>(patient).Play(fight.Frame, patient);
        fight.Step();
        Assert.Equal(14, fight.HealthOf(patient));
        fight.Step(60 * 5);
        Assert.Equal(10 + (7 * 4), fight.HealthOf(patient));
        Assert.False(fight.Frame.Has<HealingOverTime>(patient));
    }

    /// <summary>
    /// Two applications of one second make 120 ticks. A hit after 30 falls within them and costs 10
    /// times 2; after 130 they are over and it costs a plain 10.
    /// </summary>
    [Theory]
    [InlineData(30, 80, "")]
    [InlineData(130, 90, "Ended")]
    public void The_vulnerable_take_their_next_hit_critically_if_it_comes_in_time(int ticks, int health, string story)
    {
        using var fight = new Fight();
        var foe = fight.Foe();
        fight.Frame.Signals.OnVulnerabilityApplied(foe, 1);
        fight.Frame.Signals.OnVulnerabilityApplied(foe, 1); // adds a second
        Assert.Single(fight.Raised<EventVulnerabilityApplied>());
        Assert.Equal(story, fight.Story(ticks, "Vulnerability"));

        fight.Frame.Signals.OnDamage(new DamageInfo { Target = foe, Value = 10, CriticalHitDamageMultiplier = 2 });
        Assert.Equal((health, story == ""), (fight.HealthOf(foe), fight.Raised<EventVulnerabilityProc>().Any()));
        // A vulnerability that a hit has used up must not also report its end later, when its time
        // would have run out.
        Assert.Equal("", fight.Story(130, "Vulnerability"));
    }

    /// <summary>
    /// With 6 protected frames a foe's second hit after 5 ticks is lost, and after 6 it counts. A
    /// rival's hits both count even within the same tick.
    /// </summary>
    [Theory]
    [InlineData("foe", 5, 90)]
    [InlineData("foe", 6, 80)]
    [InlineData("rival", 0, 80)]
    public void Only_players_hit_a_player_twice_in_a_moment(string attacker, int ticksBetween, int health)
    {
        using var fight = new Fight();
        var (ann, source) = (fight.Step(10).Fighter(1), attacker == "foe" ? fight.Foe(z: 3) : fight.Fighter(2, z: 3));
        fight.Frame.Ref<Health>(ann).InvulnerabilityFramesAfterHit = 6;
        fight.Hit(source, ann, 10);
        fight.Step(ticksBetween).Hit(source, ann, 10);
        Assert.Equal(health, fight.HealthOf(ann));
    }
}
