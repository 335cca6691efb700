/*
 * Plays gadgets and special weapons on a small field with two rivals, Ann and Bob, and checks the
 * health, events and slots that result. Each test builds its own Yard, so nothing carries over
 * between cases. The usual path is to fill a slot with Wear, press it with UseGadget, let time run
 * with Wait or TicksUntil, then read the frame. Waits are in seconds of 60 ticks, but TicksUntil
 * answers in ticks, or -1 if the event doesn't come in time. Raised must be read before time moves
 * on, as it doesn't collect events over the whole test.
 */
namespace Draskel.Simulation.Tests;

public sealed class GadgetTests
{
    /// <summary>
    /// Ann starts at 40 so that healing has room to show: a bandage adds 30 and ends at 70, pills
    /// add 40 and end at 80. Bob starts at 100, so a grenade that leaves him 45 did 55 damage. Both
    /// numbers are checked in every row, so healing mustn't reach him and her own weapons mustn't
    /// hurt her.
    /// </summary>
    [Theory]
    [InlineData("bandage", 3, 70, 100)]
    [InlineData("pills", 6, 80, 100)]
    [InlineData("heal_kit", 7, 100, 100)]
    [InlineData("grenade", 2, 40, 45)]
    [InlineData("knife", 2, 40, 55)]
    [InlineData("healing_shot", 3, 85, 100)]
    [InlineData("healing_beacon", 4, 52, 100)]
    public void Gadgets_heal_their_user_or_hurt_a_foe(string gadget, int seconds, int own, int foe)
    {
        using var yard = new Yard();
        yard.Health(yard.Ann).CurrentValue = 40;
        yard.Wear<QuickActionItemSlot1>(yard.Ann, gadget);
        // The config is fetched before the gadget is used, because an item whose last charge is
        // spent leaves the slot.
        var config = yard.Worn<QuickActionItemSlot1>(yard.Ann).Config.Find(yard.Frame);
        yard.UseGadget().Wait(seconds);
        Assert.Equal((own, foe), (yard.HealthOf(yard.Ann), yard.HealthOf(yard.Bob)));

        // Players read this number before they choose between pills and bandages.
        if (config is QuickActionItemHealingPillsConfig pills) Assert.Equal(own - 40, pills.HealthPercentInAll.ToInt());
    }

    [Theory]
    [InlineData("smoke", InvisibilityType.Total, 6)]
    [InlineData("cloak", InvisibilityType.Partial, 6)]
    public void Gadgets_hide_their_user_for_a_while(string gadget, InvisibilityType how, int seconds)
    {
        using var yard = new Yard();
        yard.Wear<QuickActionItemSlot1>(yard.Ann, gadget);
        yard.UseGadget();
        // The gadget takes a quarter to two thirds of a second to work. TicksUntil stops at the
        // event, so the next count starts when she vanishes and not when she pressed the button.
        Assert.InRange(yard.TicksUntil<EventEntityTurnedInvisible>(1), 15, 40);
        Assert.Equal(how, Assert.Single(yard.Raised<EventEntityTurnedInvisible>()).InvisibilityType);
        // Six seconds are 360 ticks, and two ticks either way are allowed. If she never
        // reappeared, the -1 would fall outside that tolerance.
        Assert.Equal(seconds * 60, yard.TicksUntil<EventEntityTurnedVisible>(20), 2.0);
    }

    /// <summary>However the cloak leaves its wearer, he is visible again.</summary>
    [Theory]
    [InlineData("is dropped")]
    [InlineData("is packed")]
    [InlineData("is taken home")]
    [InlineData("is thrown away")]
    public void A_cloak_hides_only_who_wears_it(string what)
    {
        using var yard = new Yard().AtHome();
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "cloak");
        yard.UseGadget().Wait(1);
        // Without this check the test would also pass with a cloak that had never hidden her.
        Assert.False(yard.Frame.Ref<Target>(yard.Ann).IsVisible(yard.Frame));

