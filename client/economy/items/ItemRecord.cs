using System.Text.Json.Nodes;

namespace Draskel.Client;

/// An item as it stands in the save file. Only configs' names are lasting: every item that is read gets a fresh id.
public static class ItemRecord
{
    public static int NextId() => ItemIds.Next();

    public static ItemConfig? ConfigOf(in InventoryItem item) => GameAssets.All.Find<ItemConfig>(item.Config.Id);

    public static InventoryItem Make(ItemConfig config, int stackSize = 1) =>
        InventoryItem.FromConfig(config, config.ItemType, NextId(), stackSize);

    /// None for an empty slot.
    public static JsonObject? Write(in InventoryItem item) => ConfigOf(item) is not { } config ? null : new()
    {
        ["config"] = item.Config.Id.Value, ["id"] = config.ID, ["stackSize"] = item.StackSize, ["x"] = item.X, ["y"] = item.Y,
        ["rotated"] = (bool)item.IsRotated, ["item_metadata"] = WriteData(item, config),
    };

    /// Fails for an item that this version doesn't know.
    public static InventoryItem Read(JsonNode record)
    {
        var config = (string?)record["id"] is { } id
            ? GameAssets.All.Find<ItemConfig>(id)
            : GameAssets.All.Find<ItemConfig>(new AssetGuid((long)record["config"]!));
        if (config == null) throw new FormatException($"there is no item \"{record["id"] ?? record["config"]}\"");

        var item = Make(config, (ushort)record["stackSize"]!);
        (item.X, item.Y, item.IsRotated) = ((ushort)record["x"]!, (ushort)record["y"]!, (bool)record["rotated"]!);
        if (record["item_metadata"] is JsonObject data) ReadData(data, ref item.Data);
        return item;
    }

    static JsonObject WriteData(InventoryItem item, ItemConfig config)
    {
        var data = new JsonObject { ["type"] = (int)config.ItemType };
        switch (config.ItemType)
        {
            case ItemType.QuickActionItem:
                data["charges"] = item.Data.QuickActionItem.CurrentCharges;
                data["timeSinceLastUse"] = item.Data.QuickActionItem.TimeSinceLastUse.ToFloat();
                break;
            case ItemType.Armor:
                data["level"] = item.Data.Armor.Level;
                break;
            case ItemType.Weapon:
                data["level"] = item.Data.Weapon.Level;
                break;
        }
        return data;
    }

    static void ReadData(JsonObject data, ref ItemData into)
    {
        switch ((ItemType)(int)data["type"]!)
        {
            case ItemType.QuickActionItem:
                if (data["charges"] is { } charges) into.QuickActionItem.CurrentCharges = unchecked((ushort)(int)charges);
                if (data["timeSinceLastUse"] is { } time) into.QuickActionItem.TimeSinceLastUse = FixedNumbers.ToFixed((float)time);
                break;
            case ItemType.Armor when data["level"] is { } level:
                into.Armor.Level = (ushort)level;
                break;
            case ItemType.Weapon when data["level"] is { } level:
                into.Weapon.Level = (ushort)level;
                break;
        }
    }
}
