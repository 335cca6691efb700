using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Security.Authentication;
using System.Text.Json;
using System.Threading.Channels;

namespace Draskel.Online;

/// <summary>One connection to the server.</summary>
internal sealed class ServerConnection
{
    private static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(20);

    /// <summary>How long the game waits for answers when it asks several ports. Our server answers sooner, even while it starts, so a slower program is another
    /// one.</summary>
    private static readonly TimeSpan PatienceWithStrangers = TimeSpan.FromSeconds(10);

    /// <summary>How long one address of a host is tried, if there are others.</summary>
    private static readonly TimeSpan PatienceWithAddress = TimeSpan.FromSeconds(1);

    private static readonly TimeSpan TimeToSend = TimeSpan.FromSeconds(10);

    /// <summary>After how much silence the game asks whether the server is still there, and how long the answer may take. The pauses are short: a connection dies
    /// without a word when the player switches a VPN on or changes his network, and until the game notices it, nothing that he presses reaches his squad.</summary>
    private static readonly TimeSpan BetweenPings = TimeSpan.FromSeconds(5), TimeToAnswer = TimeSpan.FromSeconds(15);

    /// <summary>In bytes. Longer messages close the connection.</summary>
    private const int LargestMessage = 262144;

    private readonly ClientWebSocket _socket;
    private readonly Channel<byte[]> _out = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });

    private ServerConnection(ClientWebSocket socket, string? server)
    {
        (_socket, Server) = (socket, server);
        _ = SendAll();
    }

    /// <summary>Identifies the server. Null: it is an older server on this machine, which can't say which one it is.</summary>
    public string? Server { get; }

    /// <summary>Why the server has closed the connection. Null: the server hasn't closed it.</summary>
    public WebSocketCloseStatus? Reason { get; private set; }

    public bool IsOver { get; private set; }

    /// <summary>Connects to the server, and starts it if needed. Throws a <c>BackendUnreachableException</c> if there is none.</summary>
    public static async Task<ServerConnection> Open(BackendSettings settings, CancellationToken cancelled)
    {
        var addresses = settings.Addresses;

        // If no port is taken, this is the first game on the machine. It starts the server at once, without looking for one first, since starting takes
        // longest.
        var isFirst = settings.StartsServer && !IsAnyTaken([.. addresses.Select(static address => address.Port)]);
        var program = isFirst ? ServerProgram.Start(settings, addresses[0].Port) : null;
        var asked = program == null ? addresses : [addresses[0]];
        while (true)
        {
            // Reads the exit code before `Ask` looks for a server. This game's server may have ended because another game's server has just taken the port:
            // then `Ask` finds that other server.
            var findsNoRoom = program is { HasExited: true, ExitCode: ServerProgram.PortIsTaken };
            var (connection, free, problem) = await Ask(asked, settings, cancelled).ConfigureAwait(false);
            if (connection != null) return connection;
            if (free == null && asked.Length < addresses.Length)
            {
                // Another program has taken the port, perhaps another user's server. Now all ports are asked.
                asked = addresses;
                program = null;
                continue;
            }
            if (cancelled.IsCancellationRequested || !settings.StartsServer || free == null)
                throw new BackendUnreachableException($"No server answers at {settings.Address.Authority}.", problem);

            if (findsNoRoom && addresses.Length > 1)
            {
                addresses = [.. addresses.Where(address => address != free)];
                asked = addresses;
                program = null;
            }
            else
            {
                asked = [free];
                program = ServerProgram.Start(settings, free.Port) ?? program;
            }

            await Task.Delay(Pause, CancellationToken.None).ConfigureAwait(false);
        }
    }

    internal static bool IsAnyTaken(params int[] ports)
    {
        try
        {
            return IPGlobalProperties.GetIPGlobalProperties().GetActiveTcpListeners().Any(listener => ports.Contains(listener.Port));
        }
        catch (NetworkInformationException)
        {
            // Not every system lists its ports. True makes the caller ask each port.
            return true;
        }
    }

    /// <summary>Connects to the first address that answers. <c>Free</c>: the first one where nobody listens.</summary>
    private static async Task<(ServerConnection? Connection, Uri? Free, Exception? Problem)> Ask(Uri[] addresses, BackendSettings settings, CancellationToken cancelled)
    {
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(cancelled);
        if (addresses.Length > 1) patience.CancelAfter(PatienceWithStrangers);
        var attempts = Array.ConvertAll(addresses, address => TryConnect(address, settings, patience.Token));
        await foreach (var attempt in Task.WhenEach(attempts).ConfigureAwait(false))
            if (attempt.Result.Connection != null) await patience.CancelAsync().ConfigureAwait(false);

        var answers = Array.ConvertAll(attempts, static attempt => attempt.Result);
        var connection = Array.Find(answers, static answer => answer.Connection != null).Connection;
        foreach (var (other, _) in answers)
            if (other != connection) other?.Close();
        var free = Array.FindIndex(answers, static answer => IsRefused(answer.Problem));
        return (connection, free < 0 ? null : addresses[free], answers[0].Problem);
    }

    private static async Task<(ServerConnection? Connection, Exception? Problem)> TryConnect(Uri address, BackendSettings settings, CancellationToken cancelled)
    {
        var socket = new ClientWebSocket();
        socket.Options.KeepAliveInterval = BetweenPings;
        socket.Options.KeepAliveTimeout = TimeToAnswer;
        socket.Options.CollectHttpResponseDetails = true;
        var certificate = new ServerCertificate(takesAny: address.Scheme == "ws");
        if (address.Scheme != "ws" || !address.IsLoopback) address = new UriBuilder(address) { Scheme = "wss" }.Uri;

        // Redirects are off, so that nobody between game and server can send the player to another server. On this machine there is no proxy either: what a
        // game says to a local server must not leave the machine.
        using var way = new HttpMessageInvoker(new SocketsHttpHandler
        {
            AllowAutoRedirect = false, UseProxy = !address.IsLoopback, UseCookies = false, ConnectCallback = Reach,
            SslOptions = { RemoteCertificateValidationCallback = certificate.Check },
        });
        try
        {
            await socket.ConnectAsync(address, way, cancelled).ConfigureAwait(false);
            if (LocalServerOwner.Matches(Read(LocalServerOwner.Header), settings.PlayersFile))
                return (new ServerConnection(socket, certificate.Identify(Read(ServerProof.Header), address.Host)), null);
            socket.Dispose();
            return (null, new UnauthorizedAccessException("It is another user's."));
        }
        catch (Exception error) when (error is WebSocketException or OperationCanceledException or AuthenticationException)
        {
            socket.Dispose();
            return (null, certificate.IsRefused ? new AuthenticationException("It has no certificate that this machine trusts.") : error);
        }

        string Read(string header) => socket.HttpResponseHeaders?.GetValueOrDefault(header)?.FirstOrDefault() ?? "";
    }

    /// <summary>Tries the host's addresses in the system's order. Some of them may lead nowhere
    /// from here, and the system itself would wait for minutes at the first of those.</summary>
    private static async ValueTask<Stream> Reach(SocketsHttpConnectionContext way, CancellationToken cancelled)
    {
        var addresses = await Dns.GetHostAddressesAsync(way.DnsEndPoint.Host, cancelled).ConfigureAwait(false);
        for (var i = 0; ; i++)
        {
            using var patience = CancellationTokenSource.CreateLinkedTokenSource(cancelled);
            var isLast = i == addresses.Length - 1;
            var socket = new Socket(addresses[i].AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
            if (!isLast) patience.CancelAfter(PatienceWithAddress);
            try
            {
                await socket.ConnectAsync(addresses[i], way.DnsEndPoint.Port, patience.Token).ConfigureAwait(false);
                return new NetworkStream(socket, ownsSocket: true);
            }
            catch (Exception error) when (error is SocketException or OperationCanceledException)
            {
                socket.Dispose();
                if (isLast || cancelled.IsCancellationRequested) throw;
            }
        }
    }

    /// <summary>Messages are sent in the order of the calls.</summary>
    public void Send(byte[] message) => _out.Writer.TryWrite(message);

    /// <summary>Passes on all messages until the connection ends. A message that can't be read ends the connection.</summary>
    public async Task Listen(Action<ReadOnlyMemory<byte>> hear)
    {
        var buffer = new byte[1024];
        try
        {
            while (true)
            {
                var length = 0;
                ValueWebSocketReceiveResult part;
                do
                {
                    if (length == LargestMessage) return;
                    if (length == buffer.Length) Array.Resize(ref buffer, Math.Min(length * 2, LargestMessage));
                    part = await _socket.ReceiveAsync(buffer.AsMemory(length), CancellationToken.None).ConfigureAwait(false);
                    length += part.Count;
                }
                while (!part.EndOfMessage);
                if (part.MessageType == WebSocketMessageType.Close)
                {
                    Reason = _socket.CloseStatus;
                    return;
                }

                hear(buffer.AsMemory(0, length));
            }
        }
        catch (Exception error) when (IsEnd(error)) { }
        finally
        {
            IsOver = true;
            Close();
        }
    }

    /// <summary>Closes the connection after all messages in the queue were sent.</summary>
    public void Close() => _out.Writer.TryComplete();

    private async Task SendAll()
    {
        try
        {
            await foreach (var message in _out.Reader.ReadAllAsync().ConfigureAwait(false))
            {
                using var patience = new CancellationTokenSource(TimeToSend);
                await _socket.SendAsync(message, WebSocketMessageType.Text, true, patience.Token).ConfigureAwait(false);
            }

            using var farewell = new CancellationTokenSource(TimeSpan.FromSeconds(1));
            await _socket.CloseAsync(WebSocketCloseStatus.NormalClosure, null, farewell.Token).ConfigureAwait(false);
        }
        catch (Exception error) when (IsEnd(error)) { }
        finally
        {
            _socket.Dispose();
        }
    }

    private static bool IsRefused(Exception? error) =>
        error != null && (error is SocketException { SocketErrorCode: SocketError.ConnectionRefused } || IsRefused(error.InnerException));

    private static bool IsEnd(Exception error) =>
        error is WebSocketException or OperationCanceledException or IOException or ObjectDisposedException or InvalidOperationException or
            JsonException or KeyNotFoundException or FormatException;
}
