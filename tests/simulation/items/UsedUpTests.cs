namespace Draskel.Simulation.Tests;

/// <summary>Ammunition, charges and cooldowns stay used up when an item is taken off and on, packed, dropped or exchanged for another one.</summary>
public sealed class UsedUpTests
{
    private const EquipmentSlotType Weapon = EquipmentSlotType.Weapon, Gadget = EquipmentSlotType.Action1;

    /// <summary>Compares a player who keeps changing guns with one who fires a single gun that never has to be reloaded. <c>hasTwo</c>: a second gun of the
    /// same kind lies in the backpack.</summary>
    [Theory]
    [InlineData("revolver", false)]
    [InlineData("revolver", true)]
    [InlineData("rifle", true)]
    [InlineData("launcher", true)]
    public void Nobody_fires_faster_by_changing_guns(string gun, bool hasTwo)
    {
        using var honest = new Yard();
        using var yard = new Yard();
        var most = ShotsOf(honest, gun, hasTwo, changes: false) + (hasTwo ? 1 : 0); // the second one is ready, too
        Assert.InRange(ShotsOf(yard, gun, hasTwo, changes: true), 2, most);
    }

    private static int ShotsOf(Yard yard, string gun, bool hasTwo, bool changes)
    {
        yard.Wear<WeaponSlot>(yard.Ann, gun);
        yard.Frame.Heap.List(yard.Frame.Ref<Inventory>(yard.Ann).InventoryItems).Clear(); // the rifle with which she came
        if (hasTwo) yard.Put(yard.Ann, gun);
        yard.Hold(new Input { AimDirection = FixedVector2.Up }).Wait(1);
        yard.Hold(new Input { AimDirection = FixedVector2.Up, FireButton = new(true) });
        var shots = 0;
        for (var tick = 0; tick < 300; tick++)
        {
            if (changes && yard.Raised<EventWeaponAction>().Any() && !hasTwo)
                yard.Send(new UnequipInventoryItemCommand { Owner = yard.Ann, TargetInventory = yard.Ann, SlotType = Weapon });
            else if (changes && (yard.Raised<EventWeaponAction>().Any() || yard.Worn<WeaponSlot>(yard.Ann).IsNull()))
                PutOn(yard, Weapon);
            else
                yard.Wait(Fixed.Ratio(1, 60));
            shots += yard.Raised<EventWeaponAction>().Count();
            if (!changes) yard.Frame.Ref<WeaponSlot>(yard.Ann).WeaponInventoryItem.Data.Weapon.CurrentAmmo = 4;
        }

        return shots;
    }

    [Theory]
    [InlineData(3, 0)]
    [InlineData(0, 1)] // a reload goes on where it stopped
    public void A_gun_keeps_its_last_shots_in_the_bag(int shots, int reload)
    {
        using var yard = new Yard();
        ref var gun = ref yard.Frame.Ref<WeaponSlot>(yard.Ann).WeaponInventoryItem.Data.Weapon;
        Assert.Equal(24, gun.CurrentAmmo); // as it was found
        gun.CurrentAmmo = shots;
        gun.ReloadTimer = reload;
        yard.Hold(new Input { AimDirection = FixedVector2.Up });
        yard.Send(new UnequipInventoryItemCommand { Owner = yard.Ann, TargetInventory = yard.Ann, SlotType = Weapon }).Wait(2);
        PutOn(yard, Weapon);
        Assert.Equal((shots, reload > 0), (gun.CurrentAmmo, (bool)yard.Frame.Ref<PlayerCharacter>(yard.Ann).IsReloading));
        Assert.Equal(reload == 0 ? -1 : 60, yard.TicksUntil<EventWeaponReloadingEnded>(2), 2.0);

        // The gun was drawn long ago, so it fires at once.
        yard.Hold(new Input { AimDirection = FixedVector2.Up, FireButton = new(true) });
        Assert.InRange(yard.TicksUntil<EventWeaponAction>(1), 1, 10);
    }

    [Fact]
    public void Leaps_come_back_with_time_alone()
    {
        using var yard = new Yard();
        ref var dash = ref yard.Frame.Ref<Dash>(yard.Ann);
        yard.Put(yard.Ann, "dash_suit");
        for (var leap = 0; leap < 2; leap++) yard.Press(new Input { DashButton = new(true) }).Wait(Fixed.Half);
        Assert.Equal(0, dash.CurrentCharges);
        PutOn(yard, EquipmentSlotType.Armor);
        Assert.Equal((0, 3), (dash.CurrentCharges, dash.GetCurrentMaxCharges(yard.Frame, yard.Ann)));
        Assert.Equal(3, yard.Wait(9).Frame.Ref<Dash>(yard.Ann).CurrentCharges);

        // While a character has all its charges, no cooldown runs. The suit allows one charge more, so putting it on has to start the cooldown.
        yard.Send(new DropSlotInventoryItemCommand { Owner = yard.Ann, SlotType = EquipmentSlotType.Armor }).Wait(1);
        yard.Wear<ArmorSlot>(yard.Ann, "dash_suit");
        Assert.Equal(2, yard.Wait(1).Frame.Ref<Dash>(yard.Ann).CurrentCharges);
        Assert.Equal(3, yard.Wait(3).Frame.Ref<Dash>(yard.Ann).CurrentCharges);
    }

