/*
 * Lets real enemies from the game content act in a Hunt against one player and watches them tick
 * by tick. Start builds the Hunt; a test then moves player or enemy with frame.Place, steps, and
 * reads components or the events raised in that tick. Stop and HasMadeSomething serve the boss
 * tests: one interrupts an attack, the other notices when an attack produces something harmful.
 * Because events are read after each single step, tests that collect them run their own loop
 * instead of the helper that steps whole seconds.
 */
using Draskel.Trials.Agents;

namespace Draskel.Simulation.Tests;

/// <summary>The game's own enemies against a player who stands and runs.</summary>
public sealed class EnemyTests
{
    private const int Second = Hunt.TicksPerSecond;
    /// <summary>
    /// Read once and handed to each Hunt of this class, so no test may write to it: a changed asset
    /// would reach the others too.
    /// </summary>
    private static readonly AssetDatabase Content = SteadyContent.Read();

    /// <summary>
    /// Taken from the content, so a new enemy prototype is tested without a change here. An entity
    /// counts as an enemy if it carries an EnemyPrototype; enemy_body is left out by name.
    /// </summary>
    public static TheoryData<string> Kinds =>
        [.. Content.All.OfType<EntityPrototype>().Where(prototype => prototype.Find<EnemyPrototype>() != null
            && prototype.Name != "enemy_body").Select(prototype => prototype.Name)];

    [Theory]
    [MemberData(nameof(Kinds))]
    public void Enemies_go_to_sleep_when_their_player_is_gone_and_wake_when_he_comes_back(string kind)
    {
        using var hunt = Start(kind);
        var (frame, player, enemy) = (hunt.Frame, hunt.Squad[0], hunt.Enemies[0]);
        // The player stays near for seconds 0 to 2 and is sent away before seconds 3 and 4, so the
        // enemy has been active before it loses him.
        for (var second = 0; second < 5; second++)
        {
            // Moves the player far away, and does so twice: a push that is under way would bring him back after the first time.
            if (second > 2) frame.Place(player, new FixedVector3(0, 0, 200), FixedQuaternion.Identity);
            Step(hunt, 1);
        }

        if (!frame.Exists(enemy)) return;   // a swarm drone has exploded by then

        // Slows the enemy for 14 seconds, which end while it sleeps.
        frame.Signals.OnSpeedModifierApplied(new SpeedModifierInfo
        {
            StartFrame = frame.Clock, Source = player, Target = enemy, Duration = 14, PercentValueModifier = -50,
        });
        // After 13 seconds the slowdown, which lasts 14, is still running. The 4 seconds that
        // follow carry it past its end while the enemy sleeps.
        Step(hunt, 13);
        Assert.True(frame.Ref<Enemy>(enemy).IsAsleep);
        // A sleeper has no state machine agent, so code that runs on enemies can't take this
        // component for granted.
        Assert.False(frame.Has<HFSMAgent>(enemy));

        Step(hunt, 4);
        frame.Place(player, frame.Ref<Transform3D>(enemy).Position + new FixedVector3(0, 0, -5), FixedQuaternion.Identity);
        Step(hunt, 3);
        Assert.False(frame.Ref<Enemy>(enemy).IsAsleep);
        // The slowdown of 50 percent has to be taken back although it ran out during sleep;
        // otherwise the enemy would stay slow after waking.
        Assert.Equal(0, frame.Ref<NavMeshSteeringAgent>(enemy).SpeedBonus);
        Assert.True(frame.Ref<PhysicsCollider3D>(enemy).Enabled && frame.Ref<NavMeshSteeringAgent>(enemy).MaxSpeed > 0);
    }

