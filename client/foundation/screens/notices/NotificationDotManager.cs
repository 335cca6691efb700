namespace Draskel.Client;

/// <summary>Holds a list of badges, and initialises those that are in the list when the manager is created. The game creates no such manager: there, the code
/// that builds a badge also initialises it.</summary>
public sealed class NotificationDotManager : Component
{
    private static NotificationDotManager? _newest;
    private List<NotificationDotController> _notificationDots = [];

    public static NotificationDotManager? Instance => _newest.OrNone();

    public List<NotificationDotController> NotificationDots
    {
        get => _notificationDots.FindAll(static dot => dot.Alive());
        set => _notificationDots = value;
    }

    /// <summary>Finds the badges in all loaded scenes.</summary>
    public void Fetch() => _notificationDots = [.. Scenes.FindAll<NotificationDotController>(inactive: true)];

    protected override void OnCreated()
    {
        _newest = this;
        foreach (var dot in NotificationDots) dot.Initialize();
    }
}
