using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

/// How the lanes of a session travel through the sockets' library.
internal static class PeerChannels
{
    /// One for what is certain, one for what is large.
    public const byte Channels = 2;

    /// Milliseconds of silence after which either end takes the line for lost.
    public const int SilenceUntilLost = 10_000;

    /// None: the library would hold any number of unfinished messages for anybody. Large ones are cut up here.
    public const ushort MostFragments = 0;

    /// Arrived: called when the other end has all of a certain message.
    public static void Send(this NetPeer peer, ReadOnlySpan<byte> message, MessageChannel lane, Action? arrived = null)
    {
        var channel = lane == MessageChannel.Bulk ? (byte)1 : (byte)0;
        if (lane == MessageChannel.Quick) peer.Send(message, channel, DeliveryMethod.Unreliable);
        else if (message.Length > peer.GetMaxSinglePacketSize(DeliveryMethod.ReliableOrdered)) SendPieces(peer, message, channel, arrived);
        else SendWhole(peer, message, channel, arrived);
    }

    /// A packet that got lost comes again after little more than a round trip: whatever is certain holds up what follows.
    public static void ResendSoon(this NetPeer peer) => peer.ResendRttMultiplier = 1.2f;

    private static void SendPieces(NetPeer peer, ReadOnlySpan<byte> message, byte channel, Action? arrived)
    {
        Span<byte> piece = stackalloc byte[peer.GetMaxSinglePacketSize(DeliveryMethod.ReliableOrdered)];
        while (!message.IsEmpty)
        {
            var length = Math.Min(message.Length, piece.Length - 1);
            piece[0] = (byte)(length < message.Length ? RoomMessage.Piece : RoomMessage.LastPiece);
            message[..length].CopyTo(piece[1..]);
            message = message[length..];
            SendWhole(peer, piece[..(length + 1)], channel, message.IsEmpty ? arrived : null);
        }
    }

    private static void SendWhole(NetPeer peer, ReadOnlySpan<byte> packet, byte channel, Action? arrived)
    {
        if (arrived == null) peer.Send(packet, channel, DeliveryMethod.ReliableOrdered);
        else peer.SendWithDeliveryEvent(packet, channel, DeliveryMethod.ReliableOrdered, arrived);
    }
}
