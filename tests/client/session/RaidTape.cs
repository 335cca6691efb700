using Draskel.Online;

namespace Draskel.Client.Tests;

/// A raid as its relay told it to one machine: it can be told again, also to somebody who left it for a while.
sealed class RaidTape : ISessionLine, IMemberLine
{
    const int Slots = 9, TicksBetweenFrames = 600;

    readonly RoomSession room = new(Slots, seed: 1);
    readonly SessionMember member;
    readonly Queue<byte[]> arriving = [];
    readonly List<byte[]> sent = [];
    readonly List<(int Tick, byte[] Message)> told = [];
    readonly Dictionary<int, ulong> checksums = [];
    readonly List<(int Tick, byte[] Packed)> frames = [];
    readonly List<byte> slices = [];
    byte[]? read;
    TimeSpan now;

    public RaidTape() => member = room.Enter("player", this)!;

    public int Length => room.Tick;

    /// After each picture.
    public void Pass(TimeSpan time)
    {
        now += time;
        foreach (var message in sent.ToArray()) room.Receive(member, message, now);
        sent.Clear();
        room.Advance(now);
    }

    void ISessionLine.Send(ReadOnlySpan<byte> message, Lane lane)
    {
        var reader = new MessageReader(message);
        if (reader.Kind == MessageKind.Snapshot)
        {
            var (tick, left) = (reader.Tick(), reader.Tick());
            slices.AddRange(reader.Rest());
            if (left > 0) return;
            frames.Add((tick, [.. slices]));
            slices.Clear();
            return;
        }
        if (reader.Kind == MessageKind.Checksum)
        {
            var tick = reader.Tick();
            if (checksums.TryAdd(tick, reader.Long()) && tick % TicksBetweenFrames == 0)
                arriving.Enqueue(new MessageWriter().Begin(MessageKind.SnapshotWanted).Tick(tick).Written.ToArray());
        }
        sent.Add(message.ToArray());
    }

    void IMemberLine.Send(ReadOnlySpan<byte> message, Lane lane)
    {
        var copy = message.ToArray();

        // Frames are asked for here, and nobody's clock is steered: that would be true for one machine only.
        if ((MessageKind)copy[0] == MessageKind.SnapshotWanted) return;
        if ((MessageKind)copy[0] == MessageKind.Ticks) (copy[5], copy[6]) = (0, 0x80);
        arriving.Enqueue(copy);
        told.Add((room.Tick, copy));
    }

    void IMemberLine.Kick(string? why) { }

    bool ISessionLine.TryReceive(out ReadOnlySpan<byte> message)
    {
        var has = arriving.TryDequeue(out read);
        message = read;
        return has;
    }

    /// For somebody who was there from the start.
    public Line Play() => new(this, [], 0);

    /// For somebody who comes back at a tick, with the newest frame that was kept until then.
    public Line PlayFrom(int tick)
    {
        var (kept, packed) = frames.Last(frame => frame.Tick <= tick);
        var start = new MessageReader(told.Find(static each => (MessageKind)each.Message[0] == MessageKind.Start).Message);
        var (slot, slots, rate) = (start.Byte(), start.Byte(), start.Byte());
        _ = (start.Tick(), start.Tick());
        var writer = new MessageWriter();
        var again = writer.Begin(MessageKind.Start).Byte(slot).Byte(slots).Byte(rate).Tick(kept).Tick(tick).Bytes(start.Rest()).Written.ToArray();
        writer.Begin(MessageKind.SnapshotArrived);
        At(kept).Write(writer);
        return new(this, [again, writer.Bytes(packed).Written.ToArray()], tick);
    }

    /// What the relay's count was.
    Baseline At(int tick)
    {
        var count = Baseline.Empty(Slots) with { Tick = tick, Checksum = checksums[tick] };
        var next = 1;
        foreach (var (_, message) in told)
        {
            var reader = new MessageReader(message);
            if (reader.Kind != MessageKind.Ticks) continue;
            var first = reader.Tick();
            _ = (reader.Byte(), reader.Short());
            for (var records = reader.Rest(); !records.IsEmpty; first++)
            {
                var length = TickRecord.Measure(records);
                if (first == next && next <= tick)
                {
                    next++;
                    TickRecord.Read(records, count.Inputs, out var commands, out var players);
                    for (var slot = 0; slot < Slots; slot++)
                    {
                        count.Commands[slot] += commands >> slot & 1;
                        count.Players[slot] += players >> slot & 1;
                    }
                }
                records = records[length..];
            }
        }
        return count;
    }

    /// What is said on it is heard by nobody: the raid goes as it went.
    public sealed class Line(RaidTape tape, IEnumerable<byte[]> first, int start) : ISessionLine
    {
        readonly Queue<byte[]> before = new(first);
        int next, tick = start;

        /// After each picture.
        public void Pass() => tick++;

        public void Send(ReadOnlySpan<byte> message, Lane lane) { }

        public bool TryReceive(out ReadOnlySpan<byte> message)
        {
            message = default;
            if (before.TryDequeue(out var own)) message = own;
            else if (next < tape.told.Count && tape.told[next].Tick <= tick) message = tape.told[next++].Message;
            else return false;
            return true;
        }
    }
}
