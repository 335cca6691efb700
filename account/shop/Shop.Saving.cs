using System.Text.Json.Nodes;

namespace Draskel.Accounts;

public sealed partial class Shop
{
    /// <summary>"Categorie" is misspelt in all saves, and has to stay: a game that looks for another name couldn't read them.</summary>
    public JsonArray ToSave() => new([.. Inventories.Select(shelf => new JsonObject
    {
        ["Categorie"] = $"{shelf.Category}",
        ["ItemSlot"] = new JsonArray([.. shelf.ItemSlot.Select(slot => new JsonObject
        {
            ["Slot"] = slot.Slot, ["State"] = $"{slot.State}", ["Item"] = ItemRecord.Write(rules, slot.Item), ["isDiscount"] = slot.IsDiscount,
        })]),
    })]);

    /// <summary>Loads the offers. Throws if a shelf is unknown.</summary>
    public void FromSave(JsonNode? saved)
    {
        foreach (var shelf in Inventories) shelf.ItemSlot.Clear();
        foreach (var record in saved?.AsArray() ?? [])
        {
            var category = Enum.Parse<ShopCategory>((string)record!["Categorie"]!);
            var shelf = GetShopInventory(category) ?? throw new FormatException($"the shop has no shelf for {category}");
            shelf.ItemSlot.AddRange(record["ItemSlot"]!.AsArray().Select(slot => Read(slot!)));
        }
    }

    /// <summary>An offer with an item that this game doesn't know is sold out.</summary>
    private ItemSlotShop Read(JsonNode saved)
    {
        var item = new UnreadableRecords().Read(saved["Item"], record => ItemRecord.Read(rules, record));
        return new()
        {
            Slot = (int)saved["Slot"]!, Item = item, IsDiscount = (bool)saved["isDiscount"]!,
            State = item.IsNull() ? ItemSlotShop.StateSlot.SoldOut : Enum.Parse<ItemSlotShop.StateSlot>((string)saved["State"]!),
        };
    }
}
