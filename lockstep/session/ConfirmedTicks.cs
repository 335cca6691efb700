namespace Draskel.Lockstep;

/// <summary>Keeps the confirmed ticks that come from the relay, in any order and more than once, until they are stepped.</summary>
internal sealed class ConfirmedTicks(int slots)
{
    private const int Capacity = NetworkedSession.MostTicksToCatchUp;

    private readonly byte[] _records = new byte[Capacity * TickRecord.MaxBytes];
    private readonly int[] _ticks = new int[Capacity];
    private readonly byte[] _lengths = new byte[Capacity];
    private readonly SlotItems[] _commands = SlotItems.ForSlots(slots);
    private readonly SlotItems[] _players = SlotItems.ForSlots(slots);

    /// <summary>The inputs of the tick that was taken last.</summary>
    public PlayerInput[] Inputs { get; private set; } = Baseline.Empty(slots).Inputs;

    /// <summary>For how many ticks the relay has sent an empty input for each player, since his machine is silent. Before that it repeats his last one for a second.</summary>
    public int[] Silent { get; } = new int[slots];

    /// <summary>The tick that was taken last.</summary>
    public int Taken { get; private set; }

    /// <summary>All ticks up to this one have come.</summary>
    public int Have { get; private set; }

    /// <summary>The newest tick that has come.</summary>
    public int Newest { get; private set; }

    /// <summary>How many ticks right after <c>Have</c> are missing although a later one is there.</summary>
    public int Missing
    {
        get
        {
            var missing = 0;
            while (Have + missing < Newest && !Has(Have + missing + 1)) missing++;
            return missing;
        }
    }

    /// <summary>Takes in one record after the other, the first for tick <c>tick</c>.</summary>
    public void Store(int tick, ReadOnlySpan<byte> records)
    {
        for (; records.Length > 0; tick++)
        {
            var length = TickRecord.Measure(records);
            if (length == 0) break;
            if (tick > Taken && tick < Taken + Capacity && !Has(tick))
            {
                records[..length].CopyTo(_records.AsSpan((tick % Capacity) * TickRecord.MaxBytes));
                _lengths[tick % Capacity] = (byte)length;
                _ticks[tick % Capacity] = tick;
                Newest = Math.Max(Newest, tick);
            }

            records = records[length..];
        }

        while (Has(Have + 1)) Have++;
    }

    /// <summary>False: no raid has so many commands.</summary>
    public bool TryStoreCommand(int slot, int number, ReadOnlySpan<byte> command) =>
        (uint)slot >= (uint)_commands.Length || _commands[slot].TryStore(number, command);

    /// <summary>The same for a player's data.</summary>
    public bool TryStorePlayerData(int slot, int number, ReadOnlySpan<byte> data) =>
        (uint)slot >= (uint)_players.Length || _players[slot].TryStore(number, data);

    /// <summary>Takes the next tick, if it is here with all commands and players' data that it names.</summary>
    public bool TryTake(SessionContext context, TickData data)
    {
        var next = Taken + 1;
        if (!Has(next)) return false;

        Span<PlayerInput> inputs = stackalloc PlayerInput[Inputs.Length];
        Inputs.CopyTo(inputs);
        TickRecord.Read(_records.AsSpan((next % Capacity) * TickRecord.MaxBytes, _lengths[next % Capacity]),
            inputs, out var commands, out var players);
        for (var slot = 0; slot < Inputs.Length; slot++)
        {
            if ((commands & (1 << slot)) != 0 && !_commands[slot].HasNext) return false;
            if ((players & (1 << slot)) != 0 && !_players[slot].HasNext) return false;
        }

        data.Clear();
        inputs.CopyTo(Inputs);
        inputs.CopyTo(data.Inputs);
        for (var slot = 0; slot < Inputs.Length; slot++)
        {
            Silent[slot] = inputs[slot].IsHeard || inputs[slot].Absent ? 0 : Silent[slot] + 1;
            if ((commands & (1 << slot)) != 0) data.Commands[slot] = context.Game.Commands.Decode(_commands[slot].Take(next), context.Log);
            if ((players & (1 << slot)) != 0) data.Players[slot] = context.DecodeSentPlayer(_players[slot].Take(next));
        }

        Taken = next;

        // What was taken is kept for a while: after going back to a frame of the relay's it is needed again, and nobody sends it again.
        if (next % 60 == 0) Forget(next - Capacity);
        return true;
    }

    /// <summary>Goes on after the tick of a frame that came from the relay.</summary>
    public void Restart(Baseline from)
    {
        Taken = from.Tick;
        Inputs = [.. from.Inputs];
        for (var slot = 0; slot < Inputs.Length; slot++)
        {
            _commands[slot].Taken = from.Commands[slot];
            _players[slot].Taken = from.Players[slot];
        }

        // If that tick lies back, nearer ticks need the room of those that are too far ahead now.
        foreach (ref var tick in _ticks.AsSpan())
        {
            if (tick >= Taken + Capacity) tick = 0;
        }

        Have = Taken;
        Newest = Math.Max(_ticks.Max(), Taken);
        while (Has(Have + 1)) Have++;
    }

    private bool Has(int tick) => tick > 0 && _ticks[tick % Capacity] == tick;

    private void Forget(int tick)
    {
        foreach (var items in _commands) items.Forget(tick);
        foreach (var items in _players) items.Forget(tick);
    }

    /// <summary>The commands or data that one slot has sent, numbered from 1.</summary>
    private sealed class SlotItems
    {
        /// <summary>In bytes. What a player does fills a hundredth of it. The relay lets him send a kilobyte a second, which is kept for minutes:
        /// even that must not break the other players' connections.</summary>
        private const int Most = 1 << 20;

        /// <summary>In bytes: what an item takes in memory beside its own.</summary>
        private const int Overhead = 80;

        private readonly SortedDictionary<int, byte[]> _items = [];
        private readonly Queue<(int Tick, int Number)> _taken = [];
        private int _bytes;

        public int Taken { get; set; }

        public bool HasNext => _items.ContainsKey(Taken + 1);

        public static SlotItems[] ForSlots(int slots) => [.. Enumerable.Range(0, slots).Select(_ => new SlotItems())];

        public bool TryStore(int number, ReadOnlySpan<byte> item)
        {
            if (_items.ContainsKey(number)) return true;
            _items.Add(number, item.ToArray());
            _bytes += item.Length + Overhead;
            return _bytes <= Most;
        }

        public byte[] Take(int tick)
        {
            _taken.Enqueue((tick, ++Taken));
            return _items[Taken];
        }

        public void Forget(int tick)
        {
            var last = 0;
            while (_taken.TryPeek(out var oldest) && oldest.Tick < tick) last = _taken.Dequeue().Number;

            // Also those that were never taken here, since a frame from the relay held them already.
            while (_items.Count > 0 && _items.First() is var (number, item) && number <= last)
            {
                _items.Remove(number);
                _bytes -= item.Length + Overhead;
            }
        }
    }
}
