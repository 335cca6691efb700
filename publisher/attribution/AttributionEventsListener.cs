namespace QZAttribution.Attribution;

/// Receives what the attribution service finds out, and passes it on.
public sealed class AttributionEventsListener : Component
{
    static AttributionEventsListener? newest;

    /// Null until the services have started.
    public static AttributionEventsListener? Instance => newest.OrNone();

    protected override void OnCreated() => newest = this;
}
