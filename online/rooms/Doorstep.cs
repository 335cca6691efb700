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

    private static readonly TimeSpan NumbersLast = 2 * PeriodLength;

    private readonly UInt128 _numbers = BinaryPrimitives.ReadUInt128LittleEndian(RandomNumberGenerator.GetBytes(16));
    private readonly Dictionary<IPEndPoint, RelayLine> _lines = [];

    /// Each packet names its line, or whoever opens many at one address would have every packet from there compared with all of them.
    private readonly Dictionary<(IPEndPoint Client, uint Name), RelayLine> _byClient = [];

    /// By their players' secrets.
    private readonly Dictionary<string, Budget> _budgets = [];

    /// When it is time to see whether somebody still speaks.
    private readonly PriorityQueue<RelayLine, TimeSpan> _looks = new();
    private readonly List<RelayLine> _ended = [];

    /// From the server, for all its relays. Empty: none answers for the players. None: it hasn't told yet, and nobody gets in.
    public string? Secret { get; set; }

    /// Whether a player has a place in a raid, by his id and secret. He gets in even when many others wait behind his address.
    public Func<string, string, bool> HasPlace { get; init; } = static (_, _) => false;

    /// Whose line leads into no room yet.
    public Strangers<RelayLine> Outside { get; } =
        new(static line => !line.HasPlace && line.Member is not { IsAsking: true }, static line => line.Member is { IsEarly: true });

    /// `name`: by which the sockets' library knows it.
    public RelayLine? Find(IPEndPoint name) => _lines.GetValueOrDefault(name);

    /// For those that nothing but greetings has come from. Others are forgotten when it is time.
    public void Forget(RelayLine line)
    {
        if (!Knows(line)) return;
        _byClient.Remove((line.Client, line.Seal.Name));
        _lines.Remove(line);
        Outside.Remove(line);
        if (--line.Budget!.Lines == 0) _budgets.Remove(line.Secret);
    }

    /// Those that the sockets' library has to end.
    public RelayLine[] TakeEnded()
    {
        if (_ended.Count == 0) return [];
        RelayLine[] ended = [.. _ended];
        _ended.Clear();
        return ended;
    }

    /// To be called all the time: a crowd could open lines and never speak again.
    public void ForgetSilent()
    {
        var time = now();
        while (_looks.TryPeek(out var line, out var at) && at <= time)
        {
            _looks.Dequeue();
            if (!Knows(line)) continue;
            var end = line.HeardAt + PatienceWith(line);
            if (end > time) _looks.Enqueue(line, end < time + NumbersLast ? end : time + NumbersLast);
            else End(line);
        }
    }

    public override void ProcessInboundPacket(ref IPEndPoint from, ref byte[] data, ref int length)
    {
        var packet = data.AsSpan(0, length);
        length = 0;
        if (packet.Length <= Seal.Size || (Find(from, packet) ?? Greet(from, packet)) is not { } line || !line.Seal.TryTake(packet)) return;
        if (!MaySay(line, packet[..^Seal.Size])) return;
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

    /// It may have been forgotten, and opened anew by the same greeting.
    private bool Knows(RelayLine line) => ReferenceEquals(_byClient.GetValueOrDefault((line.Client, line.Seal.Name)), line);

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
            if (seal.Fits(packet)) return Contents.AskForConnection(packet) ? Open(client, hello, secret, seal) : null;
        }

        // Shorter than the question, or others could be flooded from here.
        answer(new RelayLine(client, client, hello, secret, new Seal(secret, hello.Line, Caller.NoNumber, isRelay: true)), BitConverter.GetBytes(NumberOf(client, period)));
        return null;
    }

    private RelayLine? Open(IPEndPoint client, Hello hello, string secret, Seal seal)
    {
        var (time, hasPlace) = (now(), HasPlace(hello.UserId, secret));
        var budget = _budgets.GetValueOrDefault(secret) ?? new Budget();
        if (_byClient.ContainsKey((client, seal.Name)) || (!hasPlace && !Outside.HasRoomFor(client.Address, time)) || !budget.MayOpen(time)) return null;

        // A made-up address that nobody has.
        var name = _lines.ContainsKey(client) ? new IPEndPoint(new IPAddress(RandomNumberGenerator.GetBytes(16)), 0) : client;
        var line = new RelayLine(name, client, hello, secret, seal, budget) { HasPlace = hasPlace, HeardAt = time };
        _lines[line] = _byClient[(client, seal.Name)] = line;
        _budgets[secret] = budget;
        budget.Lines++;
        _looks.Enqueue(line, time + Network.TimeToSpeak);

        // Who comes back has one line, however many he has tried.
        if (hasPlace) End(Outside.Take(other => other.HasPlace && other.Secret == secret));
        End(Outside.Add(line, client.Address, time));
        return line;
    }

    /// What is too much is dropped before the sockets' library works on it.
    private bool MaySay(RelayLine line, ReadOnlySpan<byte> words)
    {
        var (time, budget) = (now(), line.Budget!);
        line.HeardAt = time;
        line.HasSpoken |= !Contents.AskForConnection(words);
        if (budget.MaySay(Contents.Count(words), time)) return true;
        if (budget.GoesOn(time)) _ended.Add(line);
        return false;
    }

    private void End(IEnumerable<RelayLine> lines)
    {
        foreach (var line in lines) End(line);
    }

    /// Those that have spoken are known for as long as their numbers are good: whoever has read a line could play it again.
    private void End(RelayLine line)
    {
        _ended.Add(line);
        if (!line.HasSpoken || line.HeardAt + PatienceWith(line) <= now()) Forget(line);
    }

    private static TimeSpan PatienceWith(RelayLine line) => !line.HasSpoken ? Network.TimeToSpeak : line.IsRemembered ? ReconnectInformation.Lifetime : NumbersLast;

    private ulong NumberOf(IPEndPoint address, long period)
    {
        Span<byte> place = stackalloc byte[26];
        address.Address.TryWriteBytes(place, out var length);
        BinaryPrimitives.WriteUInt16LittleEndian(place[length..], (ushort)address.Port);
        BinaryPrimitives.WriteInt64LittleEndian(place[(length + 2)..], period);
        return SipHash.Of(_numbers, place[..(length + 10)]);
    }
}