    /// <summary>The colliders alone would let an enemy come within 0.8 units of its victim, but heads and arms reach farther than the colliders.</summary>
    [Theory]
    [InlineData("enemy_zombie")]
    [InlineData("enemy_hard")]
    public void Enemies_strike_their_victim_without_standing_in_him(string kind)
    {
        using var hunt = Start(kind);
        var (frame, player, enemy) = (hunt.Frame, hunt.Squad[0], hunt.Enemies[0]);
        var hits = 0;
        var nearest = 100.0;
        for (var tick = 0; tick < 15 * Second; tick++)
        {
            // Puts the player back at the origin in each tick, so that no push from a hit widens
            // the gap that is measured.
            frame.Place(player, default, FixedQuaternion.Identity);
            hunt.Step(isEndless: true);
            hits += hunt.Raised<EventDamaged>().Count(hit => hit.DamageInfo.Target == player);
            var way = frame.Ref<Transform3D>(enemy).Position - frame.Ref<Transform3D>(player).Position;
            // Raw holds 65536 steps to the unit, so a raw length of 65536 becomes 1.0. Only the
            // smallest distance of the whole fight is kept.
            nearest = Math.Min(nearest, way.Length.Raw / 65536.0);
        }

        Assert.InRange(nearest, 0.9, 1.1);
        // Over 15 seconds this means a hit every one to two seconds, so an enemy that keeps its
        // distance but can't reach the player fails as well.
        Assert.InRange(hits, 8, 15);
    }

    [Fact]
    public void Whom_a_swarm_drone_kills_is_told_by_whom()
    {
        using var hunt = Start("enemy_swarm");
        var (frame, player) = (hunt.Frame, hunt.Squad[0]);
        // With 1 health left, the drone's first damage is enough to kill.
        frame.Ref<Health>(player).CurrentValue = 1;
        for (var tick = 0; tick < 10 * Second && !frame.Ref<Health>(player).IsDead; tick++) hunt.Step(isEndless: false);

        // The player remembers an entity, not a name, so the drone's entity has to outlive its own
        // explosion. It stays without a View for the moment and is gone three seconds later.
        var killer = frame.Ref<PlayerCharacter>(player).LastDamageSource;
        Assert.Equal("enemy_swarm_config", frame.Ref<Enemy>(killer).Config.Find(frame)!.Name);
        Assert.False(frame.Has<View>(killer));
        Step(hunt, 3);
        Assert.False(frame.Exists(killer));
    }

    [Fact]
    public void Who_is_killed_asleep_lies_there_for_five_seconds_and_never_wakes()
    {
        using var hunt = Start("enemy_fodder");
        var (frame, player, enemy) = (hunt.Frame, hunt.Squad[0], hunt.Enemies[0]);
        frame.Place(player, new FixedVector3(0, 0, 200), FixedQuaternion.Identity);
        Step(hunt, 13);
        frame.Signals.OnDamage(new DamageInfo { Source = player, Target = enemy, Value = 1000 });
        // Brings the player right to the body, which would wake a living sleeper; the dead one has
        // to stay asleep.
        frame.Place(player, frame.Ref<Transform3D>(enemy).Position, FixedQuaternion.Identity);

        // The two loops check at ticks 295 and 305, on both sides of the moment of removal. They
        // count plain ticks and don't follow Second.
        for (var tick = 0; tick < 295; tick++) hunt.Step(isEndless: false);
        Assert.True(frame.Exists(enemy) && frame.Ref<Enemy>(enemy).IsAsleep);
        for (var tick = 0; tick < 10; tick++) hunt.Step(isEndless: false);
        Assert.False(frame.Exists(enemy));
    }

    [Theory]
    [InlineData("enemy_brute", "JumpAttack SlamAttack ChargeAttack")]
    [InlineData("boss_brute", "JumpAttack SlamAttack ChargeAttack")]
    [InlineData("boss_juggernaut",
        "JumpAttack BattleCry GroundCast Kamehameha Overload QuadPunch Roar Spin Sweep UpwardAttack SummonAdds")]
    public void Bosses_use_all_their_attacks_and_announce_each_for_half_a_second(string kind, string attacks)
    {
        using var hunt = Start(kind);
        var boss = hunt.Enemies[0];
        // A SortedSet gives the attacks back in the order of the AttackType values, so the
        // expected strings above must keep that order, which isn't alphabetical.
        var seen = new SortedSet<AttackType>();
        var known = new HashSet<EntityHandle>();
        (AttackType Type, int Tick)? announced = null;
        for (var tick = 0; tick < 240 * Second; tick++)
        {
            hunt.Step(isEndless: true);
            foreach (var start in hunt.Raised<EventEnemyStartedAttackAnticipation>()) announced = (start.AttackType, tick);
            foreach (var start in hunt.Raised<EventEnemyStartedAttack>())
            {
                // A start of the type already announced keeps the earlier tick: announced at 100
                // and started at 140, it counts from 100. A start of another type counts as its
                // own announcement, from 140. Starts by the boss's helpers are passed over.
                if (start.Entity == boss && announced?.Type != start.AttackType) announced = (start.AttackType, tick);
            }

            // Harm is recognised by a new entity, not by an attack event, so an attack enters the
            // set only once it has really produced something. Summoned helpers count too, which is
            // how SummonAdds gets in.
            if (!HasMadeSomething(hunt.Frame, boss, known)) continue;
            Assert.NotNull(announced);
            Assert.True(tick - announced.Value.Tick >= Second / 2, $"{announced} hurts too soon, at tick {tick}.");
            seen.Add(announced.Value.Type);
        }

        Assert.Equal(attacks, string.Join(' ', seen));
    }

