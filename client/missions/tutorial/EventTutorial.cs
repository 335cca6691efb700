namespace Draskel.Client;

/// Tells that a new player has come so far.
public sealed class EventTutorial : Component
{
    public required string ID { get; init; }

    public void SendAnalyticsEvent() => Tracking.TrackEvent(ID);
}
