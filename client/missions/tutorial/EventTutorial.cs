namespace Draskel.Client;

/// Tracks that a new player has come this far.
public sealed class EventTutorial : Component
{
    public required string ID { get; init; }

    public void SendAnalyticsEvent() => Tracking.TrackEvent(ID);
}