    /// <summary>The player sees less of the ground at the foot of the screen than at its sides.</summary>
    [Theory]
    [InlineData("boss_brute", 0, -8, false)]
    [InlineData("boss_brute", 0, -5, true)]
    [InlineData("boss_juggernaut", 0, -8, false)]
    [InlineData("boss_juggernaut", 8, 0, true)]
    public void Bosses_begin_no_attack_from_outside_the_picture(string kind, int x, int z, bool attacks)
    {
        using var hunt = Start(kind);
        var (frame, player, boss) = (hunt.Frame, hunt.Squad[0], hunt.Enemies[0]);
        var begun = 0;
        for (var tick = 0; tick < 6 * Second; tick++)
        {
            // Both are put back in each tick, so the offset stays as given while the boss keeps
            // the rotation it has reached and can go on turning. At the same distance of 8 the
            // juggernaut holds back below the player and attacks from the side.
            frame.Place(player, new FixedVector3(0, 0, 14), FixedQuaternion.Identity);
            frame.Place(boss, new FixedVector3(x, 0, 14 + z), frame.Ref<Transform3D>(boss).Rotation);
            hunt.Step(isEndless: true);
            begun += hunt.Raised<EventEnemyStartedAttackAnticipation>().Count() + hunt.Raised<EventEnemyStartedAttack>().Count();
        }

        Assert.Equal(attacks, begun > 0);
    }

    [Theory]
    [InlineData("boss_brute", "stunned")]
    [InlineData("boss_brute", "thrown down")]
    [InlineData("boss_brute", "killed")]
    [InlineData("boss_juggernaut", "killed")]
    public void Who_is_stopped_in_a_jump_comes_down(string kind, string how)
    {
        using var hunt = Start(kind);
        var (frame, player, boss) = (hunt.Frame, hunt.Squad[0], hunt.Enemies[0]);
        // Ends as soon as the boss is 2 units up. The check that follows tells this from a loop
        // that ran out of time without a jump.
        for (var tick = 0; tick < 240 * Second && frame.Ref<Transform3D>(boss).Position.Y < 2; tick++) hunt.Step(isEndless: true);
        Assert.True(frame.Ref<Transform3D>(boss).Position.Y >= 2);

        Stop(frame, player, boss, how);
        for (var tick = 0; tick < Second; tick++) hunt.Step(isEndless: false);
        var height = frame.Ref<Transform3D>(boss).Position.Y;
        // Takes the absolute height, so a boss that sinks into the ground fails just like one that
        // hangs in the air.
        Assert.True(Fixed.Abs(height) < Fixed.Ratio(1, 10), $"It hangs {height} m above the ground.");
    }

    [Theory]
    [InlineData("killed")]
    [InlineData("stunned")]
    [InlineData("thrown down")]
    public void Who_is_stopped_in_a_charge_hurts_nobody_who_touches_him(string how)
    {
        using var hunt = Start("boss_brute");
        var (frame, player, boss) = (hunt.Frame, hunt.Squad[0], hunt.Enemies[0]);
        var charges = false;
        for (var tick = 0; tick < 120 * Second && !charges; tick++)
        {
            frame.Place(player, new FixedVector3(-12, 0, 9), FixedQuaternion.Identity);
            // Holds the boss 8 units from the player until it winds up. From then on it is left
            // alone, so that the charge itself isn't disturbed.
            if (!frame.Ref<Enemy>(boss).CurrentAttackAnticipationHasStarted)
                frame.Place(boss, new FixedVector3(-4, 0, 9), frame.Ref<Transform3D>(boss).Rotation);
            hunt.Step(isEndless: true);
            charges = hunt.Raised<EventEnemyStartedAttack>().Any(start => start.AttackType == AttackType.ChargeAttack);
        }

        Assert.True(charges);
        Stop(frame, player, boss, how);
        for (var tick = 0; tick < 5; tick++) hunt.Step(isEndless: false);
        // Places the player half a unit in front of the boss, close enough to be hit if the charge
        // were still dealing damage. The five ticks before give the interruption time to take
        // effect.
        frame.Place(player, frame.Ref<Transform3D>(boss).Position + (frame.Ref<Transform3D>(boss).Forward / 2), FixedQuaternion.Identity);
        for (var tick = 0; tick < Second; tick++)
        {
            hunt.Step(isEndless: false);
            Assert.DoesNotContain(hunt.Raised<EventDamaged>(), hit => hit.DamageInfo.Target == player);
        }
    }

