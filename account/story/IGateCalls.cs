namespace Draskel.Accounts;

/// The gates of the map on which the player is. Designers' data calls them with "Gates." in front.
public interface IGateCalls
{
    /// True: closes all gates. False: opens them.
    void ActivateCollider(bool activate);

    /// Opens one gate.
    void Open([GateName] string gate);
}
