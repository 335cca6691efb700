using System.Net;
using System.Net.Sockets;

namespace Draskel.Client.Tests;

/// <summary>Passes packets between the client and the relay, unless it is pulled out.</summary>
internal sealed class Cable(int relay) : IDisposable
{
    private readonly UdpClient _near = new(new IPEndPoint(IPAddress.Loopback, 0));
    private readonly Dictionary<IPEndPoint, UdpClient> _far = [];
    private readonly Queue<(double Due, Action Pass)> _underWay = [];

    public int Port => ((IPEndPoint)_near.Client.LocalEndPoint!).Port;
    public bool IsOut { get; set; }

    /// <summary>Seconds that a packet takes for one way.</summary>
    public double Delay { get; set; }
    public int Relay { get; set; } = relay;

    public void Dispose()
    {
        _near.Dispose();
        foreach (var socket in _far.Values) socket.Dispose();
    }

    public void Carry()
    {
        Carry(_near, (from, packet) => Beyond(from).Send(packet, new IPEndPoint(IPAddress.Loopback, Relay)));
        foreach (var (client, socket) in _far) Carry(socket, (_, packet) => _near.Send(packet, client));
        while (_underWay.TryPeek(out var next) && next.Due <= Clock.SinceStart) _underWay.Dequeue().Pass();
    }

    /// <summary>The socket by which the relay knows this client: each client has its own address there.</summary>
    private UdpClient Beyond(IPEndPoint client) =>
        _far.TryGetValue(client, out var known) ? known : _far[client] = new(new IPEndPoint(IPAddress.Loopback, 0));

    private void Carry(UdpClient from, Action<IPEndPoint, byte[]> pass)
    {
        while (from.Available > 0)
        {
            IPEndPoint? sender = null;
            var packet = from.Receive(ref sender);
            if (!IsOut) _underWay.Enqueue((Clock.SinceStart + Delay, () => pass(sender, packet)));
        }
    }
}
