/*
 * Checks the flight of projectiles and what they do on hitting, killing or ending. Shoot places a
 * bullet with common values and lets the test change its Projectile component before the first
 * step, so no tick runs with half of the settings. Step then plays the flight, and the tests read
 * the health of those in its way, the bullet's position or existence, or the events in order.
 * Behaviour that comes from a ProjectileConfig needs a config added to the Fight under a name, to
 * which the shot then refers.
 */
namespace Draskel.Simulation.Tests;

public sealed class ProjectileTests
{
    /// <summary>
    /// The targets stand in line: foe, mate, rival, foe. With one pierce the mate uses up the
    /// second hit, so only the first foe is hurt; with two the rival is reached as well. With nine
    /// the bullet ends by its range of 20, which takes 40 ticks at this speed.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 1)]     // a mate stops it too, unhurt
    [InlineData(2, 2)]
    [InlineData(9, 3)]
    public void A_bullet_flies_until_it_has_hit_enough(int pierces, int hurt)
    {
        using var fight = new Fight(Fight.Bullet(speed: 30));
        var bullet = Shoot(fight, fight.Fighter(1), (ref Projectile shot) => shot.MaxPiercesCount = pierces);
        EntityHandle[] targets = [fight.Foe(z: 3), fight.Fighter(1, z: 4), fight.Fighter(2, z: 5), fight.Foe(z: 7)];
        fight.Step(60);
        // Exactly 90 means hit once: a bullet that struck the same target on several ticks while
        // passing through would not be counted.
        Assert.Equal(hurt, targets.Count(target => fight.HealthOf(target) == 90));
        Assert.False(fight.Frame.Exists(bullet));
    }

    /// <summary>
    /// In the second case the blade has no pierce to spare, so brushing the wall must neither stop
    /// it nor count as a hit, or bob would stay at 100.
    /// </summary>
    [Theory]
    [InlineData(0, 9, 100)]   // though it pierces many
    [InlineData(34, 0, 90)]   // its shooter stands beside the wall, and the blade only brushes it
    public void A_broad_blade_stops_at_a_wall(int tenths, int pierces, int health)
    {
        using var fight = new Fight([Fight.Wall(z: 5), .. Fight.Bullet(speed: 15)]);
        var x = Fixed.Ratio(tenths, 10);
        var bob = fight.Foe(x, z: 8);
        var blade = Shoot(fight, fight.Fighter(1, x), (ref Projectile shot) =>
        {
            shot.MaxPiercesCount = pierces;
            shot.TargetsCollisionRadius = Fixed.Half;
            // Sight is the layer that makes the blade notice the wall; the mask from Shoot
            // contains only PlayerHits.
            shot.TargetsLayerMask = Layers.PlayerHits | Layers.Sight;
        });
        // Shoot fires from x 0, so the blade is moved beside its shooter, in line with bob.
        fight.Frame.Ref<Transform3D>(blade).Position.X = x;
        fight.Step(60);
        Assert.Equal(health, fight.HealthOf(bob));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]   // the shooter left, or a deathmatch has removed his body
    public void A_bullet_vanishes_with_its_shooter(bool isGone)
    {
        using var fight = new Fight(Fight.Bullet(speed: 1));
        var ann = fight.Fighter(1);
        var bullet = Shoot(fight, ann);
        if (isGone) fight.Frame.Destroy(ann);
        else fight.Hit(fight.Foe(x: 9), ann, 200);
        // The bullet goes without the event of a normal end, so nothing may be expected to react
        // to it. At a speed of 1 it has hardly moved, and neither its range nor a target can be
        // the cause.
        Assert.Empty(fight.Step().Raised<EventProjectileDestroyed>());
        Assert.False(fight.Frame.Exists(bullet));
    }

    /// <summary>
    /// The whole way of 10 units takes 60 ticks. After 30 the shell is halfway, at the top of its
    /// single arc or of the second of three hops; after 20 it has covered a third, 3.3 units, and
    /// touches down between two hops.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 30, 5, 2)]
    [InlineData(0, 30, 60, 5, 2)]      // waiting is no part of the flight
    [InlineData(3, 0, 30, 5, 2)]       // the top of the second of three hops
    [InlineData(3, 0, 20, 3.3, 0)]
    public void A_shell_flies_in_arcs(int bounces, int delay, int ticks, double way, double height)
    {
        using var fight = new Fight(Fight.Bullet(speed: 10));
        var shell = Shoot(fight, fight.Fighter(1), (ref Projectile shot) =>
        {
            shot.ProjectileTravelType = ProjectileTravelType.DestinationBased;
            shot.Destination = shot.InitialPosition + new FixedVector3(0, 0, 10);
            shot.UpwardFactor = 2;
            shot.Bounces = bounces;
            shot.MaxLifeTime = bounces == 0 ? 1 : 0;
            shot.TravelStartDelay = Fixed.Ratio(delay, 60);
        });
        // One step more than the flight time, since the first one doesn't yet move the shell.
        fight.Step(ticks + 1);

        var place = fight.Frame.Ref<Transform3D>(shell).Position;
        // The shell starts at height 1, which is taken off to leave the height of the arc alone.
        Assert.Equal((way, height), (Math.Round(place.Z.Raw / 65536.0, 1), Math.Round((place.Y.Raw / 65536.0) - 1, 1)));
    }

