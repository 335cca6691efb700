using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

/// How the lanes of a session travel through the sockets' library.
internal static class Lanes
{
    /// One for what is certain, one for what is large.
    public const byte Channels = 2;

    /// The largest frame of a raid is far below, packed.
    public const ushort MostFragments = 16384;

    public static void Send(this NetPeer peer, ReadOnlySpan<byte> message, Lane lane)
    {
        var method = lane == Lane.Quick ? DeliveryMethod.Unreliable : DeliveryMethod.ReliableOrdered;
        peer.Send(message, lane == Lane.Bulk ? (byte)1 : (byte)0, method);
    }

    /// A packet that got lost comes again after little more than a round trip: whatever is certain holds up what follows.
    public static void ResendSoon(this NetPeer peer) => peer.ResendRttMultiplier = 1.2f;
}
