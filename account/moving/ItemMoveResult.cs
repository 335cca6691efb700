namespace Draskel.Accounts;

public enum MoveKind
{
    /// <summary>There is nothing to do: the item stays where it is.</summary>
    None,
    Refused,
    Moved,
    Swapped,
    Equipped,
    Unequipped,
    Dropped,
    Scrapped,
    Upgraded,
}

/// <summary>The changes that move, upgrade or scrap an item: those in the player's own grids, and the commands for the session. <c>Belongings.Execute</c>
/// carries them out.</summary>
public sealed record ItemMoveResult(MoveKind Kind)
{
    /// <summary>What the player reads if the move is refused.</summary>
    public string Reason { get; init; } = "";

    public IReadOnlyList<Command> Commands { get; init; } = [];

    /// <summary>Items that are taken out of the player's own grids, before any are put in.</summary>
    public IReadOnlyList<(ClientInventory Grid, InventoryItem Item)> Out { get; init; } = [];

    /// <summary>Items that are put into the player's own grids, each at its own position.</summary>
    public IReadOnlyList<(ClientInventory Grid, InventoryItem Item)> In { get; init; } = [];

    /// <summary>How much gold the player gets if the item is a coin. Coins turn into gold, and don't go into a grid.</summary>
    public int Gold { get; init; }

    public bool IsRefused => Kind == MoveKind.Refused;
}
