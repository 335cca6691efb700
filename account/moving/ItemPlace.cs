namespace Draskel.Accounts;

/// <summary>Where an item lies or could lie: in one of the player's own grids, in a grid of the session, or in a slot of the character.</summary>
public readonly record struct ItemPlace
{
    private ItemPlace(ClientInventory? grid, EntityHandle owner, EquipmentSlotType? slot, int x, int y)
    {
        Grid = grid;
        Owner = owner;
        Slot = slot;
        X = x;
        Y = y;
    }

    /// <summary>The player's own grid in which the item lies. Null: the session holds the item.</summary>
    public ClientInventory? Grid { get; }

    /// <summary>The entity of the session that holds the item, such as the player's character or a box. <c>None</c>: the item lies in <c>Grid</c>.</summary>
    public EntityHandle Owner { get; }

    /// <summary>The slot of the character. Null: the place is in a grid.</summary>
    public EquipmentSlotType? Slot { get; }

    public int X { get; }
    public int Y { get; }

    /// <summary>The types of items that the grid takes. Empty: all.</summary>
    public IReadOnlyList<ItemType> Accepts { get; init; } = [];

    public IntPair Cell => new() { X = X, Y = Y };

    public static ItemPlace In(ClientInventory grid, int x = 0, int y = 0) => new(grid, EntityHandle.None, null, x, y);
    public static ItemPlace In(EntityHandle owner, int x = 0, int y = 0) => new(null, owner, null, x, y);
    public static ItemPlace Worn(EntityHandle character, EquipmentSlotType slot) => new(null, character, slot, 0, 0);

    /// <summary>The place at another cell of the same grid.</summary>
    public ItemPlace At(int x, int y) => new(Grid, Owner, Slot, x, y) { Accepts = Accepts };

    public bool IsSameGrid(in ItemPlace other) => Slot == null && other.Slot == null && Grid == other.Grid && Owner == other.Owner;

    public bool Takes(ItemType type) => Accepts is not { Count: > 0 } || Accepts.Contains(type);
}
