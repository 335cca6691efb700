using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

/// <summary>Sends the messages of each <c>MessageChannel</c> through the sockets' library.</summary>
internal static class PeerChannels
{
    /// <summary>How many channels of the sockets' library are used: one for reliable messages, and one for large ones.</summary>
    public const byte Channels = 2;

    /// <summary>Milliseconds of silence after which either end takes the connection for lost.</summary>
    public const int SilenceUntilLost = 10_000;

    /// <summary>0: the library doesn't split messages, since it would keep any number of unfinished ones for anybody. <c>SendPieces</c> splits large ones instead.</summary>
    public const ushort MostFragments = 0;

    /// <summary><c>arrived</c>: called when the other end has acknowledged a reliable message. If the message was split, its last piece counts.</summary>
    public static void Send(this NetPeer peer, ReadOnlySpan<byte> message, MessageChannel channel, Action? arrived = null)
    {
        var number = channel == MessageChannel.Bulk ? (byte)1 : (byte)0;
        if (channel == MessageChannel.Quick) peer.Send(message, number, DeliveryMethod.Unreliable);
        else if (message.Length > peer.GetMaxSinglePacketSize(DeliveryMethod.ReliableOrdered)) SendPieces(peer, message, number, arrived);
        else SendWhole(peer, message, number, arrived);
    }

    /// <summary>Repeats lost packets after little more than a round trip, since a reliable message holds up all that follow it.</summary>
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
