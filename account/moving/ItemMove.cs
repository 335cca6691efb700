namespace Draskel.Accounts;

public enum MoveKind
{
    /// It lies where it shall lie already.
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

/// What a player's wish comes to: changes of his own grids, which happen at once, and commands for the session.
/// Nothing has happened yet: see `Belongings.Carry`.
public sealed record ItemMove(MoveKind Kind)
{
    /// What the player is told when it can't be done.
    public string Reason { get; init; } = "";

    public IReadOnlyList<Command> Commands { get; init; } = [];

    /// Out of his own grids, before anything goes in.
    public IReadOnlyList<(ClientInventory Grid, InventoryItem Item)> Out { get; init; } = [];

    /// Into his own grids, each to the cell that it names.
    public IReadOnlyList<(ClientInventory Grid, InventoryItem Item)> In { get; init; } = [];

    /// Of coins that go into the purse.
    public int Gold { get; init; }

    public bool IsRefused => Kind == MoveKind.Refused;
}
