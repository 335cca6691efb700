namespace Draskel.Accounts;

/// <summary>The upgrade levels of weapons and armour.</summary>
public static class ItemLevels
{
    /// <summary>Null for items that can't be upgraded.</summary>
    public static int? LevelOf(in InventoryItem item, ItemConfig config) => config switch
    {
        WeaponConfig => item.Data.Weapon.Level,
        ArmorConfig => item.Data.Armor.Level,
        _ => null,
    };

    /// <summary>A copy of the item with one more level. Sessions upgrade items in the same way.</summary>
    public static InventoryItem Improved(this InventoryItem item)
    {
        if (item.Type == ItemType.Armor) item.Data.Armor.Level++;
        else if (item.Type == ItemType.Weapon) item.Data.Weapon.Level++;
        return item;
    }

    /// <summary>The item as if it was new: without wear and with all its charges. Only its upgrades stay.</summary>
    public static InventoryItem AsNew(this InventoryItem item, ItemConfig config)
    {
        var level = LevelOf(item, config) ?? 0;
        item.Data = default;
        if (config is WeaponConfig) item.Data.Weapon.Level = (ushort)level;
        else if (config is ArmorConfig) item.Data.Armor.Level = (ushort)level;
        return item;
    }
}
