namespace QZAttribution.Attribution;

/// <summary>Receives what the attribution service finds out, and passes it on.</summary>
public sealed class AttributionEventsListener : Component
{
    static AttributionEventsListener? newest;

    /// <summary>Null until the services have started.</summary>
    public static AttributionEventsListener? Instance => newest.OrNone();

    protected override void OnCreated() => newest = this;
}
