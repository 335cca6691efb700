namespace Draskel.Lockstep;

/// <summary>Keeps the confirmed ticks that come from the relay, in any order and more than once, until they are stepped.</summary>
internal sealed class ConfirmedTicks(int slots)
{
    private const int Capacity = NetworkedSession.MostTicksToCatchUp;

    private readonly byte[] _records = new byte[Capacity * TickRecord.MaxBytes];
    private readonly int[] _ticks = new int[Capacity];
    private readonly byte[] _lengths = new byte[Capacity];
    private readonly SlotPayloads[] _commands = SlotPayloads.ForSlots(slots);
    private readonly SlotPayloads[] _players = SlotPayloads.ForSlots(slots);

    /// <summary>The inputs of the tick that <c>TryTake</c> gave last.</summary>
    public PlayerInput[] Inputs { get; private set; } = Baseline.Empty(slots).Inputs;

    /// <summary>For how many ticks the relay has been sending empty inputs for each player, because nothing comes from his machine. While the player is still
    /// connected, the relay first repeats his last input for a second.</summary>
    public int[] Silent { get; } = new int[slots];

    /// <summary>The tick that <c>TryTake</c> gave last.</summary>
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

    /// <summary>Stores the records of several ticks, of which <c>tick</c> is the first.</summary>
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

    /// <summary>Stores a command that a slot has sent. False: the relay has sent more commands than any raid has.</summary>
    public bool TryStoreCommand(int slot, int number, ReadOnlySpan<byte> command) =>
        (uint)slot >= (uint)_commands.Length || _commands[slot].TryStore(number, command);

    /// <summary>Stores what a player has brought into the raid. False: the relay has sent more of this than any raid has.</summary>
    public bool TryStorePlayerData(int slot, int number, ReadOnlySpan<byte> data) =>
        (uint)slot >= (uint)_players.Length || _players[slot].TryStore(number, data);

    /// <summary>Gives the next tick. False: the tick, a command or players' data that belong to it haven't arrived yet.</summary>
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
            if ((commands & (1 << slot)) != 0) data.Commands[slot] = context.Definition.Commands.Decode(_commands[slot].Take(next), context.Log);
            if ((players & (1 << slot)) != 0) data.Players[slot] = context.DecodeSentPlayer(_players[slot].Take(next));
        }

        Taken = next;

        // Forgets old commands and players' data. Newer ones are kept, although the session has run them: if it goes back to an earlier frame of the relay, it
        // needs them again, and the relay doesn't repeat them.
        if (next % 60 == 0) Forget(next - Capacity);
        return true;
    }

    /// <summary>Continues after the tick of a frame that the relay has sent.</summary>
    public void Restart(Baseline from)
    {
        Taken = from.Tick;
        Inputs = [.. from.Inputs];
        for (var slot = 0; slot < Inputs.Length; slot++)
        {
            _commands[slot].Taken = from.Commands[slot];
            _players[slot].Taken = from.Players[slot];
        }

        // Removes ticks that are too far ahead now. If the session has gone back to an earlier tick, they take the places of ticks that it needs sooner.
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

    /// <summary>The commands that a slot has sent, or the data of its players. They are numbered from 1, and old ones are removed.</summary>
    private sealed class SlotPayloads
    {
        /// <summary>How many bytes are kept for a slot. Honest players need a hundredth of this. But the relay lets a player send a kilobyte a second, and it
        /// is kept for more than a minute: even that must not break the other players' connections.</summary>
        private const int Most = 1 << 20;

        /// <summary>How many bytes of memory an item takes in addition to its content.</summary>
        private const int Overhead = 80;

        private readonly SortedDictionary<int, byte[]> _items = [];
        private readonly Queue<(int Tick, int Number)> _taken = [];
        private int _bytes;

        public int Taken { get; set; }

        public bool HasNext => _items.ContainsKey(Taken + 1);

        public static SlotPayloads[] ForSlots(int slots) => [.. Enumerable.Range(0, slots).Select(_ => new SlotPayloads())];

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

            // Items that were never taken are removed, too: this machine has skipped their ticks, since it got a later frame from the relay.
            while (_items.Count > 0 && _items.First() is var (number, item) && number <= last)
            {
                _items.Remove(number);
                _bytes -= item.Length + Overhead;
            }
        }
    }
}
