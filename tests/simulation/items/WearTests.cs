/*
 * Puts armour and passive items on Ann in a simulated raid, lets time pass or has Bob hit her, and
 * reads health, charges, events and what lies on the ground. Wear fills a slot directly, while
 * Send goes through the same commands as a player. Wait and TicksUntil move the simulation on at
 * 60 ticks a second, so expected tick counts are seconds times 60, often with a small tolerance.
 * Frame.Ref gives access to the live component, which lets tests set a starting state. Health is
 * set after armour is put on, because armour itself changes it.
 */
namespace Draskel.Simulation.Tests;

/// <summary>What armour and passive items do for their wearer.</summary>
public sealed class WearTests
{
    /// <summary>
    /// Without armour a character has 100 health and 2 leaps. A vest adds 20 health and no leap, an
    /// exoskeleton 60 health and one leap.
    /// </summary>
    [Theory]
    [InlineData("vest", 120, 2)]
    [InlineData("plate", 150, 2)]
    [InlineData("dash_suit", 135, 3)]
    [InlineData("regen_suit", 140, 2)]
    [InlineData("exo", 160, 3)]
    public void Armour_gives_health_and_leaps_while_it_is_worn(string armor, int health, int leaps)
    {
        using var yard = new Yard();
        yard.Wear<ArmorSlot>(yard.Ann, armor);
        yard.Wait(Fixed.Half);
        // Current health has to rise together with the maximum, not only make room for healing.
        Assert.Equal((health, health), (yard.HealthOf(yard.Ann), yard.Health(yard.Ann).GetMaxHealth(yard.Frame, yard.Ann)));
        Assert.Equal(leaps, yard.Frame.Ref<Dash>(yard.Ann).GetCurrentMaxCharges(yard.Frame, yard.Ann));

        yard.Send(new DropSlotInventoryItemCommand { Owner = yard.Ann, SlotType = EquipmentSlotType.Armor });
        Assert.Equal((100, 100), (yard.HealthOf(yard.Ann), yard.Health(yard.Ann).GetMaxHealth(yard.Frame, yard.Ann)));
        Assert.Equal([armor], yard.OnTheGround());
    }

    /// <summary>
    /// The upgrade lifts the plate's bonus from 50 to 55, and the 5 points must reach a wearer at
    /// once.
    /// </summary>
    [Theory]
    [InlineData(true, 155)]
    [InlineData(false, 100)] // it only lies in the backpack
    public void Better_armour_gives_what_it_has_more_to_whoever_wears_it(bool isWorn, int health)
    {
        using var yard = new Yard().AtHome();
        var plate = isWorn ? default : yard.Put(yard.Ann, "plate");
        if (isWorn) yard.Wear<ArmorSlot>(yard.Ann, "plate");
        // The command finds the plate by its InstanceId alone, whether it is worn or packed, so
        // the id is read from wherever the plate is.
        var instance = isWorn ? yard.Worn<ArmorSlot>(yard.Ann).InstanceId : plate.InstanceId;
        yard.Send(new UpgradeInventoryItemCommand { Owner = yard.Ann, InstanceId = instance });
        Assert.Equal((health, health), (yard.HealthOf(yard.Ann), yard.Health(yard.Ann).GetMaxHealth(yard.Frame, yard.Ann)));
    }

    [Fact]
    public void A_regenerating_suit_heals_and_an_exoskeleton_strikes_back()
    {
        using var yard = new Yard(distance: 2);
        yard.Wear<ArmorSlot>(yard.Ann, "regen_suit");
        yard.Health(yard.Ann).CurrentValue = 40;
        yard.Wait(5);
        // One point a second: 40 becomes 45 after 5 seconds.
        Assert.Equal(45, yard.HealthOf(yard.Ann), 1.0);

        yard.Wear<ArmorSlot>(yard.Ann, "exo");
        // The pause keeps the hit from coming while the exoskeleton's effect still cools down.
        yard.Wait(9);
        yard.Hit(yard.Bob, yard.Ann, 10);
        yard.Wait(Fixed.Ratio(2, 10));
        Assert.Equal(89, yard.HealthOf(yard.Bob)); // 10, and a tenth more
        Assert.True(yard.Frame.Ref<Stun>(yard.Bob).IsActive);
    }

