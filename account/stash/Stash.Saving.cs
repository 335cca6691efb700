using System.Text.Json.Nodes;

namespace Draskel.Accounts;

public sealed partial class Stash
{
    private (string Name, ClientInventory Grid)[] Saved =>
    [
        ("weaponInventory", WeaponInventory), ("armorInventory", ArmorInventory), ("actionItemInventory", ActionItemInventory),
        ("passiveItemInventory", PassiveItemInventory), ("outfitInventory", OutfitInventory), ("utilityInventory", UtilityInventory),
    ];

    /// Records that this game can't read.
    public int UnreadCount => Inventories.Append(Overflow).Sum(grid => grid.Unread.Count);

    public JsonObject ToSave()
    {
        var saved = new JsonObject();
        foreach (var (name, grid) in Saved) saved[name] = grid.ToSave();
        saved["newItems"] = new JsonArray([.. newItems.Select(item => ItemRecord.Write(_rules, item))]);
        saved["overflow"] = Overflow.ToSave();
        return saved;
    }

    /// Fails on a grid without its sizes.
    public void FromSave(JsonNode saved)
    {
        Initialize();
        if (saved is JsonArray list)
        {
            TakeOver(list);
            return;
        }

        var misplaced = new List<InventoryItem>();
        foreach (var (name, grid) in Saved)
        {
            if (saved[name] is JsonObject record || grid != UtilityInventory) misplaced.AddRange(grid.FromSave(saved[name]!.AsObject()));
        }

        if (saved["overflow"] is JsonObject waiting) misplaced.AddRange(Overflow.FromSave(waiting));
        KeepQuietly(misplaced);
        foreach (var record in saved["newItems"] as JsonArray ?? [])
        {
            if (ItemRecord.TryRead(_rules, record, out var item) && !item.IsNull()) RegisterNewItem(item);
        }
    }

    /// Once the stash was one list without places.
    private void TakeOver(JsonArray list)
    {
        var items = new List<InventoryItem>();
        foreach (var record in list)
        {
            if (ItemRecord.TryRead(_rules, record, out var item)) items.Add(item with { X = 0, Y = 0, IsRotated = false });
            else Overflow.Unread.Add(record?.DeepClone());
        }

        Keep(items);
        newItems.Clear();
    }
}
