/*
 * Checks what a weapon does in use: how often it fires, whom rays, blades and projectiles reach,
 * and what stops them. A test describes the weapon in a config, registers that in a Fight, arms
 * somebody and steps; health, ammo or raised events then give the verdict. A tick lasts a sixtieth
 * of a second, and the first one already fires, so tests of a single shot need only one step.
 */
namespace Draskel.Simulation.Tests;

public sealed class WeaponTests
{
    private static readonly FixedVector3 Muzzle = new(0, 1, Fixed.Ratio(6, 10));

    /// <summary>
    /// At rate 10, shots fall on ticks 1, 8, 15 and so on up to 57, which makes 9. With a clip of 4
    /// the last comes on tick 22; a reload of 30 ticks then leaves time for two more, near ticks 53
    /// and 60. With bursts, the rate counts bursts: two of three shots make 6.
    /// </summary>
    [Theory]
    [InlineData(10, 0, 0, 0, 9)]        // each shot takes a tick more than its interval: 60 r / (60 + r) shots
    [InlineData(10, 0, 4, 0, 4)]        // an empty clip reloads
    [InlineData(10, 0, 4, 30, 6)]
    [InlineData(2, 3, 0, 0, 6)]         // bursts of three
    public void A_held_trigger_fires_in_a_second(int rate, int burst, int clip, int reloadTicks, int shots)
    {
        // Zero in the data means none: clip 0 becomes -1, which doesn't run out, and reload 0
        // becomes 5 seconds, longer than the second that is counted.
        var config = new HitScanWeaponConfig
        {
            Name = "gun", FireRate = rate, ActionsCountPerUse = Math.Max(burst, 1), DelayBetweenActions = Fixed.Ratio(1, 20),
            ClipSize = clip == 0 ? -1 : clip, ReloadDuration = reloadTicks > 0 ? Fixed.Ratio(reloadTicks, 60) : 5, Range = 5,
        };
        using var fight = new Fight(config);
        fight.Arm(fight.Foe(), config);
        Assert.Equal(shots, Count<EventWeaponAction>(fight, 60));
    }

    [Theory]
    [InlineData("a stun")]
    [InlineData("a fall")]
    public void A_burst_that_was_broken_off_isnt_finished_later(string cause)
    {
        var config = new HitScanWeaponConfig
        {
            Name = "gun", FireRate = 5, ActionsCountPerUse = 3, DelayBetweenActions = Fixed.Ratio(1, 10), ClipSize = 30, Range = 5,
        };
        using var fight = new Fight(config);
        var ann = fight.Fighter(1);
        ref var weapon = ref fight.Arm(ann, config);
        fight.Step();
        Assert.Equal(1, weapon.DoneActions);

        // With the trigger let go no new burst can begin, so a shot counted later could only be
        // the rest of this one. Stun and fall are undone before counting, or else they would hold
        // the shots back themselves.
        fight.Frame.Ref<PlayerCharacter>(ann).IsTryingToUseWeapon = false;
        if (cause == "a stun") fight.Frame.Ref<Stun>(ann).Activate(1);
        else fight.Frame.Ref<Health>(ann).CurrentValue = 0;
        fight.Step();
        fight.Frame.Ref<Stun>(ann).IsActive = false;
        fight.Frame.Ref<Health>(ann).CurrentValue = 20;
        Assert.Equal(0, Count<EventWeaponAction>(fight, 60));
    }

