namespace Draskel.Client;

/// <summary>Puts items into the backpack of the entity whose view it is attached to, as soon as the view has its entity.</summary>
public sealed class InventoryInjector : Component
{
    public sealed record ItemWithQuantity(AssetRefItemConfig ItemConfig, int Quantity = 1);

    public bool AutoInject { get; init; } = true;
    public List<ItemWithQuantity> Items { get; init; } = [];

    /// <summary>Adds the items. Equal items share a stack if they can, and items without room fall to the ground at the player's feet.</summary>
    public void InjectItems(IEnumerable<ItemWithQuantity> items)
    {
        foreach (var (config, quantity) in items)
            MultiplayerManager.Send(new AddNewInventoryItemCommand
            {
                Owner = Node.Get<EntityView>()!.Entity,
                InventoryItem = ItemConfigs.Make(GameAssets.All.Find<ItemConfig>(config.Id)!, Math.Max(quantity, 1)),
            });
    }

    protected override void OnStarted()
    {
        if (AutoInject) Run(InjectWhenBound());
    }

    private IEnumerator<Wait> InjectWhenBound()
    {
        yield return Wait.Until(() => Node.Get<EntityView>() is { Entity.IsNone: false });
        InjectItems(Items);
    }
}
