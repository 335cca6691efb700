/*
 * Pins down how a weapon gets its shots back or gathers them: by reloading, by cooling down, by
 * being charged. A test builds a weapon config, hands it to a Fight together with whatever the
 * weapon spawns, and arms a fighter. Where needed, it then sets ammo and aiming timers by hand
 * before stepping. The verdict comes from the raised events, read as one string in their order, or
 * from the weapon's state. The weapon is held by ref, so later assertions see what the steps
 * wrote.
 */
namespace Draskel.Simulation.Tests;

public sealed class ReloadTests
{
    /// <summary>
    /// Durations turn into ticks at 60 a second: 1/20 s of anticipation is 3 ticks, 2/10 s of
    /// reloading is 12. That makes about 15, within the 20 given. Overheating puts another 12
    /// before the reload, hence 32.
    /// </summary>
    [Theory]
    [InlineData(false, 20, "Anticipation Action ReloadingStarted ReloadingProgressed ReloadingEnded")]
    [InlineData(true, 32,
        "Anticipation Action OverheatingStarted OverheatingProgressed OverheatingEnded "
        + "ReloadingStarted ReloadingProgressed ReloadingEnded")]
    public void An_empty_clip_is_told_step_by_step(bool overheats, int ticks, string story)
    {
        var config = new WeaponConfig
        {
            Name = "gun", FireRate = 1, ClipSize = 4, Anticipation = Fixed.Ratio(1, 20), ReloadDuration = Fixed.Ratio(2, 10),
            CanOverHeat = overheats, OverHeatDuration = Fixed.Ratio(2, 10),
        };
        using var fight = new Fight(config);
        ref var weapon = ref fight.Arm(fight.Fighter(1), config);
        weapon.CurrentAmmo = 0;
        Assert.Equal(story, fight.Story(ticks, "Weapon"));
        Assert.Equal(4, weapon.CurrentAmmo);
    }

    /// <summary>
    /// Half a second of a two-second reload passes before ann aims. A plain reload gives nothing
    /// until it is complete, so 20 stays 20. A gun that overheats regains 40 shots in 2 seconds,
    /// thus 10 in 30 ticks, and keeps them: 30.
    /// </summary>
    [Theory]
    [InlineData(false, 20)]
    [InlineData(true, 30)]   // what has cooled down counts, in whole shots
    public void Who_aims_again_breaks_his_reload_off(bool overheats, int ammo)
    {
        var config = new WeaponConfig { Name = "gun", FireRate = 1, ClipSize = 40, ReloadDuration = 2, CanOverHeat = overheats };
        using var fight = new Fight(config);
        var ann = fight.Fighter(1);
        ref var weapon = ref fight.Arm(ann, config);
        ref var character = ref fight.Frame.Ref<PlayerCharacter>(ann);
        weapon.CurrentAmmo = 20;
        character.IsTryingToUseWeapon = false;
        character.AimingTimer = 0;
        character.PostAimingTimer = 1;
        Assert.Equal("Started Progressed", fight.Story(30, "WeaponReloading"));

        character.AimingTimer = 1;
        character.PostAimingTimer = 0;
        Assert.Equal("Progressed Ended", fight.Story(5, "WeaponReloading"));
        Assert.Equal((ammo, false), (weapon.CurrentAmmo, (bool)character.IsReloading));
    }

    /// <summary>This gun cools by 20 shots a second. Aiming breaks that off, and mustn't bring more shots back than waiting does.</summary>
    [Fact]
    public void Nobody_cools_a_gun_faster_by_aiming_in_between()
    {
        var config = new WeaponConfig { Name = "gun", FireRate = 1, ClipSize = 40, ReloadDuration = 2, CanOverHeat = true };
        using var fight = new Fight(config);
        var ann = fight.Fighter(1);
        ref var weapon = ref fight.Arm(ann, config);
        ref var character = ref fight.Frame.Ref<PlayerCharacter>(ann);
        weapon.CurrentAmmo = 1;
        character.IsTryingToUseWeapon = false;
        for (var tick = 0; tick < 60; tick++)
        {
            (character.AimingTimer, character.PostAimingTimer) = tick % 5 == 0 ? (1, 0) : (0, 1);
            fight.Step();
        }

        // Sixty ticks of pure cooling give 20 shots on top of the 1 loaded, so 21 is the ceiling.
        // The four ticks between two aims are worth 1.33 shots; rounding each stretch up to 2
        // would end at 1 + 12 * 2 = 25. The lower bound shows that cooling does go on between the
        // aims.
        Assert.InRange(weapon.CurrentAmmo, 5, 21);
    }

