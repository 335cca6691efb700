using System.Net;

namespace Draskel.Online;

/// The relay's end of one line. As an address it is the one by which the sockets' library knows the line: that of the client, unless somebody else has
/// greeted from there.
internal sealed class RelayLine(IPEndPoint name, IPEndPoint client, Hello hello, string secret, Seal seal) : IPEndPoint(name.Address, name.Port)
{
    /// Where its packets come from and go to.
    public IPEndPoint Client => client;

    public Hello Hello => hello;

    /// He has proven that he knows it.
    public string Secret => secret;

    public Seal Seal => seal;

    public TimeSpan HeardAt { get; set; }

    /// Whoever was in a room and comes out of a long sleep hears that his line has ended.
    public bool WasInRoom { get; set; }
}
