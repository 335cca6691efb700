using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Draskel.Online;

namespace Draskel.Headless.Backend;

/// <summary>The server as a program of its own, which can be killed and started again. Only this machine reaches it.</summary>
internal sealed class ServerProcess(string database, params string[] options) : IDisposable
{
    /// <summary>How long the server may take to start. The time is long because a busy machine starts programs slowly.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(10);

    private readonly int _port = FreePort(SocketType.Stream, ProtocolType.Tcp);

    private Process _process = new();

    public int RelayPort { get; } = FreePort(SocketType.Dgram, ProtocolType.Udp);

    public Uri Address => new($"ws://127.0.0.1:{_port}");

    /// <summary>How many bytes of memory the server uses.</summary>
    public long Memory
    {
        get
        {
            _process.Refresh();
            return _process.WorkingSet64;
        }
    }

    /// <summary>Starts the server, and returns when it accepts connections. The server ends by itself after two minutes without any player.</summary>
    public void Start(int cores = 0)
    {
        _process = Process.Start(new ProcessStartInfo(BackendSettings.ProgramBeside,
            ["--port", $"{_port}", "--relay", $"{RelayPort}", "--database", database, "--quit", "120", .. options])
        {
            RedirectStandardOutput = true,
        })!;
        _process.OutputDataReceived += (_, line) => Console.Error.Write(line.Data is { } text ? $"{text}\n" : "");
        _process.BeginOutputReadLine();
        if (cores > 0 && (OperatingSystem.IsLinux() || OperatingSystem.IsWindows())) _process.ProcessorAffinity = (1 << cores) - 1;
        for (var clock = Stopwatch.StartNew(); !IsOpen(); Thread.Sleep(5))
        {
            if (_process.HasExited || clock.Elapsed > Patience) throw new IOException($"The server didn't start at port {_port}.");
        }
    }

    /// <summary>Returns when a player can log in.</summary>
    public async Task Answer()
    {
        for (; ; await Task.Delay(100))
        {
            using var connection = new RawConnection(Address, patience: 20);
            try
            {
                if (await connection.Ask("Login", new { DeviceId = $"watcher of {_port}", Create = true, BackendProtocol.Game, BackendProtocol.Protocol }) == 0) return;
            }
            catch (OperationCanceledException) { }    // the machine is too busy to start it any faster
        }
    }

    /// <summary>Ends the server as a power cut would: it can't save anything first.</summary>
    public void Kill()
    {
        _process.Kill();
        _process.WaitForExit();
        _process.Dispose();
    }

    public void Dispose()
    {
        try { Kill(); }
        catch (InvalidOperationException) { }    // it wasn't running
    }

    /// <summary>A port that is free now. It isn't a fixed one, since several trials may run at once.</summary>
    private static int FreePort(SocketType type, ProtocolType protocol)
    {
        using var socket = new Socket(AddressFamily.InterNetwork, type, protocol);
        socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        return ((IPEndPoint)socket.LocalEndPoint!).Port;
    }

    private bool IsOpen()
    {
        try
        {
            using var client = new TcpClient("127.0.0.1", _port);
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }
}
