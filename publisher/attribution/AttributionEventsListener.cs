namespace QZAttribution.Attribution;

/// <summary>Marks the node with the attribution services, so that other code finds them through <c>Instance</c>.</summary>
public sealed class AttributionEventsListener : Component
{
    static AttributionEventsListener? newest;

    /// <summary>Null until the services have started.</summary>
    public static AttributionEventsListener? Instance => newest.OrNone();

    protected override void OnCreated() => newest = this;
}