        const EquipmentSlotType slot = EquipmentSlotType.Action1;
        // The last arm serves "is thrown away": the same command as for packing, but with no
        // TargetInventory. It also catches any label it doesn't know, so a new case needs its own
        // arm or it silently repeats this one.
        yard.Send(what switch
        {
            "is dropped" => new DropSlotInventoryItemCommand { Owner = yard.Ann, SlotType = slot },
            "is packed" => new UnequipInventoryItemCommand { Owner = yard.Ann, SlotType = slot, TargetInventory = yard.Ann },
            "is taken home" => new RemoveEquippedItemCommand { Owner = yard.Ann, SlotType = slot },
            _ => new UnequipInventoryItemCommand { Owner = yard.Ann, SlotType = slot },
        });
        Assert.Single(yard.Raised<EventEntityTurnedVisible>());
        Assert.True(yard.Frame.Ref<Target>(yard.Ann).IsVisible(yard.Frame));
    }

    /// <summary>
    /// Both gadgets raise EventProjectileSpawned when a living player uses them, as the test with
    /// the wall in front of her shows. That is what gives the -1 here its meaning.
    /// </summary>
    [Theory]
    [InlineData("smoke")]
    [InlineData("turret_kit")]
    public void The_dead_use_nothing(string gadget)
    {
        using var yard = new Yard();
        yard.Wear<QuickActionItemSlot1>(yard.Ann, gadget);
        yard.Hit(yard.Bob, yard.Ann, 1000);
        Assert.True(yard.Frame.IsDead(yard.Ann));
        Assert.Equal(-1, yard.UseGadget().TicksUntil<EventProjectileSpawned>(2));
    }

    /// <summary>
    /// The first string completes the method's name. The gadget has been pressed but hasn't taken
    /// effect when the user is put out of action, and it must then neither work nor leave the slot.
    /// </summary>
    [Theory]
    [InlineData("dies", "grenade")]
    [InlineData("dies", "turret_kit")]
    [InlineData("flies out", "turret_kit")]
    [InlineData("goes down", "grenade")]
    [InlineData("goes down", "healing_shot")]
    [InlineData("finishes somebody off", "grenade")]
    public void Nothing_is_used_or_lost_once_its_user(string what, string gadget)
    {
        using var yard = new Yard();
        if (what == "goes down")
        {
            // "Goes down" and "dies" share the same hit of 1000 further down. Only the mate and
            // the refilled LastStand set them apart, and both must be in place before the hit.
            yard.JoinMateOf(yard.Ann);
            yard.Frame.Ref<LastStand>(yard.Ann).Refill();
        }

        yard.Health(yard.Ann).CurrentValue = 50;
        yard.Wear<QuickActionItemSlot1>(yard.Ann, gadget);
        yard.UseGadget();
        // These two states are set straight on the component, without playing an extraction or an
        // execution. The hit in the last branch serves both "dies" and "goes down".
        if (what == "flies out") yard.Frame.Ref<PlayerCharacter>(yard.Ann).Extracted = true;
        else if (what == "finishes somebody off") yard.Frame.Ref<PlayerCharacter>(yard.Ann).IsExecuting = true;
        else yard.Hit(yard.Bob, yard.Ann, 1000);
        Assert.Equal(-1, yard.TicksUntil<EventQuickActionItemUsed>(2));
        Assert.Equal(gadget, yard.NameOf(yard.Worn<QuickActionItemSlot1>(yard.Ann)));
    }

    [Theory]
    [InlineData(5)]
    [InlineData(-5)] // bob is behind her, as if she were running away
    public void A_turret_from_the_bag_fights_for_whoever_put_it_there(int distance)
    {
        using var yard = new Yard(distance);
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "turret_kit");
        // The first second lets the turret come out before Ann moves off, and the other four give
        // it time to shoot. Her full health afterwards shows that it spares its owner.
        yard.UseGadget().Wait(1).Move(yard.Ann, 5, 0).Wait(4);
        Assert.Equal(100, yard.HealthOf(yard.Ann));
        Assert.InRange(yard.HealthOf(yard.Bob), 0, 99);
        Assert.True(yard.Worn<QuickActionItemSlot1>(yard.Ann).IsNull()); // it can be used once
    }

    [Fact]
    public void Lightning_strikes_and_stuns_whoever_stands_near()
    {
        using var yard = new Yard(distance: 3);
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "lightning_ring");
        yard.UseGadget();
        // The lower bound of 1 rules out the -1 of a stun that never came. Health is read on the
        // tick of the stun, so the 32 points of damage must have landed by then.
        Assert.InRange(yard.TicksUntil<EventStunned>(1), 1, 40);
        Assert.Equal((100, 68), (yard.HealthOf(yard.Ann), yard.HealthOf(yard.Bob)));
    }

    [Fact]
    public void A_wall_takes_the_shots_meant_for_those_behind_it()
    {
        using var yard = new Yard();
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "wall_shield");
        yard.UseGadget().TicksUntil<EventProjectileSpawned>(1);
        var wall = Assert.Single(yard.Raised<EventProjectileSpawned>()).ProjectileEntity;
        // This is a reference into the wall's component, so the assignment below changes the
        // wall's team in the frame. With a plain variable only a local copy would change.
        ref var side = ref yard.Frame.Ref<PlayerLink>(wall).TeamId;
        Assert.Equal(yard.Frame.Ref<PlayerLink>(yard.Ann).TeamId, side);

        // From now on, the wall belongs to bob's team.
        side = yard.Frame.Ref<PlayerLink>(yard.Bob).TeamId;
        yard.Hold(new Input { AimDirection = FixedVector2.Up, FireButton = new(true) }).Wait(2);
        Assert.Equal(100, yard.HealthOf(yard.Bob));
        Assert.InRange(yard.HealthOf(wall), 20, 190);

        // The wall stops bullets from any distance, though in a tick they fly farther than it is thick.
        for (var step = 0; step < 9; step++)
        {
            // Health and ammunition are topped up in each round, so that neither a broken wall nor
            // an empty clip ends the trial early. Ann steps back from 0 to -0.8 in tenths, which
            // shifts the points that a bullet reaches from tick to tick against the wall.
            yard.Health(wall).CurrentValue = 200;
            yard.Frame.Ref<WeaponSlot>(yard.Ann).WeaponInventoryItem.Data.Weapon.CurrentAmmo = 24;
            yard.Stand(yard.Ann, 0, -step * Fixed.Ratio(1, 10));
            yard.Wait(1);
        }

        Assert.Equal(100, yard.HealthOf(yard.Bob));
    }

    [Fact]
    public void Nobody_stays_shut_in_behind_his_own_wall()
    {
        using var yard = new Yard(distance: 40);
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "wall_shield");
        yard.UseGadget().Wait(1);
        // She walks and fires at her own wall. It still holds her back about 26 seconds after its
        // use and must have let her through five seconds later, so a change to how long it lasts
        // has to stay within that window.
        yard.Hold(new Input { MoveDirection = FixedVector2.Up, AimDirection = FixedVector2.Up, FireButton = new(true) }).Wait(25);
        Assert.True(yard.ZOf(yard.Ann) < 1);

        yard.Wait(5);
        Assert.True(yard.ZOf(yard.Ann) > 2);
    }

    /// <summary>
    /// The second number is how long the trigger is held, in tenths of a second: 1 is 6 ticks, 11
    /// is 66. The last two bound the damage, and where they are equal, as for the harpoon, it must
    /// be exact.
    /// </summary>
    [Theory]
    [InlineData("boomerang", 1, 46, 150)]   // it comes back
    [InlineData("shurikens", 1, 18, 116)]
    [InlineData("harpoon", 1, 80, 80)]
    [InlineData("charge_gun", 1, 15, 45)]
    [InlineData("charge_gun", 11, 90, 99)]    // a longer charge hurts more and the ball bursts, but it doesn't kill at once
    public void Weapons_that_throw_one_thing_hurt_with_it(string weapon, int tenths, int least, int most)
    {
        using var yard = new Yard();
        // With 1000 health Bob outlives every row, so the damage can be read as the difference.
        yard.Health(yard.Bob).MaxValue = yard.Health(yard.Bob).CurrentValue = 1000;
        yard.Frame.Ref<WeaponSlot>(yard.Ann).TryEquip(yard.Frame, yard.Item(weapon), EntityHandle.None);
        yard.Wait(1).Hold(new Input { AimDirection = FixedVector2.Up }).Wait(Fixed.Half);
        yard.Hold(new Input { AimDirection = FixedVector2.Up, FireButton = new(true) }).Wait(Fixed.Ratio(tenths, 10));
        yard.Hold(default).Wait(2);
        Assert.InRange(1000 - yard.HealthOf(yard.Bob), least, most);
    }

    /// <summary>Players compare weapons by this number, and the game does so when it equips one for them.</summary>
    [Theory]
    [InlineData("smg")]
    [InlineData("burst_rifle")]
    [InlineData("charge_gun")]
    [InlineData("e_pistol")]    // winds up before each shot
    public void A_held_trigger_fires_as_fast_as_the_weapons_card_says(string gun)
    {
        using var yard = new Yard(distance: 60);
        yard.Wear<WeaponSlot>(yard.Ann, gun);
        yard.Hold(new Input { AimDirection = FixedVector2.Up }).Wait(1);
        yard.Hold(new Input { AimDirection = FixedVector2.Up, FireButton = new(true) });
        var shots = 0;
        for (var tick = 0; tick < 1200; tick++)
        {
            yard.Frame.Ref<WeaponSlot>(yard.Ann).WeaponInventoryItem.Data.Weapon.CurrentAmmo = 10; // so that it needn't be reloaded
            // Each tick's events are counted at once, since the next Wait replaces them.
            shots += yard.Wait(Fixed.Ratio(1, 60)).Raised<EventWeaponAction>().Count();
        }

        var config = (WeaponConfig)yard.Worn<WeaponSlot>(yard.Ann).Config.Find(yard.Frame)!;
        // Raw is a fixed-point number with 65536 to the second, so shots times seconds per shot
        // should fill the 1200 ticks, or 20 seconds. At a raw value of 32768, half a second per
        // shot, 40 shots are expected, and 39 or 41 still pass.
        Assert.Equal(20, shots * config.SecondsPerShot.Raw / 65536.0, 1.0);
    }

    /// <summary>With the charge gun, quick taps mustn't do more damage than full charges, nor keep a rival stunned.</summary>
    [Fact]
    public void Patience_with_the_charge_gun_pays()
    {
        // The patient player never lets go; the hasty one presses on even ticks and releases on
        // odd ones, which makes 600 taps in 20 seconds.
        var (patient, hasty) = (Shoot(20, static _ => true), Shoot(20, static tick => tick % 2 == 0));
        // Full charges must win, but by no more than double. Taps must do some damage too: at 0
        // the range would run from 1 to 0, which no number meets.
        Assert.InRange(patient.Damage, hasty.Damage + 1, hasty.Damage * 2);
        Assert.Equal((true, 0), (patient.Stuns > 0, hasty.Stuns));
        // The trigger is down on ticks 0 and 1, up for eight ticks, then down from tick 10 to the
        // end. The early tap spends from the clip before the long charge begins.
        Assert.Equal(1, Shoot(2, static tick => tick is < 2 or > 9).Stuns); // also if the clip isn't full

        static (int Damage, int Stuns) Shoot(int seconds, Func<int, bool> isHeld)
        {
            using var yard = new Yard();
            yard.Health(yard.Bob).MaxValue = yard.Health(yard.Bob).CurrentValue = 10_000;
            yard.Wear<WeaponSlot>(yard.Ann, "charge_gun");
            yard.Hold(new Input { AimDirection = FixedVector2.Up }).Wait(1);
            var stuns = 0;
            for (var tick = 0; tick < seconds * 60; tick++)
            {
                yard.Hold(new Input { AimDirection = FixedVector2.Up, FireButton = new(isHeld(tick)) }).Wait(Fixed.Ratio(1, 60));
                stuns += yard.Raised<EventStunned>().Count();
            }

            return (10_000 - yard.HealthOf(yard.Bob), stuns);
        }
    }

    [Theory]
    [InlineData("turret_kit")]
    [InlineData("smoke")]
    public void Nothing_is_put_down_behind_a_wall(string gadget)
    {
        using var yard = new Yard(distance: 20);
        yard.Wall(Fixed.Half, 1);
        // Ann stands 0.4 short of the line at 0.5, so anything set down farther ahead of her than
        // that would end up beyond it.
        yard.Stand(yard.Ann, 0, Fixed.Ratio(1, 10));
        yard.Wear<QuickActionItemSlot1>(yard.Ann, gadget);
        yard.UseGadget();
        yard.TicksUntil<EventProjectileSpawned>(2);
        Assert.True(yard.ZOf(Assert.Single(yard.Raised<EventProjectileSpawned>()).ProjectileEntity) < Fixed.Half);
    }

    [Fact]
    public void An_airstrike_falls_around_its_caller_one_missile_after_the_other()
    {
        using var yard = new Yard(distance: 2);
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "airstrike");
        yard.UseGadget();
        yard.TicksUntil<EventQuickActionItemSubEntitySpawned>(2);
        // All ten spawn events are there when TicksUntil stops at the first. The three seconds
        // that follow are for the missiles to come down.
        Assert.Equal(10, yard.Raised<EventQuickActionItemSubEntitySpawned>().Count());
        yard.Wait(3);
        // Health can fall below zero here, so the lower bound caps the whole strike at 300 damage
        // to one player.
        Assert.InRange(yard.HealthOf(yard.Bob), -200, 99);
    }

    [Fact]
    public void A_detonator_sets_off_the_barrels_around()
    {
        using var yard = new Yard(distance: 10);
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "detonator");
        yard.UseGadget();
        Assert.Equal("No barrel nearby", Assert.Single(yard.Raised<EventQuickActionFailed>()).Reason);

        // The mode must be set before the blast for the kill to score. Bob survives with 20, so
        // the one point can only come from the zombie.
        yard.Frame.RuntimeConfig.ScoreModeCode = ScoreMode.Kill;
        yard.Place("enemy_zombie", 1, 9);
        yard.Place("barrel", 1, 10);
        yard.UseGadget().Wait(2);
        Assert.Equal(1, yard.Frame.Heap.List(yard.Frame.Global.Teams)[0].Score); // the zombie counts for her
        Assert.Equal((100, 20), (yard.HealthOf(yard.Ann), yard.HealthOf(yard.Bob)));
        Assert.Equal("detonator", yard.NameOf(yard.Worn<QuickActionItemSlot1>(yard.Ann))); // it is never used up

        // The barrel's wreck is still in the raid, but players don't see it.
        yard.Wait(10).UseGadget();
        Assert.Equal("No barrel nearby", Assert.Single(yard.Raised<EventQuickActionFailed>()).Reason);
    }

    /// <summary>
    /// The bandage starts with two charges. Undisturbed it turns 40 into 70 and leaves one; a hit
    /// of 10 leaves 30 health and both charges.
    /// </summary>
    [Theory]
    [InlineData("nothing", 70, 1)]
    [InlineData("a hurried double press", 70, 1)]
    [InlineData("a hit", 30, 2)]
    [InlineData("a second press", 40, 2)]
    [InlineData("a step", 40, 2)]
    public void Whatever_disturbs_a_bandage_costs_no_charge(string disturbance, int health, int charges)
    {
        using var yard = new Yard();
        yard.Health(yard.Ann).CurrentValue = 40;
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "bandage");
        yard.UseGadget();
        // A press a quarter of a second after the first is ignored, while one after a full second
        // cancels the bandage. The moment of the press is all that separates these two cases.
        if (disturbance == "a hurried double press") yard.Wait(Fixed.Ratio(1, 4)).UseGadget();
        yard.Wait(1);
        if (disturbance == "a hit") yard.Hit(yard.Bob, yard.Ann, 10);
        if (disturbance == "a second press") yard.UseGadget();
        if (disturbance == "a step") yard.Press(new Input { MoveDirection = FixedVector2.Up });
        yard.Wait(3);
        var bandage = yard.Worn<QuickActionItemSlot1>(yard.Ann).Data.QuickActionItem;
        Assert.Equal((health, charges), (yard.HealthOf(yard.Ann), bandage.CurrentCharges));
    }

    [Theory]
    [InlineData("pills", 4, 6, 80)]
    [InlineData("healing_shot", 1, 2, 85)]
    public void A_bandage_waits_for_pills_to_give_all_they_have(string pills, int early, int late, int health)
    {
        using var yard = new Yard();
        yard.Health(yard.Ann).CurrentValue = 40;
        yard.Wear<QuickActionItemSlot1>(yard.Ann, pills);
        yard.Wear<QuickActionItemSlot2>(yard.Ann, "bandage");
        yard.UseGadget().Wait(early).Press(new Input { QuickActionButton2 = new(true) });
        Assert.Equal("Still healing", Assert.Single(yard.Raised<EventQuickActionFailed>()).Reason);
        Assert.False(yard.Worn<QuickActionItemSlot2>(yard.Ann).Data.QuickActionItem.IsInUse);

        // Both times count from the first use, so only the difference is left to wait. The refused
        // bandage mustn't have cut the pills short.
        yard.Wait(late - early);
        Assert.Equal(health, yard.HealthOf(yard.Ann));
        yard.Press(new Input { QuickActionButton2 = new(true) }).Wait(3);
        // A bandage gives 30, so 80 or 85 would pass 100 and is capped there. The charge that is
        // gone proves that the bandage did the rest.
        Assert.Equal((100, 1), (yard.HealthOf(yard.Ann), yard.Worn<QuickActionItemSlot2>(yard.Ann).Data.QuickActionItem.CurrentCharges));
    }

    [Fact]
    public void A_pause_doesnt_throw_a_grenade_again_and_again()
    {
        using var yard = new Yard();
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "grenade");
        yard.UseGadget();
        Assert.InRange(yard.TicksUntil<EventProjectileSpawned>(1), 15, 30);
        var tick = yard.Frame.DeltaTime;
        // Ticks go on during the pause but no time passes in them. It begins on the very tick of
        // the throw, when a test of elapsed time alone would stay true tick after tick.
        yard.Frame.DeltaTime = 0;
        Assert.Equal(-1, yard.TicksUntil<EventProjectileSpawned>(1));
        yard.Frame.DeltaTime = tick;
        Assert.Equal(-1, yard.TicksUntil<EventProjectileSpawned>(1));
    }

    [Fact]
    public void The_next_item_for_the_same_purpose_follows_a_used_up_one()
    {
        using var yard = new Yard();
        // Two grenades at 55 each would kill Bob at his usual 100.
        yard.Health(yard.Bob).CurrentValue = 1000;
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "grenade");
        foreach (var item in new[] { "pills", "knife", "smoke" }) yard.Put(yard.Ann, item);
        yard.UseGadget().Wait(4).UseGadget();
        // The second press hasn't taken effect yet, so the grenade is still in its slot; it goes
        // when its last charge is thrown.
        Assert.Equal("grenade", yard.NameOf(yard.Worn<QuickActionItemSlot1>(yard.Ann)));
        yard.Wait(2);
        Assert.Equal("knife", yard.NameOf(yard.Worn<QuickActionItemSlot1>(yard.Ann)));
        // The pills lie first in the bag, yet the knife was taken, so purpose decides and not
        // order. The others stay where they were.
        Assert.Equal(["pills", "smoke"], yard.In(yard.Ann));

        yard.UseGadget();
        Assert.Empty(yard.Raised<EventQuickActionFailed>()); // a fresh one is ready at once
        yard.Wait(1).UseGadget();
        Assert.Equal("Not ready yet", Assert.Single(yard.Raised<EventQuickActionFailed>()).Reason);
    }

    /// <summary>A player who is stunned or thrown doesn't fire, not even a charge that he had gathered before.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_stunned_and_the_thrown_neither_throw_nor_shoot(bool isThrown)
    {
        using var yard = new Yard();
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "grenade");
        yard.Wear<WeaponSlot>(yard.Ann, "charge_gun");
        yard.Hold(new Input { AimDirection = FixedVector2.Up }).Wait(1);
        yard.Hold(new Input { AimDirection = FixedVector2.Up, FireButton = new(true) }).Wait(Fixed.Half);
        // Makes sure that there is a charge to lose; otherwise the silence at the end would prove
        // nothing.
        Assert.InRange(yard.Frame.Ref<WeaponSlot>(yard.Ann).WeaponInventoryItem.Data.Weapon.Charge, 1, 100);

        if (isThrown) yard.Frame.Signals.OnKnockedDown(new KnockDownInfo { Target = yard.Ann, Direction = FixedVector3.Forward });
        else yard.Frame.Signals.OnStunned(new StunInfo { Target = yard.Ann, Duration = 1 });
        Assert.Equal("Can't use this now", Assert.Single(yard.UseGadget().Raised<EventQuickActionFailed>()).Reason);
        // Three seconds reach well past the stun of one second, so the gathered charge mustn't go
        // off once she recovers either.
        Assert.Equal(-1, yard.TicksUntil<EventWeaponAction>(3));
    }
}
