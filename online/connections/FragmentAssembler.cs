using System.Runtime.InteropServices;

namespace Draskel.Online;

/// <summary>Joins the pieces of one connection's large messages.</summary>
internal sealed class FragmentAssembler
{
    /// <summary>How many bytes a piece counts for at least. Many small ones cost more than their bytes.</summary>
    private const int SmallestPiece = 500;

    private readonly List<byte>[] _begun = [.. Enumerable.Range(0, PeerChannels.Channels).Select(static _ => new List<byte>())];
    private int _cost;

    /// <summary>Replaces the last piece of a message by the whole message, and any other piece by nothing. False: more than <c>most</c> bytes wait for the rest
    /// of their messages.</summary>
    public bool TryJoin(ref ReadOnlySpan<byte> message, byte channel, int most)
    {
        if (message.IsEmpty || (RoomMessage)message[0] is not (RoomMessage.Piece or RoomMessage.LastPiece)) return true;
        _cost += Math.Max(message.Length, SmallestPiece);
        if (_cost > most) return false;

        var begun = _begun[channel];
        begun.AddRange(message[1..]);
        var isWhole = (RoomMessage)message[0] == RoomMessage.LastPiece;
        message = isWhole ? CollectionsMarshal.AsSpan(begun) : default;
        if (!isWhole) return true;

        // `message` still points into the old list, so the next message gets a new one.
        _begun[channel] = [];
        _cost = _begun.Sum(static other => other.Count);
        return true;
    }
}
