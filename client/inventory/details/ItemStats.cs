using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Lists an item's values as numbers, and compares them with those of the item that the player wears.</summary>
internal static class ItemStats
{
    /// <summary>The names of the values that grow with an item's level.</summary>
    private const string Damage = "Damage", Health = "HP";

    private static readonly Dictionary<string, float> BestValues = [];

    /// <summary><c>worn</c>: the item to compare with, or an empty one. <c>isUpgradable</c>: the player can upgrade the item now, so the list also shows what
    /// an upgrade adds.</summary>
    public static Stat[] Of(in InventoryItem item, in InventoryItem worn, bool isUpgradable)
    {
        var own = Values(item);
        var gain = isUpgradable && Upgrades.CostOf(item) != null ? GainOf(item) : 0;
        var other = Values(worn);
        return [.. own.Select(value =>
        {
            var (name, number, unit) = value;
            var compared = Array.Find(other, each => each.Name == name) is { Name: not null } same ? same.Number : number;
            var added = name is Damage or Health ? gain : 0;
            return new Stat(name, number, compared, Best(name), unit, LessIsBetter: name is "Cooldown" or "Duration", Gain: added);
        })];
    }

    private static int GainOf(in InventoryItem item) => ItemConfigs.ConfigOf(item) switch
    {
        WeaponConfig weapon => DamageOf(weapon, item.Data.Weapon.Level + 1) - DamageOf(weapon, item.Data.Weapon.Level),
        ArmorConfig armor => armor.GetArmorAtLevel(item.Data.Armor.Level + 1) - armor.GetArmorAtLevel(item.Data.Armor.Level),
        _ => 0,
    };

    /// <summary>The damage of a whole shot: seven pellets of 8 hit harder than a bullet of 14.</summary>
    public static int DamageOf(WeaponConfig weapon, int level) => weapon.GetDamagesAtLevel(level) * weapon.EmissionsCountPerAction;

    private static (string Name, float Number, string Unit)[] Values(in InventoryItem item) => ItemConfigs.ConfigOf(item) switch
    {
        WeaponConfig weapon =>
        [
            (Damage, DamageOf(weapon, item.Data.Weapon.Level), ""), ("Fire rate", 1 / weapon.SecondsPerShot.ToFloat(), "/s"),
            ("Crit. Chance", weapon.CriticalHitChances.ToFloat(), "%"), .. ClipOf(weapon),
        ],
        ArmorConfig armor => [(Health, armor.GetArmorAtLevel(item.Data.Armor.Level), "")],
        // An item that ends by itself, such as a cloak, can be used again at once.
        QuickActionItemConfig { ActionDuration.Raw: > 0 } gadget => [("Lasts", gadget.ActionDuration.ToFloat(), "s"), .. Effects(gadget)],
        QuickActionItemConfig gadget => [("Cooldown", gadget.CooldownDuration.ToFloat(), "s"), .. Effects(gadget)],
        _ => [],
    };

    /// <summary>The weapon's clip size. Empty: the weapon needs no reloading.</summary>
    private static (string, float, string)[] ClipOf(WeaponConfig weapon) => weapon.ClipSize > 0 ? [("Clip Size", weapon.ClipSize, "")] : [];

    private static (string, float, string)[] Effects(QuickActionItemConfig gadget) => gadget switch
    {
        QuickActionItemHealingPillsConfig pills =>
        [
            ("Duration", pills.HealingDuration.ToFloat(), "s"), ("Heal Amount", pills.HealthPercentInAll.ToFloat(), "%"),
        ],
        QuickActionItemThrowableConfig throwable when DamageOf(throwable) is { } damage => [(Damage, damage, "")],
        QuickActionItemHealingBandageConfig bandage => [("Heal Amount", bandage.HealthPercentRegenValue.ToFloat(), "%")],

        // A use goes on until all charges are spent, or the player is in full health. With a single charge, the kit never runs out.
        QuickActionItemHealingKitConfig kit =>
            [("Heal Amount", kit.MaxCharges == 1 ? 100 : MathF.Min(100, (kit.MaxCharges * kit.HealthPercentRegenPerTick).ToFloat()), "%")],
        _ => [],
    };

    /// <summary>The damage of the explosion that the thrown item causes. If it causes none, its own damage. Null: smoke and devices do no damage.</summary>
    private static int? DamageOf(QuickActionItemThrowableConfig throwable)
    {
        var thrown = GameAssets.All.Find<EntityPrototype>(throwable.ProjectilePrefab.Id);
        var flight = thrown?.Find<ProjectilePrototype>() is { } shot ? GameAssets.All.Find<ProjectileConfig>(shot.Config.Id) : null;
        var blast = flight == null ? null : GameAssets.All.Find<EntityPrototype>(flight.SubEntityPrefab.Id);
        return (blast?.Find<DamageAreaPrototype>() ?? thrown?.Find<DamageAreaPrototype>())?.Damage;
    }

    /// <summary>The highest value of this name among all items, before any upgrade. An item that has it gets a full bar.</summary>
    private static float Best(string name)
    {
        if (BestValues.Count > 0) return BestValues.GetValueOrDefault(name, 1);
        foreach (var config in GameAssets.All.All.OfType<ItemConfig>())
            foreach (var value in Values(InventoryItem.FromConfig(config, config.ItemType, 0, 1)))
                BestValues[value.Name] = MathF.Max(BestValues.GetValueOrDefault(value.Name), value.Number);
        return BestValues.GetValueOrDefault(name, 1);
    }
}
