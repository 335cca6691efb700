using System.Net;
using System.Net.Sockets;

namespace Draskel.Client.Tests;

/// <summary>Passes packets between the client and the relay, unless it is pulled out.</summary>
sealed class Cable(int relay) : IDisposable
{
    readonly UdpClient near = new(new IPEndPoint(IPAddress.Loopback, 0));
    readonly Dictionary<IPEndPoint, UdpClient> far = [];

    public int Port => ((IPEndPoint)near.Client.LocalEndPoint!).Port;
    public bool IsOut { get; set; }
    public int Relay { get; set; } = relay;

    public void Dispose()
    {
        near.Dispose();
        foreach (var socket in far.Values) socket.Dispose();
    }

    public void Carry()
    {
        Carry(near, (from, packet) => Beyond(from).Send(packet, new IPEndPoint(IPAddress.Loopback, Relay)));
        foreach (var (client, socket) in far) Carry(socket, (_, packet) => near.Send(packet, client));
    }

    /// <summary>The socket by which the relay knows this client: each client has its own address there.</summary>
    UdpClient Beyond(IPEndPoint client) =>
        far.TryGetValue(client, out var known) ? known : far[client] = new(new IPEndPoint(IPAddress.Loopback, 0));

    void Carry(UdpClient from, Action<IPEndPoint, byte[]> pass)
    {
        while (from.Available > 0)
        {
            IPEndPoint? sender = null;
            var packet = from.Receive(ref sender);
            if (!IsOut) pass(sender, packet);
        }
    }
}
