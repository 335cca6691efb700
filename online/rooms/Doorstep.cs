using System.Buffers.Binary;
using System.Net;
using System.Security.Cryptography;
using LiteNetLib;
using LiteNetLib.Layers;

namespace Draskel.Online;

/// The relay's end of all lines. It lets in greetings that prove who greets, and what their lines have sealed. Who asks is told the number of his
/// address, without which nobody can greet: whoever writes a foreign address on his packets never hears it. The relay keeps nothing for that,
/// however many ask.
internal sealed class Doorstep(Func<TimeSpan> now, Action<IPEndPoint, byte[]> answer) : PacketLayerBase(Seal.Size)
{
    /// A number is good in the period in which it was told, and in the next one. Lines are remembered for at least as long, or whoever has read one
    /// could play it again.
    private static readonly TimeSpan PeriodLength = TimeSpan.FromSeconds(10);

    private readonly byte[] _numbers = RandomNumberGenerator.GetBytes(32);

    /// By whence they come. Those of which nothing was heard in this period, nor in the last one, are forgotten.
    private Dictionary<IPEndPoint, Seal> _lines = [], _silent = [];
    private long _period;

    private long Period => now().Ticks / PeriodLength.Ticks;

    /// From the server, for all its relays. Empty: none answers for the players. None: it hasn't told yet, and nobody gets in.
    public string? Secret { get; set; }

    public override void ProcessInboundPacket(ref IPEndPoint from, ref byte[] data, ref int length)
    {
        length = Math.Max(length - Seal.Size, 0);
        if (length == 0) return;
        var seal = BinaryPrimitives.ReadUInt64LittleEndian(data.AsSpan(length));
        if (seal == Seal.None)
        {
            // No longer than the question, or others could be flooded from here.
            answer(from, BitConverter.GetBytes(NumberOf(from, Period)));
            length = 0;
        }
        else if (Find(from)?.Of(data.AsSpan(0, length), isToRelay: true) == seal) return;
        else length = TryGreet(from, data, length, seal) ? length + Seal.Size : 0;
    }

    public override void ProcessOutBoundPacket(ref IPEndPoint to, ref byte[] data, ref int offset, ref int length)
    {
        // A number goes to an address without a line.
        if (to is not NetPeer || Find(to) is not { } line) return;
        BinaryPrimitives.WriteUInt64LittleEndian(data.AsSpan(offset + length), line.Of(data.AsSpan(offset, length), isToRelay: false));
        length += Seal.Size;
    }

    /// Begins the line of somebody who has greeted. `rest`: what stands behind his greeting. False: that was a line before, and has ended.
    public bool TryOpen(IPEndPoint from, Hello hello, ReadOnlySpan<byte> rest)
    {
        if (rest.Length != Seal.Size || SecretOf(hello) is not { } secret) return false;
        _lines[from] = new Seal(secret, hello.Time, BinaryPrimitives.ReadUInt64LittleEndian(rest));
        return true;
    }

    public string? SecretOf(Hello hello) => Secret is { } relays ? Seal.SecretOf(hello.UserId, hello.Key, relays) : null;

    /// Puts his number in the place of the seal: it is needed again when the line begins.
    private bool TryGreet(IPEndPoint from, byte[] data, int length, ulong seal)
    {
        var packet = data.AsSpan(0, length);
        if (Hello.Find(packet) is not { } hello || SecretOf(hello) is not { } secret || hello.Time <= Find(from)?.Time) return false;
        for (var period = Period; period >= Period - 1; period--)
        {
            var number = NumberOf(from, period);
            if (new Seal(secret, hello.Time, number).Of(packet, isToRelay: true) != seal) continue;
            BinaryPrimitives.WriteUInt64LittleEndian(data.AsSpan(length), number);
            return true;
        }

        return false;
    }

    private Seal? Find(IPEndPoint address)
    {
        if (Period != _period) (_silent, _lines, _period) = (_lines, [], Period);
        if (_lines.TryGetValue(address, out var line) || !_silent.Remove(address, out line)) return line;
        return _lines[new(address.Address, address.Port)] = line;
    }

    private ulong NumberOf(IPEndPoint address, long period)
    {
        Span<byte> place = stackalloc byte[26];
        address.Address.TryWriteBytes(place, out var length);
        BinaryPrimitives.WriteUInt16LittleEndian(place[length..], (ushort)address.Port);
        BinaryPrimitives.WriteInt64LittleEndian(place[(length + 2)..], period);
        Span<byte> hash = stackalloc byte[HMACSHA256.HashSizeInBytes];
        HMACSHA256.HashData(_numbers, place[..(length + 10)], hash);
        return BinaryPrimitives.ReadUInt64LittleEndian(hash);
    }
}
