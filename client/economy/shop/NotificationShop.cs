namespace Draskel.Client;

/// <summary>Marks the shop's button when there are new offers, until the player buys something.</summary>
public sealed class NotificationShop : Component
{
    public NotificationDotController Notification { get; } = new() { ShowCount = false };

    protected override void OnCreated()
    {
        ShopManager.OnRefresh.Subscribe(this, () => Notification.NotificationCount = 1);
        ShopManager.OnItemBuy.Subscribe(this, (_, _) => Notification.NotificationCount = 0);
    }
}
