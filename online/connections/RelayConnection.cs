using System.Net;
using LiteNetLib;

namespace Draskel.Online;

/// <summary>The relay's end of one connection. It is also the address by which the sockets' library knows the connection: the client's, or a made-up one if another
/// connection from there has that already.</summary>
internal sealed class RelayConnection(IPEndPoint name, IPEndPoint client, Hello hello, string secret, PacketSeal seal, RateLimits? limits = null)
    : IPEndPoint(name.Address, name.Port)
{
    /// <summary>Where its packets come from and go to.</summary>
    public IPEndPoint Client => client;

    public Hello Hello => hello;

    /// <summary>The player has proven that he knows it.</summary>
    public string Secret => secret;

    public PacketSeal Seal => seal;

    /// <summary>Null: the client doesn't know its number yet. Then this object only serves to send it.</summary>
    public RateLimits? RateLimits => limits;

    /// <summary>What a game needs, but for moments. They show which connection has used up its network's <c>RateLimits</c>, and which hasn't.</summary>
    public TokenBucket Messages { get; } = new(most: 600, perSecond: 200);
    public TokenBucket Answers { get; } = new(most: 1 << 18, perSecond: 8000);

    public Acknowledgements Acknowledgements { get; } = new();

    public TimeSpan HeardAt { get; set; }

    /// <summary>It has sent more than greetings. Made-up addresses never do.</summary>
    public bool HasSpoken { get; set; }

    /// <summary>The player was in a room on it. It is known for longer, so that a machine that wakes from a long sleep learns that its connection has ended.</summary>
    public bool IsRemembered { get; set; }

    /// <summary>The player already had a place in a raid when the connection was opened.</summary>
    public bool HasPlace { get; init; }

    /// <summary>The connection as the sockets' library sees it. Null until the client has asked the library for one.</summary>
    public NetPeer? Peer { get; set; }

    public RelayMember? Member => Peer?.Tag as RelayMember;
}
