using System.Net;
using System.Net.Sockets;

namespace Draskel.Headless.Backend;

/// <summary>Leads each new connection to the next host that answers, as the address of a real group of hosts does.</summary>
internal sealed class LoadBalancer : IDisposable
{
    private readonly TcpListener _listener;
    private readonly int[] _ports;
    private int _next;

    public LoadBalancer(int[] ports)
    {
        _listener = new TcpListener(IPAddress.Loopback, 0);
        _ports = ports;
        _listener.Start(512);
        Address = new Uri($"ws://{_listener.LocalEndpoint}");
        _ = Serve();
    }

    public Uri Address { get; }

    public void Dispose() => _listener.Dispose();

    private async Task Serve()
    {
        try
        {
            while (true) _ = Lead(await _listener.AcceptTcpClientAsync());
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { }
    }

    private async Task Lead(TcpClient client)
    {
        using (client)
        {
            for (var tries = 0; tries < _ports.Length; tries++)
            {
                using var host = new TcpClient();
                try
                {
                    await host.ConnectAsync(IPAddress.Loopback, _ports[Interlocked.Increment(ref _next) % _ports.Length]);
                    client.NoDelay = host.NoDelay = true;
                    // Passes data on in both directions. When the client or the host closes its connection, the other one is closed, too.
                    await Task.WhenAny(client.GetStream().CopyToAsync(host.GetStream()), host.GetStream().CopyToAsync(client.GetStream()));
                    return;
                }
                catch (SocketException) { }
            }
        }
    }
}
