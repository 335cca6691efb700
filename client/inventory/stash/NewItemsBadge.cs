namespace Draskel.Client;

/// <summary>Shows on the button to the stash how many new items the player hasn't looked at yet.</summary>
public sealed class NewItemsBadge : Component
{
    public NotificationDotController notification { get; } = new();

    protected override void OnCreated()
    {
        PlayerDataManager.OnNewItemsUpdated.Subscribe(this, Count);
        SaveManager.OnLoad.Subscribe(this, _ => Count());
    }

    protected override void OnStarted() => Count();

    void Count() => notification.notificationCount = PlayerDataManager.Instance!.Stash.newItems.Count;
}
