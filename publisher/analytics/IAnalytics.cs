namespace Draskel.Publisher;

/// <summary>Records what players do, so that the game can be improved.</summary>
public interface IAnalytics
{
    /// <summary>Names this machine, not the player.</summary>
    string DeviceId { get; }

    /// <summary>The player begins to play, at the start or after a break. The key names the project for which he is counted.</summary>
    void BeginSession(string projectKey);

    /// <summary>The player has ended the game or takes a break. Also flushes, since he may never come back.</summary>
    void EndSession();

    void Track(string name, IReadOnlyDictionary<string, object>? properties = null);
    void Add(string property, double value);
    void Set(IReadOnlyDictionary<string, object> properties);

    /// <summary>Waits until all events so far are written: the game may end now.</summary>
    void Flush();
}
