namespace Draskel.Accounts;

/// All gates of the map on which the player is. Content calls them "Gates".
public interface IGateCalls
{
    /// True: nobody gets through.
    void ActivateCollider(bool activate);

    /// One of them.
    void Open([GateName] string gate);
}