    /// <summary><c>what</c>: what happens between the throw and the end of its animation, for example to the gadget or to its user.</summary>
    [Theory]
    [InlineData("nothing")]
    [InlineData("is packed")]
    [InlineData("is dropped")]
    [InlineData("is changed for another one")]
    [InlineData("the other one is used")]
    [InlineData("its user is stunned")]
    [InlineData("its user dies")]
    public void What_has_been_thrown_is_gone(string what)
    {
        using var yard = new Yard();
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "smoke");
        yard.Wear<QuickActionItemSlot2>(yard.Ann, "cloak");
        yard.UseGadget().TicksUntil<EventQuickActionItemUsed>(1);
        switch (what)
        {
            case "is packed":
                yard.Send(new UnequipInventoryItemCommand { Owner = yard.Ann, TargetInventory = yard.Ann, SlotType = Gadget });
                break;
            case "is dropped":
                yard.Send(new DropSlotInventoryItemCommand { Owner = yard.Ann, SlotType = Gadget });
                break;
            case "is changed for another one":
                var other = yard.Put(yard.Ann, "pills");
                yard.Send(new EquipInventoryItemCommand
                {
                    Owner = yard.Ann, SourceInventory = yard.Ann, InstanceId = other.InstanceId, SlotType = Gadget,
                });
                break;
            case "the other one is used":
                yard.Press(new Input { QuickActionButton2 = new(true) });
                break;
            case "its user is stunned":
                yard.Frame.Signals.OnStunned(new StunInfo { Target = yard.Ann, Duration = 1 });
                break;
            case "its user dies":
                yard.Hit(yard.Bob, yard.Ann, 1000);
                break;
        }

