using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

/// <summary>Reliable messages to one member on one channel. The sockets' library keeps all that it was given until ten seconds after a connection has ended. So it only
/// gets as much as keeps the connection busy. The rest waits here, and is freed with the member.</summary>
internal sealed class Outbox(NetPeer peer, MessageChannel channel, AcknowledgementWatchdog acknowledgements)
{
    private const int MostUnderWay = 128 << 10;

    /// <summary>How many bytes of memory a message takes in addition to its content, until it has arrived.</summary>
    private const int Envelope = 100;

    private readonly Queue<byte[]> _waiting = new();
    private int _underWay;

    /// <summary>How many bytes haven't been acknowledged yet. They grow if a client talks but never acknowledges anything.</summary>
    public int Bytes { get; private set; }

    public void Send(ReadOnlySpan<byte> message)
    {
        Bytes += message.Length + Envelope;
        if (_underWay < MostUnderWay) HandOver(message);
        else _waiting.Enqueue(message.ToArray());
    }

    public void Clear() => _waiting.Clear();

    private void HandOver(ReadOnlySpan<byte> message)
    {
        var cost = message.Length + Envelope;
        _underWay += cost;
        acknowledgements.Expect();
        peer.Send(message, channel, arrived: () => Arrive(cost));
    }

    private void Arrive(int cost)
    {
        Bytes -= cost;
        _underWay -= cost;
        acknowledgements.Take();
        while (_underWay < MostUnderWay && _waiting.TryDequeue(out var next)) HandOver(next);
    }
}
