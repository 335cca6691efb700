/*
 * Sends equipment commands to a simulated raid, the Yard, and checks which events come out and
 * what state is left. Wearing prepares a raid in which Ann has one known item in one slot, and
 * EventsOf turns the events of the last step into a line of text. That text keeps the order of the
 * events, so a test also fails when the right events come in another order. Some tests go round
 * the commands and call a slot or a signal directly.
 */
namespace Draskel.Simulation.Tests;

/// <summary>The events that views get when items are put on and taken off. The tests shorten "InventoryItem" in the events' names to "Item".</summary>
public sealed class SlotTests
{
    private const string Swapped = "ItemAdded ItemUnequippedToInventory";

    [Theory]
    [InlineData("smg", EquipmentSlotType.Weapon, $"{Swapped} ItemAddedToSlot WeaponEquipped ItemEquipped")]
    [InlineData("vest", EquipmentSlotType.Armor, $"{Swapped} ArmorUnequipped ItemAddedToSlot ArmorEquipped ItemEquipped")]
    [InlineData("runner", EquipmentSlotType.Passive2, $"{Swapped} PassiveItemUnequipped ItemAddedToSlot PassiveItemEquipped ItemEquipped")]
    [InlineData("outfit_1", EquipmentSlotType.Outfit, $"{Swapped} ItemAddedToSlot OutfitEquipped ItemEquipped")]
    public void A_thing_from_a_box_takes_the_place_of_the_worn_one(string item, EquipmentSlotType slot, string events)
    {
        // The worn item and the one in the box are of the same kind, so only the InstanceId tells
        // the command which one to put on.
        using var yard = Wearing(item, slot);
        var box = yard.OpenBox();
        var id = yard.Put(box, item).InstanceId;
        yard.Send(new EquipInventoryItemCommand { Owner = yard.Ann, SourceInventory = box, InstanceId = id, SlotType = slot });
        Assert.Equal(events, EventsOf(yard));
        Assert.Equal(yard.Ann, yard.Raised<EventInventoryItemUnequippedToInventory>().Single().SourceInventory.Owner);
    }

    /// <summary>
    /// The order depends on both slot and command: a removed weapon raises WeaponUnequipped first,
    /// a removed vest ItemRemovedFromSlot first.
    /// </summary>
    [Theory]
    [InlineData("smg", EquipmentSlotType.Weapon, "drop", "WeaponUnequipped ItemDroppedFromSlot")]
    [InlineData("smg", EquipmentSlotType.Weapon, "remove", "WeaponUnequipped ItemRemovedFromSlot")]
    [InlineData("vest", EquipmentSlotType.Armor, "drop", "ArmorUnequipped ItemDroppedFromSlot")]
    [InlineData("vest", EquipmentSlotType.Armor, "remove", "ItemRemovedFromSlot ArmorUnequipped")]
    [InlineData("outfit_1", EquipmentSlotType.Outfit, "pack", "ItemAdded OutfitUnequipped ItemUnequippedToInventory")]
    [InlineData("pills", EquipmentSlotType.Action2, "pack", $"{Swapped} QuickActionItemUnequipped")]
    [InlineData("pills", EquipmentSlotType.Action2, "drop", "QuickActionItemUnequipped ItemDroppedFromSlot")]
    public void A_worn_thing_leaves_its_slot(string item, EquipmentSlotType slot, string how, string events)
    {
        using var yard = Wearing(item, slot);
        yard.Send(how switch
        {
            "drop" => new DropSlotInventoryItemCommand { Owner = yard.Ann, SlotType = slot },
            "remove" => new RemoveEquippedItemCommand { Owner = yard.Ann, SlotType = slot },
            _ => new UnequipInventoryItemCommand { Owner = yard.Ann, SlotType = slot, TargetInventory = yard.Ann, Y = 1 },
        });
        // Health must be 100 for the vest too: the 20 points that it gives go away with it.
        Assert.Equal((events, 100), (EventsOf(yard), yard.HealthOf(yard.Ann)));
        Assert.Equal(how == "drop" ? [item] : [], yard.OnTheGround());
    }

