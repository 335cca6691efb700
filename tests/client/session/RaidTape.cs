using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>Records a raid's messages from the relay to one machine. They can be played again, also for a player who was away for a while.</summary>
internal sealed class RaidTape : ISessionConnection, IMemberConnection
{
    private const int Slots = 9;

    private static readonly SessionRules Rules = SharedRaid.Rules(GameAssets.All);

    private readonly RoomSession _room = new(Slots, seed: 1, Rules);
    private readonly SessionMember _member;
    private readonly Queue<byte[]> _arriving = [];
    private readonly List<byte[]> _sent = [];
    private readonly List<(int Tick, byte[] Message)> _told = [];
    private readonly List<(int Tick, Action<Frame> Change)> _changes = [];
    private byte[]? _read;
    private TimeSpan _now;

    public RaidTape(string mode) => _member = _room.Enter("player", this, new("", Plan: new(mode, People: 1)))!;

    public int Length => _room.Tick;

    /// <summary>Changes the relay's frame. A player who comes back later finds the change in the raid.</summary>
    public void Change(Action<Frame> change)
    {
        _changes.Add((_room.Frame!.Number, change));
        change(_room.Frame);
    }

    /// <summary>Lets time pass on the relay. Call this after each frame.</summary>
    public void Pass(TimeSpan time)
    {
        _now += time;
        foreach (var message in _sent.ToArray()) _room.Receive(_member, message, _now);
        _sent.Clear();
        _room.Advance(_now);
    }

    void ISessionConnection.Send(ReadOnlySpan<byte> message, MessageChannel channel) => _sent.Add(message.ToArray());

    void IMemberConnection.Send(ReadOnlySpan<byte> message, MessageChannel channel)
    {
        var copy = message.ToArray();

        // Removes the relay's correction of the game's clock: it would be wrong when the message is played again.
        if ((MessageKind)copy[0] == MessageKind.Ticks) (copy[5], copy[6]) = (0, 0x80);
        _arriving.Enqueue(copy);
        _told.Add((_room.Tick, copy));
    }

    void IMemberConnection.Kick(string? why) { }

    bool ISessionConnection.TryReceive(out ReadOnlySpan<byte> message)
    {
        var has = _arriving.TryDequeue(out _read);
        message = _read;
        return has;
    }

    /// <summary>The connection of a player who is there from the start.</summary>
    public Playback Play() => new(this, [], 0);

    /// <summary>The connection of a player who comes back at a tick. It begins with the frame that the relay has then.</summary>
    public Playback PlayFrom(int tick)
    {
        var start = new MessageReader(_told.Find(static each => (MessageKind)each.Message[0] == MessageKind.Start).Message);
        var (slot, slots, rate) = (start.Byte(), start.Byte(), start.Byte());
        _ = (start.Tick(), start.Tick());
        var seed = start.Long();
        var plan = RaidPlan.Read(ref start);
        using var referee = Referee.Begin(Rules, plan, Slots, (int)seed)!;
        foreach (var each in Ticks().Take(tick))
        {
            referee.Step(each);
            foreach (var (_, change) in _changes.Where(change => change.Tick == referee.Frame.Number)) change(referee.Frame);
        }
        var frame = referee.Pack()!;
        var writer = new MessageWriter();
        plan.Write(writer.Begin(MessageKind.Start).Byte(slot).Byte(slots).Byte(rate).Tick(frame.Tick).Tick(tick).Long(seed));
        var again = writer.Written.ToArray();
        frame.Write(writer);
        return new(this, [again, writer.Written.ToArray()], tick);
    }

    /// <summary>All ticks as the relay has run them.</summary>
    private List<RefereeTick> Ticks()
    {
        var ticks = new List<RefereeTick>();
        var (inputs, taken) = (Baseline.Empty(Slots).Inputs, new Dictionary<(MessageKind, int), int>());
        var items = new Dictionary<(MessageKind, int, int), byte[]>();
        foreach (var (_, message) in _told)
        {
            var reader = new MessageReader(message);
            if (reader.Kind is MessageKind.SlotCommand or MessageKind.SlotPlayerData) items[(reader.Kind, reader.Byte(), reader.Tick())] = reader.Rest().ToArray();
        }
        foreach (var (_, message) in _told)
        {
            var reader = new MessageReader(message);
            if (reader.Kind != MessageKind.Ticks) continue;
            var first = reader.Tick();
            _ = (reader.Byte(), reader.Short());
            for (var records = reader.Rest(); !records.IsEmpty; first++)
            {
                var record = records[..TickRecord.Measure(records)].ToArray();
                records = records[record.Length..];
                if (first != ticks.Count + 1) continue;
                TickRecord.Read(record, inputs, out var commands, out var players);
                var its = new List<byte[]>();
                for (var slot = 0; slot < Slots; slot++)
                {
                    if ((commands >> slot & 1) != 0) its.Add(Next(MessageKind.SlotCommand, slot));
                    if ((players >> slot & 1) != 0) its.Add(Next(MessageKind.SlotPlayerData, slot));
                }
                ticks.Add(new(record, [.. its]));
            }
        }
        return ticks;

        byte[] Next(MessageKind kind, int slot) => items[(kind, slot, taken[(kind, slot)] = taken.GetValueOrDefault((kind, slot)) + 1)];
    }

    /// <summary>Plays the recorded messages. What the game sends is ignored: the raid goes as it went.</summary>
    public sealed class Playback(RaidTape tape, IEnumerable<byte[]> first, int start) : ISessionConnection
    {
        private readonly Queue<byte[]> _before = new(first);
        private int _next, _tick = start;

        /// <summary>Lets the next tick's messages arrive. Call this after each frame.</summary>
        public void Pass() => _tick++;

        public void Send(ReadOnlySpan<byte> message, MessageChannel channel) { }

        public bool TryReceive(out ReadOnlySpan<byte> message)
        {
            message = default;
            if (_before.TryDequeue(out var own)) message = own;
            else if (_next < tape._told.Count && tape._told[_next].Tick <= _tick) message = tape._told[_next++].Message;
            else return false;
            return true;
        }
    }
}
