namespace Draskel.Accounts;

/// <summary>A slot whose item goes with the player from one session to the next, with its names in saves and analytics.</summary>
public sealed record LoadoutSlot(
    EquipmentSlotType Slot, ItemType ItemType, string SaveName, string Property = "", string Nothing = "", string Fact = "")
{
    /// <summary>All slots, in the order in which they are saved. If two slots take the same type of item, the first is filled first.</summary>
    public static IReadOnlyList<LoadoutSlot> All { get; } =
    [
        new(EquipmentSlotType.Weapon, ItemType.Weapon, "weapon", "weapon", "No_Weapon", "weapon"),
        new(EquipmentSlotType.Armor, ItemType.Armor, "armor", "armor", "No_Armor", "armor"),
        new(EquipmentSlotType.Action1, ItemType.QuickActionItem, "quickActionItem_1", "action1", "No_QAI_1", "qa_1"),
        new(EquipmentSlotType.Action2, ItemType.QuickActionItem, "quickActionItem_2", "action2", "No_QAI_2", "qa_2"),
        new(EquipmentSlotType.Passive1, ItemType.Passive, "passiveItem_1", "gear1", "No_Gear_1", "gear_1"),
        new(EquipmentSlotType.Passive2, ItemType.Passive, "passiveItem_2", "gear2", "No_Gear_2", "gear_2"),
        new(EquipmentSlotType.Outfit, ItemType.Outfit, "outfit"),
    ];

    /// <summary>Nobody ever loses his outfit.</summary>
    public bool CanBeLost => Slot != EquipmentSlotType.Outfit;

    public static IEnumerable<LoadoutSlot> For(ItemType type) => All.Where(slot => slot.ItemType == type);
}
