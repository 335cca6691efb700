namespace Draskel.Client;

/// <summary>Tracks how far a new player has come in the lessons. <c>Id</c> names the point that he has reached.</summary>
public sealed class EventTutorial : Component
{
    public required string Id { get; init; }

    public void SendAnalyticsEvent() => Tracking.TrackEvent(Id);
}