    [Fact]
    public void A_pause_lets_nobody_fire_and_nothing_begin_twice()
    {
        var config = new ProjectileWeaponConfig
        {
            Name = "gun", FireRate = 5, ClipSize = -1, Range = 50, ProjectilePrefab = Arena.Ref<AssetRefEntityPrototype>("bullet"),
        };
        var blast = Arena.Prototype("blast", new Transform3DPrototype(), Fight.Trigger(Layers.Triggers, 1), new DamageAreaPrototype
        {
            Duration = 1,
        });
        using var fight = new Fight([config, blast, .. Fight.Bullet(speed: 10)]);
        fight.Arm(fight.Foe(), config);
        fight.Step();
        fight.Place("blast");
        fight.Frame.DeltaTime = 0;
        // The tuple is evaluated from left to right, so ten ticks pass. A blast that begins in the
        // first five isn't counted; in the second five none may begin again.
        Assert.Equal((0, 0), (Count<EventWeaponAction>(fight, 5), Count<EventDamageAreaSpawned>(fight, 5)));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 2)]
    [InlineData(5, 2)]     // the third stands behind the wall
    public void A_ray_goes_through_as_many_as_it_can_pierce(int pierces, int hurt)
    {
        var config = new HitScanWeaponConfig
        {
            Name = "gun", Damage = 10, FireRate = 1, ClipSize = -1, Range = 20, EmissionRadius = Fixed.Ratio(1, 10), Offset = Muzzle,
            MaxPiercesCount = pierces, TargetsLayerMask = Layers.PlayerHits, ObstaclesLayerMask = Layers.Sight,
        };
        using var fight = new Fight(config, Fight.Wall(z: 8));
        fight.Arm(fight.Fighter(1), config);
        EntityHandle[] targets = [fight.Foe(z: 3), fight.Fighter(2, z: 5), fight.Foe(z: 10)];
        fight.Step();
        // A ray hurts one more than it pierces, as the target that stops it is hurt too. With 5 it
        // could reach six, but the wall at 8 covers the foe at 10.
        Assert.Equal(hurt, targets.Count(target => fight.HealthOf(target) < 100));
    }

    [Fact]
    public void A_ray_spares_mates_and_waits_for_all_peers_to_agree()
    {
        var config = new HitScanWeaponConfig
        {
            Name = "gun", Damage = 10, FireRate = 1, ClipSize = -1, Range = 20, EmissionRadius = 1, Offset = Muzzle, MaxPiercesCount = 5,
            TargetsLayerMask = Layers.PlayerHits,
        };
        foreach (var verified in (bool[])[false, true])
        {
            using var fight = new Fight(verified, config);
            fight.Arm(fight.Fighter(1), config);
            var (mate, foe) = (fight.Fighter(1, z: 3), fight.Foe(z: 5));
            fight.Step();
            // The mate stands before the foe and the ray can pierce five, so where the foe is
            // hurt, the mate was spared and not missed. In the unverified fight the same shot
            // leaves the foe at 100 as well.
            Assert.Equal((100, verified ? 90 : 100), (fight.HealthOf(mate), fight.HealthOf(foe)));
        }
    }

    /// <summary>
    /// (1, 2) and (2, 1) are equally far off, at 2.24 of the 3 in reach, so only the angle parts
    /// them: 27 degrees lies within 45, 63 doesn't. EmissionPointRadius covers the one at -1,
    /// though he stands behind, but not the one at -2.
    /// </summary>
    [Theory]
    [InlineData(0, 2, true)]
    [InlineData(1, 2, true)]       // 27 degrees aside
    [InlineData(2, 1, false)]      // 63 degrees
    [InlineData(0, -1, true)]      // behind, but too near to escape
    [InlineData(0, -2, false)]
    [InlineData(0, 4, false)]      // out of reach
    public void A_blade_hits_in_a_cone(int x, int z, bool hurts)
    {
        var config = new AreaOfEffectWeaponConfig
        {
            Name = "blade", Damage = 10, FireRate = 1, ClipSize = -1, EmissionRadius = 3, EmissionsAngle = 45, EmissionPointRadius = 1,
            Offset = new(0, 1, 0),
            TargetsLayerMask = Layers.PlayerHits, ObstaclesLayerMask = Layers.Sight,
        };
        using var fight = new Fight(config);
        fight.Arm(fight.Fighter(1), config);
        var foe = fight.Foe(x, z);
        fight.Step();
        Assert.Equal(hurts ? 90 : 100, fight.HealthOf(foe));
    }

    [Fact]
    public void A_shield_holds_off_what_comes_from_the_front()
    {
        var gun = new HitScanWeaponConfig
        {
            Name = "gun", Damage = 10, FireRate = 1, ClipSize = -1, Range = 20, EmissionRadius = Fixed.Half, Offset = Muzzle,
            TargetsLayerMask = Layers.PlayerHits,
        };
        var shield = new WeaponConfig { Name = "shield", FireRate = 1, ClipSize = -1, ProtectionAngle = 45 };
        using var fight = new Fight(gun, shield);
        fight.Arm(fight.Fighter(1), gun);
        var bearer = fight.Fighter(2, z: 4);
        fight.Arm(bearer, shield);
        fight.Frame.Ref<PlayerCharacter>(bearer).IsAiming = true;
        // Turned by 180 degrees he faces the shooter at the origin; the identity rotation further
        // down turns his back to him.
        fight.Frame.Ref<Transform3D>(bearer).Rotation = FixedQuaternion.Euler(0, 180, 0);
        fight.Step();
        Assert.Equal(100, fight.HealthOf(bearer));
        fight.Frame.Ref<Transform3D>(bearer).Rotation = FixedQuaternion.Identity;
        // At rate 1, shots fall 61 ticks apart, on ticks 1 and 62, so these steps bring one more
        // shot, and health drops by 10 once.
        fight.Step(62);
        Assert.Equal(90, fight.HealthOf(bearer));
    }

    /// <summary>
    /// The fan spans the whole angle, centred on the aim: 30 degrees over 3 - 1 gaps is 15 each,
    /// from -15 to 15. Without emissions no projectile appears, yet the action still costs one
    /// shot.
    /// </summary>
    [Theory]
    [InlineData(1, 0, "0")]
    [InlineData(3, 30, "-15 0 15")]
    [InlineData(0, 0, "")]
    public void Projectiles_fan_out(int emissions, int angle, string directions)
    {
        var config = new ProjectileWeaponConfig
        {
            Name = "gun", FireRate = 1, ClipSize = 6, Range = 50, EmissionsCountPerAction = emissions, EmissionsAngle = angle,
            Offset = Muzzle,
            ProjectilePrefab = Arena.Ref<AssetRefEntityPrototype>("bullet"),
        };
        using var fight = new Fight([config, .. Fight.Bullet(speed: 10)]);
        ref var weapon = ref fight.Arm(fight.Foe(), config);
        fight.Step();

        var found = new List<int>();
        foreach (var bullet in fight.Frame.Each<Projectile>())
            found.Add(fight.YawOf(bullet));
        Assert.Equal(directions, string.Join(' ', found));
        Assert.Equal(5, weapon.CurrentAmmo); // one for the whole fan
    }

    [Fact]
    public void A_shell_leads_a_running_target()
    {
        var config = new ProjectileWeaponConfig
        {
            Name = "gun", FireRate = 1, ClipSize = -1, Range = 50, PreShotFactor = 1,
            ProjectilePrefab = Arena.Ref<AssetRefEntityPrototype>("bullet"),
        };
        using var fight = new Fight([config, .. Fight.Bullet(speed: 10)]);
        var (ann, foe) = (fight.Fighter(1), fight.Foe(z: 10));
        fight.Frame.Ref<NavMeshSteeringAgent>(foe).Velocity = new(5, 0);
        ref var provider = ref fight.Frame.Ref<TargetProvider>(ann);
        provider.IsActive = true;
        provider.TargetEntity = foe;

        ref var weapon = ref fight.Arm(ann, config);
        // Calls the action directly instead of stepping, so that no tick moves the foe or changes
        // the target before the shot.
        config.WeaponAction(fight.Frame, ann, ref weapon);

        // The bullet needs 10 / 10 = 1 second to where the foe is now. In that time he runs 5
        // sideways, hence (5, 0, 10). The flight time isn't refined for the longer way to that
        // point.
        Assert.Equal(new FixedVector3(5, 0, 10), Assert.Single(fight.Raised<EventWeaponProjectileFired>()).Projectile.Destination);
    }

    /// <summary>
    /// Steps the fight itself and reads the events after each step, so a call moves the fight on by
    /// that many ticks.
    /// </summary>
    private static int Count<T>(Fight fight, int ticks) where T : EventBase
    {
        var count = 0;
        for (var i = 0; i < ticks; i++) count += fight.Step().Raised<T>().Count();
        return count;
    }
}