    [Fact]
    public void Views_are_told_which_weapon_outfit_and_drone_it_is()
    {
        using var yard = Wearing("outfit_3", EquipmentSlotType.Outfit);
        Assert.Equal(AssetGuid.Of("outfit_3"), yard.Raised<EventOutfitEquipped>().Single().Outfit.Config.Id);

        var weapon = yard.Item("smg");
        yard.Frame.Ref<WeaponSlot>(yard.Ann).Set(yard.Frame, ref weapon, sendEvent: true);
        Assert.Equal(AssetGuid.Of("smg"), yard.Raised<EventWeaponEquipped>().Single().Weapon.Config.Id);

        yard.Wear<DroneSlot>(yard.Ann, "magnet_drone_config");
        // Last takes the newest event, so one that the weapon above may have raised doesn't
        // matter.
        var drone = yard.Raised<EventInventoryItemAddedToSlot>().Last().InventoryItem;
        Assert.Equal(AssetGuid.Of("magnet_drone_config"), drone.Data.Drone.Config.Id);
    }

    /// <summary>
    /// int.MaxValue plus the size of an item wraps to a negative number in unchecked arithmetic and
    /// would then pass an upper limit; -1 tries the lower limit.
    /// </summary>
    [Theory]
    [InlineData(int.MaxValue, 0)]
    [InlineData(0, int.MaxValue)]
    [InlineData(-1, 0)]
    public void Nothing_is_packed_outside_the_backpack(int x, int y)
    {
        using var yard = new Yard();
        yard.Send(new UnequipInventoryItemCommand { Owner = yard.Ann, TargetInventory = yard.Ann, X = x, Y = y });
        // A refusal raises one item event and leaves the rifle, with which Ann starts, in her
        // hands.
        Assert.Equal(("ItemUnequippedToInventoryFailed", "rifle"), (EventsOf(yard), yard.NameOf(yard.Worn<WeaponSlot>(yard.Ann))));
    }

    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 5 * 60)]
    public void Warmed_armour_needs_no_pause_before_its_first_effect_however_young_the_raid_is(bool isWarm, int ticks)
    {
        using var yard = new Yard();
        var coil = new ArmorConfig
        {
            Name = "coil", TriggerType = EffectItemConfig.EffectTriggerType.OverTime,
            EffectCooldownDuration = 5, Prewarm = isWarm,
        };
        yard.Frame.Context.Assets.Add(coil);
        yard.Frame.Ref<ArmorSlot>(yard.Ann).TryEquip(yard.Frame, InventoryItem.FromConfig(coil, ItemType.Armor, 99, 1), EntityHandle.None);
        // At 60 ticks a second, the cooldown of 5 seconds makes 300 ticks without Prewarm. The
        // limit of 6 seconds leaves room for that.
        Assert.Equal(ticks, yard.TicksUntil<EventArmorEffectTriggered>(6));
    }

    [Fact]
    public void What_a_passive_item_leaves_behind_is_told_with_the_item_as_it_is_afterwards()
    {
        using var yard = Wearing("fire_dash", EquipmentSlotType.Passive2).Wait(2);
        yard.Frame.Signals.OnDashStarted(yard.Ann);
        var trail = yard.Raised<EventPassiveItemSubEntitySpawned>().Single();
        // The event must carry the item after its last effect was set to the current frame. Raised
        // before that step, it would show an older number.
        Assert.Equal((2, yard.Frame.Number), (trail.SlotIndex, trail.PassiveItem.EffectLastOccurrenceFrameNumber));
    }

    /// <summary>
    /// Empties the slot first, so that the new item replaces nothing. The equip command comes last,
    /// which leaves its events to be read by the caller, who must also dispose the yard.
    /// </summary>
    private static Yard Wearing(string item, EquipmentSlotType slot)
    {
        var yard = new Yard().AtHome();
        yard.Send(new RemoveEquippedItemCommand { Owner = yard.Ann, SlotType = slot });
        return yard.Send(new EquipNewInventoryItemCommand { Owner = yard.Ann, SlotType = slot, InventoryItem = yard.Item(item) });
    }

    /// <summary>
    /// "EventInventoryItemAddedToSlot" becomes "ItemAddedToSlot". The shortening has to come before
    /// the filter, which looks for names that start with "Item". The ending "quipped" lets both
    /// "WeaponEquipped" and "WeaponUnequipped" through.
    /// </summary>
    private static string EventsOf(Yard yard) => string.Join(' ', yard.Raised<EventBase>()
        .Select(raised => raised.GetType().Name["Event".Length..].Replace("InventoryItem", "Item"))
        .Where(name => name.StartsWith("Item") || name.EndsWith("quipped")));
}