        yard.Wait(1);
        var worn = yard.NameOf(yard.Worn<QuickActionItemSlot1>(yard.Ann));
        Assert.DoesNotContain("smoke", yard.In(yard.Ann).Concat(yard.OnTheGround()).Append(worn));
    }

    [Fact]
    public void A_grenade_keeps_its_pause_while_another_one_is_thrown()
    {
        using var yard = new Yard();
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "grenade");
        yard.Wear<QuickActionItemSlot2>(yard.Ann, "grenade");
        yard.UseGadget().TicksUntil<EventQuickActionItemUsed>(1);
        yard.Press(new Input { QuickActionButton2 = new(true) }).TicksUntil<EventQuickActionItemUsed>(1);
        Assert.Equal("Not ready yet", Assert.Single(yard.UseGadget().Raised<EventQuickActionFailed>()).Reason);
    }

    /// <summary>The backpack is full of the same gadget, and a modified client puts on another one after each attempt to use one.</summary>
    [Theory]
    [InlineData("healing_shot")]
    [InlineData("lightning_ring")]
    [InlineData("grenade")]
    public void Nobody_uses_more_gadgets_by_turns(string gadget)
    {
        Assert.InRange(UsesOf(gadget, changes: true), 2, UsesOf(gadget, changes: false));
    }

    private static int UsesOf(string gadget, bool changes)
    {
        using var yard = new Yard();
        yard.Frame.Heap.List(yard.Frame.Ref<Inventory>(yard.Ann).InventoryItems).Clear();
        for (var i = 0; i < 8; i++) yard.Put(yard.Ann, gadget);
        PutOn(yard, Gadget);
        var uses = 0;
        for (var second = 0; second < 20; second++)
        {
            yard.Health(yard.Ann).CurrentValue = 50;
            yard.Health(yard.Bob).CurrentValue = 100;
            if (yard.UseGadget().TicksUntil<EventQuickActionItemUsed>(1) > 0) uses++;
            yard.Wait(Fixed.Half);
            if (changes) PutOn(yard, Gadget);
        }

        return uses;
    }

    /// <summary>A grenade was thrown before. Its cooldown is three seconds, like the knife's.</summary>
    [Theory]
    [InlineData("knife", 1, false)]
    [InlineData("knife", 3, true)]
    [InlineData("healing_shot", 1, true)] // for another purpose
    public void A_gadget_is_ready_when_it_is_put_on_in_a_quiet_moment(string next, int seconds, bool isReady)
    {
        using var yard = new Yard();
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "grenade");
        yard.UseGadget().TicksUntil<EventQuickActionItemUsed>(1);
        yard.Wait(seconds);
        yard.Health(yard.Ann).CurrentValue = 50;
        yard.Wear<QuickActionItemSlot1>(yard.Ann, next);
        Assert.Equal(isReady ? [] : ["Not ready yet"], yard.UseGadget().Raised<EventQuickActionFailed>().Select(raised => raised.Reason));
    }

    /// <summary>A gadget's cooldown also runs while it lies in the backpack.</summary>
    [Fact]
    public void A_gadget_that_nobody_has_used_is_ready_also_when_it_comes_from_the_bag()
    {
        using var yard = new Yard();
        yard.Put(yard.Ann, "healing_shot");
        yard.Wait(2);
        PutOn(yard, Gadget);
        yard.Health(yard.Ann).CurrentValue = 50;
        Assert.Empty(yard.UseGadget().Raised<EventQuickActionFailed>());
    }

    /// <summary>A bandage has two charges, and loses one in the very tick in which it heals.</summary>
    [Fact]
    public void A_bandage_never_heals_for_nothing()
    {
        var seen = new HashSet<(int Health, int Charges)>();
        for (var ticks = 146; ticks < 158; ticks++)
        {
            using var yard = new Yard();
            yard.Wear<QuickActionItemSlot1>(yard.Ann, "bandage");
            yard.Health(yard.Ann).CurrentValue = 40;
            yard.UseGadget().Wait((Fixed)ticks / 60);
            yard.Send(new UnequipInventoryItemCommand { Owner = yard.Ann, TargetInventory = yard.Ann, SlotType = Gadget });
            var bandage = yard.Worn<QuickActionItemSlot1>(yard.Ann);
            if (bandage.IsNull()) bandage = yard.Frame.Heap.List(yard.Frame.Ref<Inventory>(yard.Ann).InventoryItems)[0];
            seen.Add((yard.HealthOf(yard.Ann), bandage.Data.QuickActionItem.CurrentCharges));
        }

        Assert.Equal([(40, 2), (70, 1)], seen);
    }

    /// <summary>A player on the ground mustn't put items into his pocket, from which they don't drop when he dies, nor take off armour that heals him when he
    /// puts it on.</summary>
    [Fact]
    public void Who_lies_on_the_ground_keeps_everything_where_it_is()
    {
        using var yard = new Yard();
        yard.JoinMateOf(yard.Ann);
        yard.Frame.Ref<LastStand>(yard.Ann).Refill();
        yard.Wear<ArmorSlot>(yard.Ann, "exo");
        var bag = yard.Ann;
        var pocket = yard.Frame.Ref<PlayerCharacter>(yard.Ann).PocketSlots;
        var ring = yard.Put(yard.Ann, "ring").InstanceId;
        yard.Hit(yard.Bob, yard.Ann, 1000);
        AskForAll();
        Assert.Equal(("ring", "", ""), Places());
        Assert.Equal(("exo", "rifle"), (yard.NameOf(yard.Worn<ArmorSlot>(yard.Ann)), yard.NameOf(yard.Worn<WeaponSlot>(yard.Ann))));

        yard.Frame.Ref<LastStand>(yard.Ann).IsActive = false;
        yard.Health(yard.Ann).CurrentValue = 100;
        AskForAll();
        Assert.Equal(("exo", "ring", "rifle"), Places());

        (string Bag, string Pocket, string Ground) Places() =>
            (string.Join(",", yard.In(bag)), string.Join(",", yard.In(pocket)), string.Join(",", yard.OnTheGround()));

        void AskForAll() => yard
            .Send(new MoveInventoryItemCommand { SourceInventory = bag, TargetInventory = pocket, InstanceId = ring })
            .Send(new UnequipInventoryItemCommand { Owner = yard.Ann, TargetInventory = bag, SlotType = EquipmentSlotType.Armor })
            .Send(new DropSlotInventoryItemCommand { Owner = yard.Ann, SlotType = EquipmentSlotType.Weapon });
    }

    /// <summary><c>most</c>: how many effects one worn item can have in 27 seconds. Here the player has two of the same kind, and exchanges them after each
    /// effect.</summary>
    [Theory]
    [InlineData("exo", EquipmentSlotType.Armor, 3)]
    [InlineData("spawner", EquipmentSlotType.Passive1, 3)]
    [InlineData("regen_suit", EquipmentSlotType.Armor, 27)]
    public void Things_that_work_by_being_worn_do_no_more_by_turns(string thing, EquipmentSlotType slot, int most)
    {
        using var yard = new Yard();
        yard.Frame.Heap.List(yard.Frame.Ref<Inventory>(yard.Ann).InventoryItems).Clear();
        for (var i = 0; i < 2; i++) yard.Put(yard.Ann, thing);
        PutOn(yard, slot);
        var effects = 0;
        for (var tick = 0; tick < 27 * 60; tick++)
        {
            yard.Health(yard.Ann).CurrentValue = 90;
            if (tick % 60 == 30) yard.Hit(yard.Bob, yard.Ann, 1);
            var works = yard.Raised<EventArmorEffectTriggered>().Any() || yard.Raised<EventPassiveItemTriggered>().Any()
                || yard.Raised<EventHealed>().Any();
            if (works) effects++;
            if (works) PutOn(yard, slot);
            else yard.Wait(Fixed.Ratio(1, 60));
        }

        Assert.InRange(effects, 2, most);
    }

    private static void PutOn(Yard yard, EquipmentSlotType slot) => yard.Send(new EquipInventoryItemCommand
    {
        Owner = yard.Ann, SourceInventory = yard.Ann, SlotType = slot,
        InstanceId = yard.Frame.Heap.List(yard.Frame.Ref<Inventory>(yard.Ann).InventoryItems)[0].InstanceId,
    });
}
