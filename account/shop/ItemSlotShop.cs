namespace Draskel.Accounts;

/// One offer of the shop.
public sealed class ItemSlotShop
{
    /// `Lock`: no code locks an offer yet, but a save may say so.
    public enum StateSlot { Available = 0, Lock = 1, SoldOut = 2 }

    /// Its place on the shelf.
    public required int Slot { get; init; }
    public StateSlot state { get; internal set; }
    public required InventoryItem Item { get; init; }
    public bool isDiscount { get; init; }
}

/// A shelf of the shop.
public sealed class ShopInventory(ShopCategorie categorie)
{
    public ShopCategorie Categorie => categorie;
    public List<ItemSlotShop> ItemSlot { get; } = [];
}
