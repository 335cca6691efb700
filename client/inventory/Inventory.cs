namespace Draskel.Client.Subjects;

/// <summary>What the player owns, wears and carries.</summary>
public static class Inventory
{
    public static Node[] Managers() =>
    [
        new("Player") { new PlayerDataManager() }, new("Lost loadouts") { new LoadoutRetrievalManager() },
        new("Hands") { new InventoryHandler() }, new("Looks") { new PlayerCosmeticManager() },
    ];

    public static UiRect[] Screens() =>
    [
        PlayerStashScreen.Build(), PlayerCustomizationScreen.Build(), LoadoutRetrievalScreen.Build(), InventoryScreen.Build(),
        ItemDetailScreen.Build(), UpgradeScreen.Build(), WeaponSwitchScreen.Build(),
    ];
}
