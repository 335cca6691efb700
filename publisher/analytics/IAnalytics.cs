namespace Draskel.Publisher;

/// Keeps what players do, so that the game can get better.
public interface IAnalytics
{
    /// Names this machine, not the player.
    string DeviceId { get; }

    void Track(string name, IReadOnlyDictionary<string, object>? properties = null);
    void Add(string property, double value);
    void Set(IReadOnlyDictionary<string, object> properties);

    /// Waits until everything so far is kept: the game may end now.
    void Flush();
}
