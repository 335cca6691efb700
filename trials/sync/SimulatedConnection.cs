using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// <summary>One direction of a connection that exists only in this process. Delays and losses of its packets depend on its seed. <c>moreBytes</c>: how many
/// bytes each packet holds besides the message and the headers of the socket and the network library.</summary>
public sealed class SimulatedConnection(ConnectionQuality quality, int place, int seed, int moreBytes = 0)
{
    // Sizes in bytes: the headers of the socket and the network library for quick and for certain messages, an acknowledgement, and the largest packet.
    private const int QuickHeader = 28 + 1;
    private const int CertainHeader = 28 + 4;
    private const int Acknowledgement = 28 + 13;
    private const int MostPacketBytes = 1400;

    /// <summary>At most how many packets of one channel may be under way without an acknowledgement.</summary>
    private const int Window = 64;

    private readonly Random _random = new(seed);
    private readonly TimeSpan[] _lastArrival = new TimeSpan[3];

    /// <summary>Both directions of a connection have their blackouts at the same time, but each player's connection at another.</summary>
    private readonly TimeSpan _firstBlackout = TimeSpan.FromSeconds(10 + (place * 5));
    private readonly List<Packet> _sent = [];
    private int _count;

    /// <summary>The sender's time.</summary>
    public TimeSpan Now { get; set; }

    /// <summary>Whether there is a blackout, or there was one a moment ago: the sender notices lost packets only a round trip later.</summary>
    public bool WasDead => IsBlackout(Now, 1000 + (2 * quality.Latency));

    /// <summary>Bytes of what flows all the time: inputs, ticks, checksums.</summary>
    public long SteadyBytes { get; private set; }

    /// <summary>How many bytes were sent for all other messages: commands, players' data, frames, and past ticks for players who join late.</summary>
    public long OtherBytes { get; private set; }

    public void Send(ReadOnlySpan<byte> message, MessageChannel channel)
    {
        var arrival = channel == MessageChannel.Quick ? SendOnce(message.Length + QuickHeader) : SendUntilItArrives(message.Length, channel);
        Count((MessageKind)message[0], message.Length, channel);
        if (arrival is { } time) _sent.Add(new Packet(time, _count++, message.ToArray()));
    }

    /// <summary>Moves all sent packets into <c>arriving</c>, and sorts it by arrival.</summary>
    public void MoveTo(List<Packet> arriving)
    {
        if (_sent.Count == 0) return;
        arriving.AddRange(_sent);
        arriving.Sort();
        _sent.Clear();
    }

    private TimeSpan? SendOnce(int bytes) => IsLost(Now) ? null : Now + Delay();

    private TimeSpan SendUntilItArrives(int bytes, MessageChannel channel)
    {
        var roundTrip = TimeSpan.FromMilliseconds(2 * quality.Latency);
        var patience = TimeSpan.FromMilliseconds(25) + (roundTrip * 1.2);
        var packets = (bytes / MostPacketBytes) + 1;
        var arrival = _lastArrival[(int)channel];
        for (var packet = 0; packet < packets; packet++)
        {
            var sent = Now + (packet / Window * roundTrip);
            while (IsLost(sent)) sent += patience;
            arrival = Max(arrival, sent + Delay());
        }

        return _lastArrival[(int)channel] = arrival;
    }

    private void Count(MessageKind kind, int bytes, MessageChannel channel)
    {
        var packets = (bytes / MostPacketBytes) + 1;
        var whole = bytes + (packets * (moreBytes + (channel == MessageChannel.Quick ? QuickHeader : CertainHeader + Acknowledgement)));
        var isSteady = channel == MessageChannel.Quick
            ? kind is MessageKind.Input or MessageKind.Ticks or MessageKind.Checksum
            : kind is MessageKind.Checksum;
        if (isSteady) SteadyBytes += whole;
        else OtherBytes += whole;
    }

    private bool IsLost(TimeSpan sent) => IsBlackout(sent) || _random.NextDouble() * 100 < quality.Loss;

    private bool IsBlackout(TimeSpan time, int millisecondsMore = 0) =>
        quality.BlackoutEachMinute > 0 && time > _firstBlackout
        && (time - _firstBlackout).TotalMilliseconds % 60_000 < quality.BlackoutEachMinute + millisecondsMore;

    private TimeSpan Delay()
    {
        var delay = quality.Latency + (((_random.NextDouble() * 2) - 1) * quality.Jitter);
        return Max(TimeSpan.FromMilliseconds(delay), quality.Shortest);
    }

    private static TimeSpan Max(TimeSpan a, TimeSpan b) => a > b ? a : b;
}

/// <summary>A message under way. Sorted by arrival.</summary>
public sealed record Packet(TimeSpan Arrival, int Number, byte[] Message) : IComparable<Packet>
{
    public int CompareTo(Packet? other) => other == null ? 1 : (Arrival, Number).CompareTo((other.Arrival, other.Number));
}
