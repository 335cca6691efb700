namespace Draskel.Simulation;

public partial struct InventoryItem
{
    public static InventoryItem FromConfig(AssetRefItemConfig config, ItemType itemType, int instanceId, int stackSize) =>
        new() { Config = config, Type = itemType, InstanceId = instanceId, StackSize = unchecked((ushort)Math.Max(stackSize, 1)) };

    /// <summary>There is no item.</summary>
    public readonly bool IsNull() => Config.Id.IsNone;

    /// <summary>The same item, a quarter turn further.</summary>
    public readonly InventoryItem Turned() => this with { IsRotated = !IsRotated };

    /// <summary>How many columns the item covers, turned as it is.</summary>
    public readonly int GetRotateSizeX(Frame frame) => Config.Find(frame) is { } item ? IsRotated ? item.SizeY : item.SizeX : 1;

    /// <summary>How many rows the item covers, turned as it is.</summary>
    public readonly int GetRotateSizeY(Frame frame) => Config.Find(frame) is { } item ? IsRotated ? item.SizeX : item.SizeY : 1;

    /// <summary>Raises the level of a weapon or armour. For other items only the signal and the event are raised.</summary>
    public void Upgrade(Frame frame, EntityHandle entity)
    {
        var type = Config.Find(frame)?.ItemType ?? Type;
        if (type == ItemType.Armor)
        {
            Data.Armor.Level++;
            frame.Context.Log.Info("Armor Upgraded");
        }
        else if (type == ItemType.Weapon)
        {
            Data.Weapon.Level++;
        }

        frame.Context.Log.Info($"Upgraded {type}");
        frame.Signals.ItemUpgradedSignal(entity, this);
        frame.Events.ItemUpgraded(entity, this);
    }
}
