using System.Net;
using LiteNetLib;

namespace Draskel.Online;

/// The relay's end of one connection. It is also the address by which the sockets' library knows the connection: the client's, or a made-up one if another
/// connection from there has that already.
internal sealed class RelayConnection(IPEndPoint name, IPEndPoint client, Hello hello, string secret, PacketSeal seal, RateLimits? limits = null)
    : IPEndPoint(name.Address, name.Port)
{
    /// Where its packets come from and go to.
    public IPEndPoint Client => client;

    public Hello Hello => hello;

    /// The player has proven that he knows it.
    public string Secret => secret;

    public PacketSeal Seal => seal;

    /// Null: the client doesn't know its number yet. Then this object only serves to send it.
    public RateLimits? RateLimits => limits;

    /// What a game needs, but for moments. They show which connection has used up its network's `RateLimits`, and which hasn't.
    public TokenBucket Messages { get; } = new(most: 600, perSecond: 200);
    public TokenBucket Answers { get; } = new(most: 1 << 18, perSecond: 8000);

    public Acknowledgements Acknowledgements { get; } = new();

    public TimeSpan HeardAt { get; set; }

    /// It has sent more than greetings. Made-up addresses never do.
    public bool HasSpoken { get; set; }

    /// The player was in a room on it. It is known for longer, so that a machine that wakes from a long sleep learns that its connection has ended.
    public bool IsRemembered { get; set; }

    /// The player already had a place in a raid when the connection was opened.
    public bool HasPlace { get; init; }

    /// The connection as the sockets' library sees it. Null until the client has asked the library for one.
    public NetPeer? Peer { get; set; }

    public RelayMember? Member => Peer?.Tag as RelayMember;
}
