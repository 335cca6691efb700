using System.Text.Json.Nodes;

namespace Draskel.Accounts;

public sealed partial class Shop
{
    public JsonArray ToSave() => new([.. Inventories.Select(shelf => new JsonObject
    {
        ["Categorie"] = $"{shelf.Categorie}",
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
            var categorie = Enum.Parse<ShopCategorie>((string)record!["Categorie"]!);
            var shelf = GetShopInventory(categorie) ?? throw new FormatException($"the shop has no shelf for {categorie}");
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
