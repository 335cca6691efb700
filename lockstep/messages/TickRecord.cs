using System.Buffers.Binary;
using System.Numerics;

namespace Draskel.Lockstep;

/// <summary>What the players did in one tick, as it is sent: only the bytes of their inputs that have changed since the tick before.
/// <para>The relay sends the same bytes again if they get lost, and to players who join late.</para></summary>
public static class TickRecord
{
    public const int MaxSlots = 10;
    public const int MaxBytes = 6 + (MaxSlots * 9);

    private const int SlotMask = (1 << MaxSlots) - 1;
    private const int HasCommands = 1 << MaxSlots;
    private const int HasPlayerData = 2 << MaxSlots;

    /// <summary>Writes the record of a tick. <c>commands</c>: a bit for each slot whose next command belongs to this tick. <c>players</c>: a bit for each slot
    /// whose next player data belongs to it.</summary>
    public static int Write(Span<byte> to, ReadOnlySpan<PlayerInput> before, ReadOnlySpan<PlayerInput> now, int commands, int players)
    {
        var head = (commands != 0 ? HasCommands : 0) | (players != 0 ? HasPlayerData : 0);
        var length = 2;
        for (var slot = 0; slot < now.Length; slot++)
        {
            var change = before[slot].Packed ^ now[slot].Packed;
            if (change == 0) continue;
            head |= 1 << slot;
            length += WriteChange(to[length..], change);
        }

        BinaryPrimitives.WriteUInt16LittleEndian(to, (ushort)head);
        if (commands != 0) length += WriteSlots(to[length..], commands);
        if (players != 0) length += WriteSlots(to[length..], players);
        return length;
    }

    /// <summary>The length of the record that the bytes begin with. 0 when they don't begin with one.</summary>
    public static int Measure(ReadOnlySpan<byte> from)
    {
        if (from.Length < 2) return 0;
        var head = BinaryPrimitives.ReadUInt16LittleEndian(from);
        if (head >> (MaxSlots + 2) != 0) return 0;

        var length = 2;
        for (var slots = head & SlotMask; slots != 0; slots &= slots - 1)
        {
            if (length >= from.Length) return 0;
            length += 1 + BitOperations.PopCount(from[length]);
        }

        if ((head & HasCommands) != 0) length += 2;
        if ((head & HasPlayerData) != 0) length += 2;
        return length <= from.Length ? length : 0;
    }

    /// <summary>Reads a record. <c>inputs</c> holds the inputs of the tick before, and gets those of the record's tick.</summary>
    public static void Read(ReadOnlySpan<byte> record, Span<PlayerInput> inputs, out int commands, out int players)
    {
        var head = BinaryPrimitives.ReadUInt16LittleEndian(record);
        var at = 2;
        for (var slot = 0; slot < MaxSlots; slot++)
        {
            if ((head & (1 << slot)) == 0) continue;
            at += ReadChange(record[at..], out var change);
            if (slot < inputs.Length) inputs[slot] = PlayerInput.Unpack(inputs[slot].Packed ^ change);
        }

        commands = (head & HasCommands) != 0 ? ReadSlots(record, ref at) : 0;
        players = (head & HasPlayerData) != 0 ? ReadSlots(record, ref at) : 0;
    }

    /// <summary>Writes a byte that says which of the eight bytes of <c>change</c> aren't zero, then these bytes.</summary>
    internal static int WriteChange(Span<byte> to, ulong change)
    {
        var length = 1;
        to[0] = 0;
        for (var i = 0; i < 8; i++)
        {
            var part = (byte)(change >> (i * 8));
            if (part == 0) continue;
            to[0] |= (byte)(1 << i);
            to[length++] = part;
        }

        return length;
    }

    internal static int ReadChange(ReadOnlySpan<byte> from, out ulong change)
    {
        change = 0;
        var length = 1;
        for (var i = 0; i < 8; i++)
        {
            if ((from[0] & (1 << i)) != 0) change |= (ulong)from[length++] << (i * 8);
        }

        return length;
    }

    private static int WriteSlots(Span<byte> to, int slots)
    {
        BinaryPrimitives.WriteUInt16LittleEndian(to, (ushort)slots);
        return 2;
    }

    private static int ReadSlots(ReadOnlySpan<byte> from, ref int at)
    {
        at += 2;
        return BinaryPrimitives.ReadUInt16LittleEndian(from[(at - 2)..]) & SlotMask;
    }
}
