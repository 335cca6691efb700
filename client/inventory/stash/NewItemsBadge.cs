namespace Draskel.Client;

/// <summary>Shows on the button to the stash how many new items the player hasn't looked at yet.</summary>
public sealed class NewItemsBadge : Component
{
    public NotificationDotController Notification { get; } = new();

    protected override void OnCreated()
    {
        PlayerDataManager.OnNewItemsUpdated.Subscribe(this, Count);
        SaveManager.OnLoad.Subscribe(this, _ => Count());
    }

    protected override void OnStarted() => Count();

    private void Count() => Notification.NotificationCount = PlayerDataManager.Instance!.Stash.NewItems.Count;
}
