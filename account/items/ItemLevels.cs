namespace Draskel.Accounts;

/// How far weapons and armour were improved.
public static class ItemLevels
{
    /// None for what can't be improved.
    public static int? LevelOf(in InventoryItem item, ItemConfig config) => config switch
    {
        WeaponConfig => item.Data.Weapon.Level,
        ArmorConfig => item.Data.Armor.Level,
        _ => null,
    };

    /// By one level, as sessions do it.
    public static InventoryItem Improved(this InventoryItem item)
    {
        if (item.Type == ItemType.Armor) item.Data.Armor.Level++;
        else if (item.Type == ItemType.Weapon) item.Data.Weapon.Level++;
        return item;
    }

    /// Charges and wear don't last. What was paid for its upgrades does.
    public static InventoryItem AsNew(this InventoryItem item, ItemConfig config)
    {
        var level = LevelOf(item, config) ?? 0;
        item.Data = default;
        if (config is WeaponConfig) item.Data.Weapon.Level = (ushort)level;
        else if (config is ArmorConfig) item.Data.Armor.Level = (ushort)level;
        return item;
    }
}