    /// <summary>Ann wears an exoskeleton that gives her 60 points of health, and wants to take it off.</summary>
    [Theory]
    [InlineData("exchanged", 40, "exo", 40)]        // for a vest of 20
    [InlineData("exchanged", 41, "vest", 1)]
    [InlineData("packed", 60, "exo", 60)]
    [InlineData("packed", 61, "", 1)]
    [InlineData("dropped", 60, "exo", 60)]
    [InlineData("taken home", 60, "exo", 60)]
    [InlineData("exchanged on the way", 40, "exo", 40)]
    [InlineData("exchanged on the way", 41, "vest", 1)]
    public void Nobody_takes_off_the_armour_that_he_lives_by(string how, int health, string worn, int left)
    {
        // Armour can't be taken off if the health lost with it would leave nothing. Exchanging the
        // exoskeleton for the vest costs 60 - 20 = 40, so 40 health is refused and 41 leaves 1.
        // Taking it off without a substitute costs 60, so the limit moves to 60 and 61.
        using var yard = new Yard();
        yard.Wear<ArmorSlot>(yard.Ann, "exo");
        var vest = yard.Put(yard.Ann, "vest");
        yard.Health(yard.Ann).CurrentValue = health;
        if (how == "taken home") yard.AtHome();
        if (how == "exchanged on the way")
        {
            // The vest has to lie on the ground before it can be picked up. Its place is read a
            // second after the drop, and Ann gets two ticks beside it before the command is sent.
            yard.Drop(yard.Ann, "vest").Wait(1);
            var place = yard.Frame.Ref<Transform3D>(yard.Pickables()[0]).Position;
            yard.Move(yard.Ann, place.X, place.Z).Wait(Fixed.Ratio(1, 30));
        }

        yard.Send(how switch
        {
            "exchanged" => new EquipInventoryItemCommand
            {
                Owner = yard.Ann, SourceInventory = yard.Ann, InstanceId = vest.InstanceId, SlotType = EquipmentSlotType.Armor,
            },
            "packed" => new UnequipInventoryItemCommand
            {
                Owner = yard.Ann, TargetInventory = yard.Ann, X = 2, SlotType = EquipmentSlotType.Armor,
            },
            "dropped" => new DropSlotInventoryItemCommand { Owner = yard.Ann, SlotType = EquipmentSlotType.Armor },
            "taken home" => new RemoveEquippedItemCommand { Owner = yard.Ann, SlotType = EquipmentSlotType.Armor },
            _ => new TryPickUpAndEquipCommand { PlayerEntity = yard.Ann, PickableEntity = yard.Pickables()[0] },
        });
        Assert.Equal((worn, left), (yard.NameOf(yard.Worn<ArmorSlot>(yard.Ann)), yard.HealthOf(yard.Ann)));

        // A refusal can be told by either of two events, so both are read. Together they must give
        // one reason, or none when the exchange succeeds.
        var reasons = yard.Raised<EventCantInteract>().Select(raised => raised.Reason)
            .Concat(yard.Raised<EventPickablePickUpAttemptFailed>().Select(raised => raised.Reason));
        Assert.Equal(worn == "exo" ? ["Too hurt to take armor off"] : [], reasons);
    }

    [Fact]
    public void Who_lies_on_the_ground_gains_nothing_from_armour_and_medicine()
    {
        using var yard = new Yard();
        yard.JoinMateOf(yard.Ann);
        // With a mate and a filled LastStand, the deadly hit below puts Ann on the ground instead
        // of killing her.
        yard.Frame.Ref<LastStand>(yard.Ann).Refill();
        yard.Wear<ArmorSlot>(yard.Ann, "regen_suit");
        yard.Hit(yard.Bob, yard.Ann, 1000);
        yard.Wait(3);
        yard.Wear<ArmorSlot>(yard.Ann, "plate");
        yard.Frame.Signals.OnHeal(new HealingInfo { Target = yard.Ann, Value = 50 });
        // Three sources could have lifted her from 0: three seconds of the suit, the 50 points of
        // the plate and the 50 of the healing signal.
        Assert.Equal((true, 0), ((bool)yard.Frame.Ref<LastStand>(yard.Ann).IsActive, yard.HealthOf(yard.Ann)));
    }

    [Fact]
    public void A_suit_rests_while_the_raid_is_paused()
    {
        using var yard = new Yard();
        yard.Wear<ArmorSlot>(yard.Ann, "regen_suit");
        yard.Health(yard.Ann).CurrentValue = 40;
        // A DeltaTime of 0 is the pause: ticks go on, but no time passes in them. Unpaused, the 60
        // seconds below would heal about 60 points.
        yard.Wait(2).Frame.DeltaTime = 0;
        var before = yard.HealthOf(yard.Ann);
        Assert.Equal(before, yard.Wait(60).HealthOf(yard.Ann));
    }

