using System.Buffers.Binary;
using System.Net;
using System.Security.Cryptography;
using LiteNetLib.Layers;

namespace Draskel.Online;

/// The relay's end of all lines: it lets in what they have sealed, and greetings that open one. A client greets until it hears something under its
/// line's seal. A greeting opens a line if it is sealed with the number of the client's address; any other is answered with that number, which whoever
/// writes a foreign address on his packets never hears. The relay keeps nothing for that, however many ask.
///
/// Whoever reads along does hear it, and may greet from that address as himself. So an address can have several lines, and none disturbs another.
internal sealed class Doorstep(Func<TimeSpan> now, Action<IPEndPoint, byte[]> answer) : PacketLayerBase(Seal.Size)
{
    /// A number is good in the period in which it was told, and in the next one.
    private static readonly TimeSpan PeriodLength = TimeSpan.FromSeconds(10);

    private readonly UInt128 _numbers = BinaryPrimitives.ReadUInt128LittleEndian(RandomNumberGenerator.GetBytes(16));
    private readonly Dictionary<IPEndPoint, RelayLine> _lines = [];

    /// Each packet names its line, or whoever opens many at one address would have every packet from there compared with all of them.
    private readonly Dictionary<(IPEndPoint Client, uint Name), RelayLine> _byClient = [];

    private TimeSpan _lastLook;

    /// From the server, for all its relays. Empty: none answers for the players. None: it hasn't told yet, and nobody gets in.
    public string? Secret { get; set; }

    /// `name`: by which the sockets' library knows it.
    public RelayLine? Find(IPEndPoint name) => _lines.GetValueOrDefault(name);

    /// For those that nothing but greetings has come from. Others are forgotten when it is time.
    public void Forget(RelayLine line)
    {
        _lines.Remove(line);
        _byClient.Remove((line.Client, line.Seal.Name));
    }

    public override void ProcessInboundPacket(ref IPEndPoint from, ref byte[] data, ref int length)
    {
        var packet = data.AsSpan(0, length);
        length = 0;
        if (packet.Length <= Seal.Size || (Find(from, packet) ?? Greet(from, packet)) is not { } line || !line.Seal.TryTake(packet)) return;
        line.HeardAt = now();
        length = packet.Length - Seal.Size;

        // Usually the library has found its own end of the line already.
        if (!line.Equals(from)) from = line;
    }

    public override void ProcessOutBoundPacket(ref IPEndPoint to, ref byte[] data, ref int offset, ref int length)
    {
        if ((to as RelayLine ?? Find(to)) is not { } line) return;
        length += Seal.Size;
        line.Seal.Close(data.AsSpan(offset, length));
        if (!line.Client.Equals(to)) to = line.Client;
    }

    private RelayLine? Find(IPEndPoint client, ReadOnlySpan<byte> packet) =>
        _byClient.TryGetValue((client, Seal.NameOn(packet)), out var line) && line.Seal.Fits(packet) ? line : null;

    /// None for whoever has yet to hear his number.
    private RelayLine? Greet(IPEndPoint from, ReadOnlySpan<byte> packet)
    {
        if (Hello.Find(packet[..^Seal.Size]) is not { } hello || Secret is not { } relays) return null;
        var (client, secret) = (new IPEndPoint(from.Address, from.Port), Seal.SecretOf(hello.UserId, hello.Key, relays));
        var period = now().Ticks / PeriodLength.Ticks;
        foreach (var number in (ReadOnlySpan<ulong>)[NumberOf(client, period), NumberOf(client, period - 1)])
        {
            var seal = new Seal(secret, hello.Line, number, isRelay: true);
            if (seal.Fits(packet)) return Open(client, hello, secret, seal);
        }

        // Shorter than the question, or others could be flooded from here.
        answer(new RelayLine(client, client, hello, secret, new Seal(secret, hello.Line, Caller.NoNumber, isRelay: true)), BitConverter.GetBytes(NumberOf(client, period)));
        return null;
    }

    private RelayLine? Open(IPEndPoint client, Hello hello, string secret, Seal seal)
    {
        ForgetSilent();

        // A made-up address that nobody has.
        var name = _lines.ContainsKey(client) ? new IPEndPoint(new IPAddress(RandomNumberGenerator.GetBytes(16)), 0) : client;
        var line = new RelayLine(name, client, hello, secret, seal);
        return _byClient.TryAdd((client, seal.Name), line) ? _lines[line] = line : null;
    }

    /// Not while their numbers are still good: whoever has read a line could play it again.
    private void ForgetSilent()
    {
        var time = now();
        if (time - _lastLook < TimeSpan.FromSeconds(1)) return;
        _lastLook = time;
        foreach (var line in _lines.Values)
        {
            if (line.WasInRoom ? time - line.HeardAt > ReconnectInformation.Lifetime : IsSilent(line)) Forget(line);
        }
    }

    private bool IsSilent(RelayLine line) => now() - line.HeardAt > 2 * PeriodLength;

    private ulong NumberOf(IPEndPoint address, long period)
    {
        Span<byte> place = stackalloc byte[26];
        address.Address.TryWriteBytes(place, out var length);
        BinaryPrimitives.WriteUInt16LittleEndian(place[length..], (ushort)address.Port);
        BinaryPrimitives.WriteInt64LittleEndian(place[(length + 2)..], period);
        return SipHash.Of(_numbers, place[..(length + 10)]);
    }
}