    [Fact]
    public void A_bouncing_shell_comes_back_from_a_wall()
    {
        using var fight = new Fight([
            Fight.Wall(z: 5),
            .. Fight.Bullet(speed: 10)]);
        var shell = Shoot(fight, fight.Fighter(1), (ref Projectile shot) =>
        {
            shot.ProjectileTravelType = ProjectileTravelType.DestinationBased;
            shot.Destination = shot.InitialPosition + new FixedVector3(0, 0, 8);
            shot.Bounces = 1;
            shot.TargetsLayerMask = Layers.Sight;
        });
        // At 10 units a second the way takes 48 ticks, so the shell has come to rest. The way back
        // counts towards the 8 units: 4.5 out and 3.5 back leave it at 1.
        fight.Step(60);
        Assert.Equal(1, Fixed.Round(fight.Frame.Ref<Transform3D>(shell).Position.Z).ToInt()); // 8 units of way, 4.5 of them to the wall
    }

    [Fact]
    public void A_seeker_turns_to_its_target()
    {
        using var fight = new Fight(Fight.Bullet(speed: 10));
        var foe = fight.Foe(x: 4, z: 4);
        // It starts straight along z and would pass the foe 4 units to the side, so a hit proves
        // that it turned.
        Shoot(fight, fight.Fighter(1), (ref Projectile shot) =>
        {
            shot.TargetEntity = foe;
            shot.Acceleration = 30;
            shot.MoveTowardTargetAngle = 90;
        });
        fight.Step(120);
        Assert.Equal(90, fight.HealthOf(foe));
    }

    [Fact]
    public void A_blade_sticks_in_its_victim_until_that_dies()
    {
        using var fight = new Fight(Fight.Bullet(speed: 30));
        var foe = fight.Foe(z: 3);
        var blade = Shoot(fight, fight.Fighter(1), (ref Projectile shot) => shot.StickOnHit = true);
        // The component is added before the flight, and the hit then links it to the victim.
        fight.Frame.Set(blade, default(EntityMotionReplicator));
        fight.Step(60);
        Assert.Equal(foe, fight.Frame.Ref<EntityMotionReplicator>(blade).LinkedEntity);

        // This foe stands in the same place as the victim, so the blade touches him as well; once
        // stuck it must hurt nobody else.
        var passer = fight.Foe(z: 3);
        fight.Step(60);
        Assert.Equal(100, fight.HealthOf(passer));

        fight.Hit(fight.Fighter(1), foe, 200);
        fight.Step();
        Assert.False(fight.Frame.Exists(blade));
    }

    [Fact]
    public void Splinters_fan_out_and_are_as_strong_as_they_inherit()
    {
        using var fight = new Fight([
            new ProjectileConfig
            {
                Name = "shell_config", SubEntitySpawnType = ProjectileConfig.SubEntityMoments.OnDestroy,
                SubEntityPrefab = Arena.Ref<AssetRefEntityPrototype>("bullet"),
            },
            .. Fight.Bullet(speed: 10)]);
        var ann = fight.Fighter(1);
        var shell = Shoot(fight, ann, (ref Projectile shot) =>
        {
            shot.Config = Arena.Ref<AssetRefProjectileConfig>("shell_config");
            shot.SubEntityCount = 5;
            // Five splinters over 60 degrees stand 60 / 4 = 15 degrees apart, from -30 to 30. Each
            // has half of the shell's 10 damage.
            shot.SubEntityAngle = 60;
            shot.SubEntityInheritDamage = true;
            shot.SubEntityDamageFactor = Fixed.Half;
        });
        // Ending the shell by hand spares the flight and keeps its direction at 0, from which the
        // angles are measured.
        fight.Frame.Ref<Projectile>(shell).End(fight.Frame, shell);

        var found = new List<string>();
        // The shell itself must be gone by now: its damage of 10 would fail the assertion inside
        // the loop.
        foreach (var part in fight.Frame.Each<Projectile>())
        {
            Assert.Equal((ann, 5), (fight.Frame.Ref<Projectile>(part).Emitter, fight.Frame.Ref<Projectile>(part).Damage));
            found.Add($"{fight.YawOf(part)}");
        }

        Assert.Equal("-30 -15 0 15 30", string.Join(' ', found));
    }

