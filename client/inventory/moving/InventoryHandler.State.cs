using System.Text.Json.Nodes;

namespace Draskel.Client;

// Writes down where items lie, for reports about items in the wrong place.
public sealed partial class InventoryHandler
{
    /// <summary>Copies all grids and slots that are shown to the clipboard, as text.</summary>
    public void CopyState() => Device.Clipboard = new JsonObject
    {
        ["grids"] = new JsonArray([.. _inventoryViews.Select(static view => view.ClientInventory?.ToSave() ?? Written(view))]),
        ["slots"] = new JsonObject(_equipmentSlots.DistinctBy(static slot => slot.SlotType)
            .Select(static slot => KeyValuePair.Create($"{slot.SlotType}", (JsonNode?)Written(slot)))),
    }.ToJsonString();

    private static JsonNode Written(ItemHolderView view) =>
        new JsonArray([.. view.InventoryItemViews.Select(static tile => Accounts.ItemRecord.Write(GameAssets.Rules, tile.InventoryItem))]);
}