    /// <summary>While the raid is paused, the cooldowns of worn items stand still.</summary>
    [Fact]
    public void What_is_worn_loads_up_nothing_in_a_pause()
    {
        using var yard = new Yard();
        yard.Wear<PassiveItemSlot1>(yard.Ann, "spawner");
        yard.Wear<PassiveItemSlot2>(yard.Ann, "defibrillator");
        // This death uses up the defibrillator, which brings Ann back within the 4 seconds before
        // the pause.
        yard.Hit(yard.Bob, yard.Ann, 1000);
        yard.Wait(4).Frame.DeltaTime = 0;
        // The 200 seconds are longer than the defibrillator's three minutes, so a cooldown that
        // ran on would be over by the end. Events are checked after each second because Raised
        // shows only those of the latest step.
        for (var second = 0; second < 200; second++) Assert.Empty(yard.Wait(1).Raised<EventPassiveItemTriggered>());

        yard.Frame.DeltaTime = yard.Frame.Global.DefaultDeltaTime;
        // The spawner needs 8 seconds, of which 4 had passed before the pause, so 4 are left.
        Assert.Equal(4 * 60, yard.TicksUntil<EventPassiveItemSubEntitySpawned>(5), 3.0);
        yard.Hit(yard.Bob, yard.Ann, 1000);
        // The defibrillator is still cooling down, so this second death is final.
        Assert.True(yard.Wait(4).Health(yard.Ann).IsDead);
    }

    [Theory]
    [InlineData("", 100)]
    [InlineData("runner", 108)]
    [InlineData("plate", 94)]
    public void Things_make_their_wearer_faster_or_slower(string item, int percent)
    {
        using var yard = new Yard();
        using var other = new Yard();
        if (item == "plate") yard.Wear<ArmorSlot>(yard.Ann, item);
        else if (item != "") yard.Wear<PassiveItemSlot1>(yard.Ann, item);
        // The second yard runs the same second without the item and serves as the 100 percent.
        Assert.Equal(percent, (Run(yard) * 100 / Run(other)).RoundToInt(), 1.0);

        static Fixed Run(Yard yard)
        {
            yard.Hold(new Input { MoveDirection = new FixedVector2(1, 0) }).Wait(1);
            // The position serves as the distance covered, which holds only while Ann starts at X
            // = 0.
            return yard.Frame.Ref<Transform3D>(yard.Ann).Position.X;
        }
    }

    [Fact]
    public void Reloading_is_helped_by_a_kit_and_done_by_boots()
    {
        using var yard = new Yard();
        using var plain = new Yard();
        yard.Wear<PassiveItemSlot1>(yard.Ann, "reload_kit");
        // Each time is counted from the start of the reload, so the wait before it doesn't blur
        // the ratio.
        var (quick, slow) = (Reload(yard), Reload(plain));
        Assert.Equal(0.8, (double)quick / slow, 0.05);

        plain.Wear<PassiveItemSlot2>(plain.Ann, "reload_boots");
        plain.Hold(new Input { AimDirection = FixedVector2.Up }); // a player who aims doesn't reload by hand
        plain.Wait(1);
        plain.Frame.Ref<WeaponSlot>(plain.Ann).WeaponInventoryItem.Data.Weapon.CurrentAmmo = 1;
        // The boots take effect 12 seconds after they are put on, and one has passed. Aiming rules
        // out a reload by hand, so the event can only come from them.
        Assert.Equal(11 * 60, plain.TicksUntil<EventWeaponReloadingEnded>(13), 2.0);

        static int Reload(Yard yard)
        {
            yard.Frame.Ref<WeaponSlot>(yard.Ann).WeaponInventoryItem.Data.Weapon.CurrentAmmo = 1;
            yard.TicksUntil<EventWeaponReloadingStarted>(3);
            return yard.TicksUntil<EventWeaponReloadingEnded>(5);
        }
    }

    /// <summary>When the boots take effect, they load the gun. If it is being reloaded or cools down at that moment, this ends at once.</summary>
    [Theory]
    [InlineData("smg")]
    [InlineData("laser")]
    public void Who_wears_boots_that_load_his_gun_is_ready_at_once(string gun)
    {
        using var yard = new Yard();
        yard.Wear<WeaponSlot>(yard.Ann, gun);
        yard.Wear<PassiveItemSlot1>(yard.Ann, "reload_boots");
        // Eleven seconds here and half a second of firing bring the raid close to the boots'
        // effect at 12 seconds, with the gun just emptied.
        yard.Hold(new Input { AimDirection = FixedVector2.Up }).Wait(11);
        ref var weapon = ref yard.Frame.Ref<WeaponSlot>(yard.Ann).WeaponInventoryItem.Data.Weapon;
        weapon.CurrentAmmo = 1;
        yard.Hold(new Input { AimDirection = FixedVector2.Up, FireButton = new(true) }).Wait(Fixed.Half);
        // First make sure that there is a reload to be ended; otherwise the last check would prove
        // nothing.
        Assert.Equal((0, true), (weapon.CurrentAmmo, (bool)yard.Frame.Ref<PlayerCharacter>(yard.Ann).IsReloading));

        yard.TicksUntil<EventPassiveItemTriggered>(1);
        Assert.Equal((false, 0), ((bool)yard.Frame.Ref<PlayerCharacter>(yard.Ann).IsReloading, weapon.OverHeatTimer));
    }

