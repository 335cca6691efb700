namespace Draskel.Client;

/// <summary>Marks the shop's button when there are new offers, until the player buys something.</summary>
public sealed class NotificationShop : Component
{
    public NotificationDotController notification { get; } = new() { showCount = false };

    protected override void OnCreated()
    {
        ShopManager.OnRefresh.Subscribe(this, () => notification.notificationCount = 1);
        ShopManager.OnItemBuy.Subscribe(this, (_, _) => notification.notificationCount = 0);
    }
}
