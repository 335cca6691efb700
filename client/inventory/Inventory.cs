namespace Draskel.Client.Subjects;

/// What the player owns, wears and carries.
public static class Inventory
{
    public static Node[] Managers() =>
    [
        new("Player") { new PlayerDataManager() }, new("Lost loadouts") { new LoadoutRetrievalManager() },
    ];

    public static UiRect[] Screens() => [InventoryScreen.Build()];
}
