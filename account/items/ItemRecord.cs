using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>An item as it stands in the save. "id" is the name of its config. Its <c>InstanceId</c> isn't saved: every item that is read gets a new
/// one.</summary>
public static class ItemRecord
{
    /// <summary>Null for the empty item.</summary>
    public static JsonObject? Write(RuleContext rules, in InventoryItem item) => rules.ConfigOf(item) is not { } config ? null : new()
    {
        ["config"] = item.Config.Id.Value, ["id"] = config.ItemId, ["stackSize"] = item.StackSize, ["x"] = item.X, ["y"] = item.Y,
        ["rotated"] = (bool)item.IsRotated, ["item_metadata"] = WriteData(item, config),
    };

    /// <summary>Fails when the record is damaged, or names an item that this game doesn't know: see <c>UnreadableRecords</c>.</summary>
    public static InventoryItem Read(RuleContext rules, JsonNode saved)
    {
        var config = (string?)saved["id"] is { } id
            ? rules.Assets.Find<ItemConfig>(id)
            : rules.Assets.Find<ItemConfig>(new AssetGuid((long)saved["config"]!));
        if (config == null) throw new FormatException("an item that nobody knows");

        var item = InventoryItem.FromConfig(config, config.ItemType, ItemIdGenerator.Next(), (ushort)saved["stackSize"]!);
        item.X = (ushort)saved["x"]!;
        item.Y = (ushort)saved["y"]!;
        item.IsRotated = (bool)saved["rotated"]!;
        if (saved["item_metadata"] is JsonObject data) ReadData(data, ref item.Data);
        return item;
    }

    private static JsonObject WriteData(in InventoryItem item, ItemConfig config)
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

    private static void ReadData(JsonObject data, ref ItemData into)
    {
        switch ((ItemType)(int)data["type"]!)
        {
            case ItemType.QuickActionItem:
                if (data["charges"] is { } charges) into.QuickActionItem.CurrentCharges = unchecked((ushort)(int)charges);
                if (data["timeSinceLastUse"] is { } time)
                    into.QuickActionItem.TimeSinceLastUse = Fixed.FromRaw((long)MathF.Round((float)time * Fixed.One.Raw));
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
