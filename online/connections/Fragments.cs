using System.Runtime.InteropServices;

namespace Draskel.Online;

/// Puts the large messages of one line together again.
internal sealed class Fragments
{
    /// A small piece costs as much as this one.
    private const int SmallestPiece = 500;

    private readonly List<byte>[] _begun = [.. Enumerable.Range(0, PeerChannels.Channels).Select(static _ => new List<byte>())];
    private int _cost;

    /// The whole message, or nothing while there is more to come. False when more than `most` bytes wait for their end.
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

        // What was put together is still read, so the next message begins a list of its own.
        _begun[channel] = [];
        _cost = _begun.Sum(static other => other.Count);
        return true;
    }
}
