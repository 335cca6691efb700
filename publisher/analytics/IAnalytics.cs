namespace Draskel.Publisher;

/// <summary>Records what players do, so that the game can be improved.</summary>
public interface IAnalytics
{
    /// <summary>Names this machine, not the player.</summary>
    string DeviceId { get; }

    /// <summary>Call it when the player begins to play, at the game's start or after a break. <c>projectKey</c>: the analytics project in which he is
    /// counted.</summary>
    void BeginSession(string projectKey);

    /// <summary>Call it when the player ends the game or takes a break. It also writes all events, since he may never come back.</summary>
    void EndSession();

    void Track(string name, IReadOnlyDictionary<string, object>? properties = null);
    void Add(string property, double value);
    void Set(IReadOnlyDictionary<string, object> properties);

    /// <summary>Waits until all events so far are written. After that, the game may end.</summary>
    void Flush();
}
