namespace Draskel.Publisher;

/// Records what players do, so that the game can be improved.
public interface IAnalytics
{
    /// Names this machine, not the player.
    string DeviceId { get; }

    /// The player begins to play, at the start or after a break. The key names the project for which he is counted.
    void BeginSession(string projectKey);

    /// The player has ended the game or takes a break. Also flushes, since he may never come back.
    void EndSession();

    void Track(string name, IReadOnlyDictionary<string, object>? properties = null);
    void Add(string property, double value);
    void Set(IReadOnlyDictionary<string, object> properties);

    /// Waits until all events so far are written: the game may end now.
    void Flush();
}
