namespace Draskel.Accounts;

/// <summary>The gates of the map on which the player is. Designers' data calls them with "Gates." in front.</summary>
public interface IGateCalls
{
    /// <summary>True: closes all gates. False: opens them.</summary>
    void ActivateCollider(bool activate);

    /// <summary>Opens one gate.</summary>
    void Open([GateName] string gate);
}
