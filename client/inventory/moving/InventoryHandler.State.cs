using System.Text.Json.Nodes;

namespace Draskel.Client;

/// For reports about things that lie where they shouldn't.
public sealed partial class InventoryHandler
{
    /// All that is shown, as text on the clipboard.
    public void CopyState() => Device.Clipboard = new JsonObject
    {
        ["grids"] = new JsonArray([.. _inventoryViews.Select(static view => view.ClientInventory?.ToSave() ?? Written(view))]),
        ["slots"] = new JsonObject(_equipmentSlots.DistinctBy(static slot => slot.SlotType)
            .Select(static slot => KeyValuePair.Create($"{slot.SlotType}", (JsonNode?)Written(slot)))),
    }.ToJsonString();

    static JsonNode Written(ItemHolderView view) =>
        new JsonArray([.. view.InventoryItemViews.Select(static tile => Accounts.ItemRecord.Write(GameAssets.Rules, tile.InventoryItem))]);
}
