namespace Draskel.Accounts;

/// <summary>One offer of the shop.</summary>
public sealed class ItemSlotShop
{
    /// <summary><c>Lock</c>: no code locks an offer yet, but a save may say so.</summary>
    public enum StateSlot { Available = 0, Lock = 1, SoldOut = 2 }

    /// <summary>The offer's place on its shelf.</summary>
    public required int Slot { get; init; }
    public StateSlot State { get; internal set; }
    public required InventoryItem Item { get; init; }
    public bool IsDiscount { get; init; }
}

/// <summary>A shelf of the shop.</summary>
public sealed class ShopInventory(ShopCategory category)
{
    public ShopCategory Category => category;
    public List<ItemSlotShop> ItemSlot { get; } = [];
}
