/*
 * Turns the stash into JSON and back. Saving writes the six grids under fixed names, then the
 * marks of new items and the overflow. Loading first empties everything, then reads either that
 * object or an older plain list. Items that a grid hands back are routed again, and wait in the
 * overflow if no grid has room.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts;

public sealed partial class Stash
{
    /// <summary>
    /// These names are keys in players' saves, so a renamed one would no longer find its grid.
    /// </summary>
    private (string Name, ClientInventory Grid)[] Saved =>
    [
        ("weaponInventory", WeaponInventory), ("armorInventory", ArmorInventory), ("actionItemInventory", ActionItemInventory),
        ("passiveItemInventory", PassiveItemInventory), ("outfitInventory", OutfitInventory), ("utilityInventory", UtilityInventory),
    ];

    /// <summary>How many records this game can't read.</summary>
    public int UnreadCount => Inventories.Append(Overflow).Sum(grid => grid.Unread.Count);

    public JsonObject ToSave()
    {
        var saved = new JsonObject();
        foreach (var (name, grid) in Saved) saved[name] = grid.ToSave();
        saved["newItems"] = new JsonArray([.. NewItems.Select(item => ItemRecord.Write(_rules, item))]);
        saved["overflow"] = Overflow.ToSave();
        return saved;
    }

    /// <summary>Loads the stash. Throws if the sizes of a grid are missing.</summary>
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
            var size = grid.BaseSize;
            // Only the utility grid may be missing from a save; it then stays empty.
            if (saved[name] is JsonObject record || grid != UtilityInventory) misplaced.AddRange(grid.FromSave(saved[name]!.AsObject()));
            // Makes up for rows that the rules have gained since the save: 15 now and 12 saved
            // adds 3.
            grid.AddRows(size.Y - grid.BaseSize.Y);
        }

        if (saved["overflow"] is JsonObject waiting) misplaced.AddRange(Overflow.FromSave(waiting));
        KeepQuietly(misplaced);
        foreach (var item in new UnreadableRecords().ReadAll(saved["newItems"] as JsonArray, Read)) RegisterNewItem(item);
    }

    /// <summary>Reads an old save, in which the stash is a list of items without positions.</summary>
    private void TakeOver(JsonArray list)
    {
        Keep(Overflow.Unread.ReadAll(list, Read).Select(static item => item with { X = 0, Y = 0, IsRotated = false }));
        // Keep has marked each placed item as new, but the player already owned these.
        NewItems.Clear();
    }

    private InventoryItem Read(JsonNode record) => ItemRecord.Read(_rules, record);
}
