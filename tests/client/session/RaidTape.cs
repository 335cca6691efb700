using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>Records a raid's messages from the relay to one machine. They can be played again, also for a player who was away for a while.</summary>
sealed class RaidTape : ISessionConnection, IMemberConnection
{
    const int Slots = 9;

    static readonly SessionRules rules = SharedRaid.Rules(GameAssets.All);

    readonly RoomSession room = new(Slots, seed: 1, rules);
    readonly SessionMember member;
    readonly Queue<byte[]> arriving = [];
    readonly List<byte[]> sent = [];
    readonly List<(int Tick, byte[] Message)> told = [];
    readonly List<(int Tick, Action<Frame> Change)> changes = [];
    byte[]? read;
    TimeSpan now;

    public RaidTape(string mode) => member = room.Enter("player", this, new("", Plan: new(mode, People: 1)))!;

    public int Length => room.Tick;

    /// <summary>Changes the relay's frame. A player who comes back later finds the change in the raid.</summary>
    public void Change(Action<Frame> change)
    {
        changes.Add((room.Frame!.Number, change));
        change(room.Frame);
    }

    /// <summary>Lets time pass on the relay. Call this after each frame.</summary>
    public void Pass(TimeSpan time)
    {
        now += time;
        foreach (var message in sent.ToArray()) room.Receive(member, message, now);
        sent.Clear();
        room.Advance(now);
    }

    void ISessionConnection.Send(ReadOnlySpan<byte> message, MessageChannel channel) => sent.Add(message.ToArray());

    void IMemberConnection.Send(ReadOnlySpan<byte> message, MessageChannel channel)
    {
        var copy = message.ToArray();

        // Removes the relay's correction of the game's clock: it would be wrong when the message is played again.
        if ((MessageKind)copy[0] == MessageKind.Ticks) (copy[5], copy[6]) = (0, 0x80);
        arriving.Enqueue(copy);
        told.Add((room.Tick, copy));
    }

    void IMemberConnection.Kick(string? why) { }

    bool ISessionConnection.TryReceive(out ReadOnlySpan<byte> message)
    {
        var has = arriving.TryDequeue(out read);
        message = read;
        return has;
    }

    /// <summary>The connection of a player who is there from the start.</summary>
    public Playback Play() => new(this, [], 0);

    /// <summary>The connection of a player who comes back at a tick. It begins with the frame that the relay has then.</summary>
    public Playback PlayFrom(int tick)
    {
        var start = new MessageReader(told.Find(static each => (MessageKind)each.Message[0] == MessageKind.Start).Message);
        var (slot, slots, rate) = (start.Byte(), start.Byte(), start.Byte());
        _ = (start.Tick(), start.Tick());
        var seed = start.Long();
        var plan = RaidPlan.Read(ref start);
        using var referee = Referee.Begin(rules, plan, Slots, (int)seed)!;
        foreach (var each in Ticks().Take(tick))
        {
            referee.Step(each);
            foreach (var (_, change) in changes.Where(change => change.Tick == referee.Frame.Number)) change(referee.Frame);
        }
        var frame = referee.Pack()!;
        var writer = new MessageWriter();
        plan.Write(writer.Begin(MessageKind.Start).Byte(slot).Byte(slots).Byte(rate).Tick(frame.Tick).Tick(tick).Long(seed));
        var again = writer.Written.ToArray();
        frame.Write(writer);
        return new(this, [again, writer.Written.ToArray()], tick);
    }

    /// <summary>All ticks as the relay has run them.</summary>
    List<RefereeTick> Ticks()
    {
        var ticks = new List<RefereeTick>();
        var (inputs, taken) = (Baseline.Empty(Slots).Inputs, new Dictionary<(MessageKind, int), int>());
        var items = new Dictionary<(MessageKind, int, int), byte[]>();
        foreach (var (_, message) in told)
        {
            var reader = new MessageReader(message);
            if (reader.Kind is MessageKind.SlotCommand or MessageKind.SlotPlayerData) items[(reader.Kind, reader.Byte(), reader.Tick())] = reader.Rest().ToArray();
        }
        foreach (var (_, message) in told)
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
        readonly Queue<byte[]> before = new(first);
        int next, tick = start;

        /// <summary>Lets the next tick's messages arrive. Call this after each frame.</summary>
        public void Pass() => tick++;

        public void Send(ReadOnlySpan<byte> message, MessageChannel channel) { }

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
