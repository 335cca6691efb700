namespace Draskel.Publisher;

/// Keeps what players do, so that the game can get better.
public interface IAnalytics
{
    /// Names this machine, not the player.
    string DeviceId { get; }

    /// The player is there, at the start or after a break. The key names the project that counts him.
    void BeginSession(string projectKey);

    /// Also flushes: he may never come back.
    void EndSession();

    void Track(string name, IReadOnlyDictionary<string, object>? properties = null);
    void Add(string property, double value);
    void Set(IReadOnlyDictionary<string, object> properties);

    /// Waits until everything so far is kept: the game may end now.
    void Flush();
}
