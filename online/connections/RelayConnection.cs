using System.Net;
using LiteNetLib;

namespace Draskel.Online;

/// The relay's end of one line. As an address it is the one by which the sockets' library knows the line: that of the client, unless somebody else has
/// greeted from there.
internal sealed class RelayConnection(IPEndPoint name, IPEndPoint client, Hello hello, string secret, PacketSeal seal, RateLimits? budget = null) : IPEndPoint(name.Address, name.Port)
{
    /// Where its packets come from and go to.
    public IPEndPoint Client => client;

    public Hello Hello => hello;

    /// He has proven that he knows it.
    public string Secret => secret;

    public PacketSeal Seal => seal;

    /// None while he has yet to hear his number.
    public RateLimits? RateLimits => budget;

    /// A game needs no more, but for moments. They say who has used up its network's `RateLimits`, and who hasn't.
    public TokenBucket Messages { get; } = new(most: 600, perSecond: 200);
    public TokenBucket Answers { get; } = new(most: 1 << 18, perSecond: 8000);

    public Acknowledgements Acknowledgements { get; } = new();

    public TimeSpan HeardAt { get; set; }

    /// More than its greeting. Addresses that somebody has made up never do.
    public bool HasSpoken { get; set; }

    /// Whoever was in a room and comes out of a long sleep hears that his line has ended.
    public bool IsRemembered { get; set; }

    /// He had a place in a raid when it opened.
    public bool HasPlace { get; init; }

    /// The library's own end. None before it has asked for a connection.
    public NetPeer? Peer { get; set; }

    public RelayMember? Member => Peer?.Tag as RelayMember;
}