    [Fact]
    public void A_dog_bites_its_owners_enemies_and_never_its_owner()
    {
        using var hunt = Start("enemy_pistol");
        var (frame, player) = (hunt.Frame, hunt.Squad[0]);
        // The ref reaches the component in the frame itself, so owner and team set below belong to
        // the living dog and not to a copy.
        ref var dog = ref frame.Ref<Dog>(frame.SpawnAt(AssetGuid.Of("dog"), new FixedVector3(-3, 0, 1), 0));
        dog.Owner = player;
        dog.TeamId = frame.Ref<PlayerLink>(player).TeamId;

        var bitten = new HashSet<EntityHandle>();
        for (var tick = 0; tick < 30 * Second; tick++)
        {
            hunt.Step(isEndless: true);
            var hits = hunt.Raised<EventDamaged>().Select(hit => hit.DamageInfo);
            // The bite is booked to the owner, so it is found by the player as source. Had the dog
            // bitten him, he would stand in the set as a second victim and Assert.Single would
            // fail.
            bitten.UnionWith(hits.Where(hit => hit.Source == player).Select(hit => hit.Target));
        }

        Assert.Equal(hunt.Enemies[0], Assert.Single(bitten));
    }

    /// <summary>
    /// Ends what the boss is doing in one of three ways. Any word other than "stunned" and "thrown
    /// down" kills, so a misspelt case would quietly test death.
    /// </summary>
    private static void Stop(Frame frame, EntityHandle player, EntityHandle boss, string how)
    {
        var fall = new KnockDownInfo { Target = boss, Direction = new(0, 0, 1), UpwardFactor = 1 };
        if (how == "stunned") frame.Signals.OnStunned(new StunInfo { Target = boss, Duration = 2 });
        else if (how == "thrown down") frame.Signals.OnKnockedDown(fall);
        else frame.Signals.OnDamage(new DamageInfo { Source = player, Target = boss, Value = 10_000 });
    }

    /// <summary>Whether the boss has created something that hurts since the last call: a damage area, a shot or a helper.</summary>
    private static bool HasMadeSomething(Frame frame, EntityHandle boss, HashSet<EntityHandle> known)
    {
        // known.Add is true only for a handle not seen before, so each entity counts once over the
        // whole fight. The |= evaluates its right side even when isNew is already true; with a
        // short cut, the rest of a volley would go unrecorded and look new in the next tick.
        // Damage areas and shots must have the boss as emitter, while any other enemy counts as a
        // helper.
        var isNew = false;
        foreach (var area in frame.Each<DamageArea>()) isNew |= frame.Ref<DamageArea>(area).Emitter == boss && known.Add(area);
        foreach (var shot in frame.Each<Projectile>()) isNew |= frame.Ref<Projectile>(shot).Emitter == boss && known.Add(shot);
        foreach (var enemy in frame.Each<Enemy>()) isNew |= enemy != boss && known.Add(enemy);
        return isNew;
    }

    /// <summary>
    /// The fixed seed gives each run the same start, so a failure can be repeated.
    /// </summary>
    private static Hunt Start(string kind) => new(Content, AssetGuid.Of(kind), 1, bots: 0, Content.Find<WeaponConfig>("rifle")!, seed: 1);

    private static void Step(Hunt hunt, int seconds)
    {
        for (var tick = 0; tick < seconds * Second; tick++) hunt.Step(isEndless: true);
    }
}
