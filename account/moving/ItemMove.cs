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
}

/// What a player's wish comes to: changes of his own grids, which happen at once, and commands for the session.
/// Nothing has happened before `Apply`.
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

    /// In one step: no save sees half of it. The commands go to the session, in their order.
    public void Apply(Action<Command> send)
    {
        foreach (var (grid, item) in Out) grid.RemoveItem(item);
        foreach (var (grid, item) in In) grid.TryAddItemAtPosition(item, new() { x = item.X, y = item.Y });
        foreach (var command in Commands) send(command);
    }
}
