namespace QZAttribution.Attribution;

/// <summary>Marks the node with the attribution services, so that other code finds them through <c>Instance</c>.</summary>
public sealed class AttributionEventsListener : Component
{
    private static AttributionEventsListener? _newest;

    /// <summary>Null until the services have started.</summary>
    public static AttributionEventsListener? Instance => _newest.OrNone();

    protected override void OnCreated() => _newest = this;
}