    /// <summary>
    /// The way is 3 units to the first foe and 4 to the second. A range of 20 covers these 7, a
    /// range of 5 ends on the way between them.
    /// </summary>
    [Theory]
    [InlineData(20, 90)]
    [InlineData(5, 100)]   // the second target is beyond the rest of its range
    public void A_ricochet_turns_to_the_next_target(int reach, int health)
    {
        using var fight = new Fight(Fight.Bullet(speed: 20));
        var (first, second) = (fight.Foe(z: 3), fight.Foe(x: 4, z: 3));
        var bullet = Shoot(fight, fight.Fighter(1), (ref Projectile shot) =>
        {
            shot.Ricochet = true;
            shot.MaxPiercesCount = 5;
            shot.MaxTraveledDistance = reach;
        });
        // The second foe is 4 units from the first, within the distance of 6 in which a next
        // target is sought.
        fight.Frame.Set(bullet, new TargetProvider { Distance = 6 });

        // Both cases tell the same story, so only the health below shows whether the second foe
        // was reached.
        Assert.Equal("Hit Destroyed", fight.Story(40, "Projectile"));
        Assert.Equal((90, health), (fight.HealthOf(first), fight.HealthOf(second)));
    }

    [Theory]
    [InlineData("foe", 10, true, 0)]
    [InlineData("foe", 100, false, 1)]       // the dead don't burn
    [InlineData("barrel", 10, false, 0)]
    [InlineData("barrel", 100, false, 0)]    // it explodes instead
    public void A_fiery_bullet_sets_the_living_on_fire_and_leaves_something_where_it_kills(string target, int damage, bool burns, int left)
    {
        using var fight = new Fight([
            new ProjectileConfig
            {
                Name = "fiery_config", SubEntitySpawnType = ProjectileConfig.SubEntityMoments.OnKill,
                SubEntityPrefab = Arena.Ref<AssetRefEntityPrototype>("blaze"),
            },
            Arena.Prototype("blaze", new Transform3DPrototype(), new DamageAreaPrototype()),
            .. Fight.Bullet(speed: 30)]);
        var victim = fight.Foe(z: 3);
        // The build-up of one second outlasts the 30 steps of the test, so no blast can disturb
        // the counts.
        if (target == "barrel") fight.Frame.Set(victim, new ExplosiveBarrel { ExplosionBuildUpDuration = 1 });
        Shoot(fight, fight.Fighter(1), (ref Projectile shot) =>
        {
            shot.Config = Arena.Ref<AssetRefProjectileConfig>("fiery_config");
            shot.Damage = damage;
            shot.ApplyDamageOverTime = true;
            shot.DamageOverTimeElement = Element.Fire;
            shot.DamageOverTimeDuration = 3;
            shot.DamageOverTimeValuePerSecond = 1;
        });

        // The bullet arrives after about 6 ticks and fire first hurts a second later, so the
        // health shows the hit alone, without any burning.
        fight.Step(30);
        Assert.Equal((100 - damage, burns, left), (fight.HealthOf(victim), IsBurning(), fight.Frame.Count<DamageArea>()));

        bool IsBurning() => fight.Frame.Ref<DamageOverTime>(victim).FireDot.Duration > 0;
    }

    [Fact]
    public void A_sticky_bullet_slows_whom_it_hits()
    {
        using var fight = new Fight([.. Fight.Bullet(speed: 30)]);
        var victim = fight.Foe(z: 3);
        Shoot(fight, fight.Fighter(1), static (ref Projectile shot) =>
        {
            shot.SpeedModifierPercentageValue = -40;
            shot.SpeedModifierDuration = 2;
        });
        fight.Step(30);
        // A slow of 40 percent leaves 6 of 10. Its two seconds are still running after 30 steps.
        Assert.Equal(6, fight.Frame.Ref<SpeedModifier>(victim).Apply(fight.Frame, 10));
    }

    /// <summary>
    /// Action can't pass its argument by ref, and without ref the lambdas would change a copy of
    /// the shot.
    /// </summary>
    private delegate void Change(ref Projectile shot);

    /// <summary>Fires a bullet of 10 damage at chest height, from the middle of the field.</summary>
    private static EntityHandle Shoot(Fight fight, EntityHandle shooter, Change? change = null)
    {
        var bullet = fight.Place("bullet", z: 0, y: 1);
        ref var shot = ref fight.Frame.Ref<Projectile>(bullet);
        shot.Emitter = shooter;
        shot.InitialPosition = new(0, 1, 0);
        shot.Damage = 10;
        shot.MaxTraveledDistance = 20;
        shot.TargetsLayerMask = Layers.PlayerHits;
        shot.TargetsCollisionRadius = Fixed.Ratio(2, 10);
        // Runs last, so that a test can override any of the values above.
        change?.Invoke(ref shot);
        return bullet;
    }
}
