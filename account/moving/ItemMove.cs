namespace Draskel.Accounts;

public enum MoveKind
{
    /// There is nothing to do: the item stays where it is.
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

/// What it takes to move, upgrade or scrap an item: changes in the player's own grids, and commands for the session. `Belongings.Execute` does it.
public sealed record ItemMove(MoveKind Kind)
{
    /// What the player reads if the move is refused.
    public string Reason { get; init; } = "";

    public IReadOnlyList<Command> Commands { get; init; } = [];

    /// Items that are taken out of the player's own grids, before any are put in.
    public IReadOnlyList<(ClientInventory Grid, InventoryItem Item)> Out { get; init; } = [];

    /// Items that are put into the player's own grids, each at its own position.
    public IReadOnlyList<(ClientInventory Grid, InventoryItem Item)> In { get; init; } = [];

    /// How much gold the player gets for coins, which don't stay items.
    public int Gold { get; init; }

    public bool IsRefused => Kind == MoveKind.Refused;
}