    [Fact]
    public void A_charged_shot_leaves_when_the_trigger_is_let_go()
    {
        var config = new ProjectileWeaponConfig
        {
            Name = "bow", FireRate = 4, ClipSize = 4, Damage = 10, UseChargedShot = true, ProjectilePrefab = AssetGuid.Of("bullet"),
        };
        using var fight = new Fight([config, .. Fight.Bullet(speed: 10)]);
        var ann = fight.Fighter(1);
        ref var weapon = ref fight.Arm(ann, config);
        Assert.Equal("ChargeChanged", fight.Story(20, "Weapon"));

        fight.Frame.Ref<PlayerCharacter>(ann).IsTryingToUseWeapon = false;
        // Two of the clip's four shots were gathered, so the projectile carries 2/4 of the damage
        // of 10, and those two leave the clip.
        Assert.Equal(5, Assert.Single(fight.Step().Raised<EventWeaponProjectileFired>()).Projectile.Damage);
        Assert.Equal((0, 2), (weapon.Charge, weapon.CurrentAmmo));

        // For a charged shot, a weapon gathers shots from its clip while the trigger is pulled. It gathers at most one clip, even if it is loaded meanwhile. A
        // weapon that has just been put on has gathered none.
        fight.Aim(ann);
        weapon.CurrentAmmo = 3;
        fight.Step(30);
        Assert.Equal(2, weapon.Charge);
        weapon.CurrentAmmo = 4;
        var damage = 0;
        // The trigger stays pulled here, so the shot leaves by itself. Two shots were gathered
        // before the clip was filled to 4; counting four more on top would give 6/4 of the damage,
        // 15 instead of 10.
        for (var tick = 0; tick < 100 && damage == 0; tick++)
            damage = fight.Step().Raised<EventWeaponProjectileFired>().Sum(shot => shot.Projectile.Damage);
        Assert.Equal(10, damage);

        fight.Step(30);
        ref var slot = ref fight.Frame.Ref<WeaponSlot>(ann);
        var gun = slot.WeaponInventoryItem;
        gun.Data.Weapon.OverHeatTimer = 1;
        // Makes sure that there is a charge to lose; otherwise the zero below would prove nothing.
        Assert.InRange(gun.Data.Weapon.Charge, 1, 4);
        slot.Set(fight.Frame, ref gun, sendEvent: false);
        Assert.Equal((0, 1), (weapon.Charge, weapon.OverHeatTimer)); // it doesn't cool in a bag
    }

    [Fact]
    public void A_reload_calls_shots_back_and_leaves_something_behind()
    {
        var config = new ProjectileWeaponConfig
        {
            Name = "gun", FireRate = 1, ClipSize = 1, Range = 50, ReloadDuration = 2, ProjectilePrefab = AssetGuid.Of("bullet"),
            DestroyProjectilesOnReload = true, ProjectilesDestroyDelay = Fixed.Half, OnReloadingEffectName = "Drop",
            OnReloadingStartedSubEntityPrototype = AssetGuid.Of("mine"), OnReloadingStartedSubEntityOffset = new(0, 0, -1),
        };
        using var fight = new Fight(
            [config, .. Fight.Bullet(speed: 1), Arena.Prototype("mine", new Transform3DPrototype(), new MinePrototype())]);
        var ann = fight.Fighter(1);
        fight.Arm(ann, config);

        // With one shot in the clip, the first tick both fires and starts the reload. Raised then
        // reads further events of that same tick without stepping again.
        Assert.Equal("Drop", Assert.Single(fight.Step().Raised<EventEntityAction>()).Description);
        var mine = Assert.Single(fight.Raised<EventMineStartedDeploying>()).Source;
        Assert.Equal((ann, new(0, 0, -1)), (fight.Frame.Ref<Mine>(mine).Emitter, fight.Frame.Ref<Transform3D>(mine).Position));
        // Half a second of delay is 30 ticks: silence for 29, then the bullet is gone. At speed 1
        // it has flown half a unit of its range of 50, so running out of range can't be the
        // reason.
        Assert.Equal(("", "Destroyed"), (fight.Story(29, "Projectile"), fight.Story(1, "Projectile")));
    }
}
