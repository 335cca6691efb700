using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

/// How the lanes of a session travel through the sockets' library.
internal static class Lanes
{
    /// One for what is certain, one for what is large.
    public const byte Channels = 2;

    /// Milliseconds of silence after which either end takes the line for lost.
    public const int LongestSilence = 10_000;

    /// None: the library would hold any number of unfinished messages for anybody. Large ones are cut up here.
    public const ushort MostFragments = 0;

    public static void Send(this NetPeer peer, ReadOnlySpan<byte> message, Lane lane)
    {
        var method = lane == Lane.Quick ? DeliveryMethod.Unreliable : DeliveryMethod.ReliableOrdered;
        var channel = lane == Lane.Bulk ? (byte)1 : (byte)0;
        if (lane != Lane.Quick && message.Length > peer.GetMaxSinglePacketSize(method)) SendPieces(peer, message, channel);
        else peer.Send(message, channel, method);
    }

    /// A packet that got lost comes again after little more than a round trip: whatever is certain holds up what follows.
    public static void ResendSoon(this NetPeer peer) => peer.ResendRttMultiplier = 1.2f;

    /// Packets that can't go out before others have arrived.
    public static int CountWaiting(this NetPeer peer) => Enumerable.Range(0, Channels).Sum(channel => peer.GetPacketsCountInReliableQueue((byte)channel, ordered: true));

    private static void SendPieces(NetPeer peer, ReadOnlySpan<byte> message, byte channel)
    {
        Span<byte> piece = stackalloc byte[peer.GetMaxSinglePacketSize(DeliveryMethod.ReliableOrdered)];
        while (!message.IsEmpty)
        {
            var length = Math.Min(message.Length, piece.Length - 1);
            piece[0] = (byte)(length < message.Length ? RoomMessage.Piece : RoomMessage.LastPiece);
            message[..length].CopyTo(piece[1..]);
            peer.Send(piece[..(length + 1)], channel, DeliveryMethod.ReliableOrdered);
            message = message[length..];
        }
    }
}