    [Fact]
    public void A_leap_leaves_fire_and_a_kill_gives_it_back()
    {
        using var yard = new Yard(distance: 1);
        yard.Wear<PassiveItemSlot1>(yard.Ann, "fire_dash");
        yard.Wear<PassiveItemSlot2>(yard.Ann, "dasher_boots");
        yard.Wait(2).Press(new Input { DashButton = new(true), DashDirection = new FixedVector2(1, 0) }).Wait(1);
        // The fire must hurt Bob but leave him alive, because his death has to come from Ann's hit
        // below.
        Assert.InRange(yard.HealthOf(yard.Bob), 1, 95);
        Assert.Equal(100, yard.HealthOf(yard.Ann));

        Assert.Equal(1, yard.Frame.Ref<Dash>(yard.Ann).CurrentCharges);
        yard.Hit(yard.Ann, yard.Bob, 1000);
        // No time passes between the two checks, so the second charge comes from the kill and not
        // from the cooldown.
        Assert.Equal(2, yard.Frame.Ref<Dash>(yard.Ann).CurrentCharges);
    }

    [Fact]
    public void A_scouter_marks_the_nearest_foe_and_a_spawner_bombs_him()
    {
        using var yard = new Yard();
        yard.Wear<PassiveItemSlot1>(yard.Ann, "scouter");
        Assert.Equal((6 + 3) * 60, yard.TicksUntil<EventVulnerabilityApplied>(10), 3.0);
        Assert.Equal(yard.Bob, Assert.Single(yard.Raised<EventVulnerabilityApplied>()).Target);

        yard.Wear<PassiveItemSlot2>(yard.Ann, "spawner");
        Assert.Equal(8 * 60, yard.TicksUntil<EventPassiveItemSubEntitySpawned>(10), 3.0);
        // The event only tells that the bomb has appeared; the damage follows later.
        yard.Wait(1);
        Assert.InRange(yard.HealthOf(yard.Bob), 1, 99);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_the_dead_and_those_who_flew_out_wear_is_at_rest(bool fliesOut)
    {
        using var yard = new Yard();
        yard.Wear<PassiveItemSlot1>(yard.Ann, "spawner");
        if (fliesOut) yard.Frame.Ref<PlayerCharacter>(yard.Ann).Extracted = true;
        else yard.Hit(yard.Bob, yard.Ann, 1000);
        // TicksUntil gives -1 if the event never comes. Twenty seconds would be enough for two
        // effects of a working spawner.
        Assert.Equal(-1, yard.TicksUntil<EventPassiveItemTriggered>(20));
    }

    [Theory]
    [InlineData(600, true)]
    [InlineData(5, false)] // too late: the raid ends
    public void A_defibrillator_brings_its_wearer_back_with_all_he_has(int secondsLeft, bool lives)
    {
        using var yard = new Yard();
        yard.Wear<PassiveItemSlot2>(yard.Ann, "defibrillator");
        yard.Put(yard.Ann, "ring");
        yard.Frame.Ref<PlayerLink>(yard.Ann).Gold = 58;
        yard.Frame.Global.RaidTimer = secondsLeft;

        yard.Hit(yard.Bob, yard.Ann, 1000);
        // The defibrillator doesn't prevent death but undoes it later, so Ann is dead at first in
        // both cases.
        Assert.True(yard.Health(yard.Ann).IsDead);
        yard.Wait(4);
        Assert.Equal(!lives, (bool)yard.Health(yard.Ann).IsDead);
        Assert.Equal(lives ? ["ring"] : [], yard.In(yard.Ann));
        Assert.Equal(lives ? 58 : 0, yard.Frame.Ref<PlayerLink>(yard.Ann).Gold);
        // The 58 gold are either still hers or on the ground as coins, never both and never lost.
        Assert.Equal(lives ? 0 : 58, yard.Fallen("coin"));
        if (!lives) return;

        // The defibrillator works only once in three minutes.
        yard.Hit(yard.Bob, yard.Ann, 1000);
        yard.Wait(4);
        Assert.True(yard.Health(yard.Ann).IsDead);
        // This time nothing brings her back, so the ring that survived the first death leaves the
        // backpack.
        Assert.Empty(yard.In(yard.Ann));
    }
}
