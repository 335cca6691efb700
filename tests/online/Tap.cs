using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;

namespace Draskel.Online.Tests;

/// <summary>A place on the way between a player and the relay, where an attacker reads all that passes, and can change it and send packets from both addresses.</summary>
internal sealed class Tap(int relayPort) : IDisposable
{
    private readonly UdpClient _toPlayer = Open();
    private UdpClient _toRelay = Open();
    private IPEndPoint? _player;

    public int Port => ((IPEndPoint)_toPlayer.Client.LocalEndPoint!).Port;

    /// <summary>All packets that the player has sent.</summary>
    public List<byte[]> Read { get; } = [];

    /// <summary>What becomes of the player's packets.</summary>
    public Func<byte[], byte[]> Change { get; set; } = static packet => packet;

    /// <summary>How many more of the relay's packets get lost. Packets that bring a new <c>Number</c> always arrive.</summary>
    public int Losses { get; set; }

    /// <summary>The last number that the relay has sent to the player's address. The relay accepts a greeting from an address only with the number that it has
    /// sent there.</summary>
    public ulong? Number { get; private set; }

    public int RelayPort { get; set; } = relayPort;

    /// <summary>Sends from another port, as a router does when it has forgotten the connection.</summary>
    public void TakeNewAddress()
    {
        _toRelay.Dispose();
        _toRelay = Open();
    }

    public void WriteToRelay(byte[] packet) => _toRelay.Send(packet, new IPEndPoint(IPAddress.Loopback, RelayPort));

    public void WriteToPlayer(byte[] packet) => _toPlayer.Send(packet, _player!);

    public void Service()
    {
        while (_toPlayer.Available > 0)
        {
            Read.Add(_toPlayer.Receive(ref _player));
            WriteToRelay(Change(Read[^1]));
        }

        while (_toRelay.Available > 0)
        {
            IPEndPoint? from = null;
            var packet = _toRelay.Receive(ref from);
            var isNumber = packet.Length == 1 + sizeof(ulong) + PacketSeal.Size;
            if (isNumber) Number = BinaryPrimitives.ReadUInt64LittleEndian(packet.AsSpan(1));
            if (isNumber || Losses-- <= 0) WriteToPlayer(packet);
        }
    }

    public void Dispose()
    {
        _toPlayer.Dispose();
        _toRelay.Dispose();
    }

    private static UdpClient Open() => new(new IPEndPoint(IPAddress.Loopback, 0));
}
