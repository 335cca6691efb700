using System.Net;
using LiteNetLib;

namespace Draskel.Online;

/// <summary>The relay's end of one connection. This object is also the address by which the sockets' library knows the connection. That is usually the client's
/// own address. If another connection from there has it already, this one gets a made-up address.</summary>
internal sealed class RelayConnection(IPEndPoint name, IPEndPoint client, Hello hello, string secret, PacketSeal seal, RateLimits? limits = null)
    : IPEndPoint(name.Address, name.Port)
{
    /// <summary>The client's own address: its packets come from there, and the relay's packets to it go there.</summary>
    public IPEndPoint Client => client;

    public Hello Hello => hello;

    /// <summary>The player's secret. Unless <c>RateLimits</c> is null, he has proven that he knows it.</summary>
    public string Secret => secret;

    public PacketSeal Seal => seal;

    /// <summary>Null: the client doesn't know the number of its address yet. Then this object only serves to send the number.</summary>
    public RateLimits? RateLimits => limits;

    /// <summary>Limits that a game only exceeds for moments. They show which connections of a network have used up its <c>RateLimits</c>: the others may still
    /// use the network's reserve.</summary>
    public TokenBucket Messages { get; } = new(most: 600, perSecond: 200);
    public TokenBucket Answers { get; } = new(most: 1 << 18, perSecond: 8000);

    public AcknowledgementWatchdog Acknowledgements { get; } = new();

    public TimeSpan HeardAt { get; set; }

    /// <summary>Whether the client has sent more than greetings. A client with a forged address never has.</summary>
    public bool HasSpoken { get; set; }

    /// <summary>Whether the player was in a room on this connection. Then it stays known for longer, so that a machine that wakes from a long sleep learns that
    /// its connection has ended.</summary>
    public bool IsRemembered { get; set; }

    /// <summary>The player already had a place in a raid when the connection was opened.</summary>
    public bool HasPlace { get; init; }

    /// <summary>The connection as the sockets' library sees it. Null: the client hasn't asked the library for one yet, or the relay has ended it.</summary>
    public NetPeer? Peer { get; set; }

    public RelayMember? Member => Peer?.Tag as RelayMember;
}
