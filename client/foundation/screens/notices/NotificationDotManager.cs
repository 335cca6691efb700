namespace Draskel.Client;

/// <summary>Starts the badges of a scene.</summary>
public sealed class NotificationDotManager : Component
{
    static NotificationDotManager? newest;
    List<NotificationDotController> _notificationDots = [];

    public static NotificationDotManager? Instance => newest.OrNone();

    public List<NotificationDotController> notificationDots
    {
        get => _notificationDots.FindAll(static dot => dot.Alive());
        set => _notificationDots = value;
    }

    /// <summary>Finds the badges in all loaded scenes.</summary>
    public void Fetch() => _notificationDots = [.. Scenes.FindAll<NotificationDotController>(inactive: true)];

    protected override void OnCreated()
    {
        newest = this;
        foreach (var dot in notificationDots) dot.Initialize();
    }
}
