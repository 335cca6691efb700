using System.Net;

namespace Draskel.Backend;

/// Somebody's line through the entrance.
internal sealed class AcceptedConnection(IPAddress from, Action? sendAway = null)
{
    private volatile bool _isKnown;

    public IPAddress From => from;
    public IPAddress Network { get; } = Online.Subnet.Of(from);

    /// When he came in, by the entrance's clock.
    public long Since { get; set; }

    /// He has said who he is, and hasn't come again over another line since. Others go when somebody needs their place.
    public bool IsKnown
    {
        get => _isKnown;
        set => _isKnown = value;
    }

    public void SendAway() => sendAway?.Invoke();
}
