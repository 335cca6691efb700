namespace Draskel.Client;

/// <summary>Finds the designers' config of an item, and makes items from configs.</summary>
public static class ItemConfigs
{
    public static ItemConfig? ConfigOf(in InventoryItem item) => GameAssets.All.Find<ItemConfig>(item.Config.Id);

    public static InventoryItem Make(ItemConfig config, int stackSize = 1) =>
        InventoryItem.FromConfig(config, config.ItemType, ItemIdGenerator.Next(), stackSize);
}
