using System.Net;

namespace Draskel.Backend;

/// <summary>A network connection to this host, which <c>ConnectionLimits</c> has let in.</summary>
internal sealed class AcceptedConnection(IPAddress from, Action? sendAway = null)
{
    private volatile bool _isKnown;

    public IPAddress From => from;
    public IPAddress Network { get; } = Online.Subnet.Of(from);

    /// <summary>When the connection was let in, by the clock of <c>ConnectionLimits</c>.</summary>
    public long Since { get; set; }

    /// <summary>Whether the connection belongs to a player who has logged in, or to a relay that has shown its key. Other connections can be closed when new
    /// ones need their place.</summary>
    public bool IsKnown
    {
        get => _isKnown;
        set => _isKnown = value;
    }

    public void SendAway() => sendAway?.Invoke();
}
