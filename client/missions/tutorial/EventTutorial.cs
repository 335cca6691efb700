namespace Draskel.Client;

/// <summary>Tracks that a new player has come this far.</summary>
public sealed class EventTutorial : Component
{
    public required string ID { get; init; }

    public void SendAnalyticsEvent() => Tracking.TrackEvent(ID);
}
