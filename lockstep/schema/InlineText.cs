using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>A text of up to 31 characters inside a record. What lies behind the text is zero.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct QString64 : IEquatable<QString64>
{
    public const int Capacity = 31;

    private ushort _byteCount;
    private Units _units;

    /// <summary>Throws if the text is too long. <c>Cut</c> shortens it instead.</summary>
    public QString64(string? str) => InlineText.Write(str, Room, out _byteCount);

    /// <summary>The bytes that the text takes: two for each character.</summary>
    public readonly ushort ByteCount => _byteCount;

    [UnscopedRef]
    public readonly ReadOnlySpan<char> Text => MemoryMarshal.Cast<ushort, char>(_units)[..(_byteCount / 2)];

    [UnscopedRef]
    private Span<char> Room => MemoryMarshal.Cast<ushort, char>((Span<ushort>)_units);

    /// <summary>Shortens a designer's text so that it fits. If something is cut off, that is logged.</summary>
    public static QString64 Cut(string? text, SimulationLog log) => new(InlineText.Cut(text, Capacity, log));

    /// <summary>The text of <c>EntityHandle.ToString</c>, without allocating a string.</summary>
    public static QString64 Of(EntityHandle entity)
    {
        QString64 result = default;
        entity.TryFormat(result.Room, out var length);
        result._byteCount = (ushort)(length * 2);
        return result;
    }

    public static implicit operator QString64(string? text) => new(text);
    public static implicit operator string(QString64 text) => text.ToString();

    public static bool operator ==(QString64 a, QString64 b) => a.Equals(b);
    public static bool operator !=(QString64 a, QString64 b) => !a.Equals(b);
    public readonly bool Equals(QString64 other) => Text.SequenceEqual(other.Text);
    public override readonly bool Equals(object? obj) => obj is QString64 other && Equals(other);
    public override readonly int GetHashCode() => InlineText.Hash(71, Text);
    public override readonly string ToString() => Text.ToString();

    /// <summary>Takes over a text that was read from a stream. False: the text is too long.</summary>
    internal bool TryRead(ReadOnlySpan<char> text)
    {
        this = default;
        if (text.Length > Capacity) return false;
        text.CopyTo(Room);
        _byteCount = (ushort)(text.Length * 2);
        return true;
    }

    [InlineArray(Capacity)]
    private struct Units
    {
        private ushort _unit;
    }
}

/// <summary>A text of up to 63 characters inside a record. What lies behind the text is zero.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct QString128 : IEquatable<QString128>
{
    public const int Capacity = 63;

    private ushort _byteCount;
    private Units _units;

    /// <summary>Throws if the text is too long. <c>Cut</c> shortens it instead.</summary>
    public QString128(string? str) => InlineText.Write(str, Room, out _byteCount);

    /// <summary>The bytes that the text takes: two for each character.</summary>
    public readonly ushort ByteCount => _byteCount;

    [UnscopedRef]
    public readonly ReadOnlySpan<char> Text => MemoryMarshal.Cast<ushort, char>(_units)[..(_byteCount / 2)];

    [UnscopedRef]
    private Span<char> Room => MemoryMarshal.Cast<ushort, char>((Span<ushort>)_units);

    /// <summary>Shortens a designer's text so that it fits. If something is cut off, that is logged.</summary>
    public static QString128 Cut(string? text, SimulationLog log) => new(InlineText.Cut(text, Capacity, log));

    public static implicit operator QString128(string? text) => new(text);
    public static implicit operator string(QString128 text) => text.ToString();

    public static bool operator ==(QString128 a, QString128 b) => a.Equals(b);
    public static bool operator !=(QString128 a, QString128 b) => !a.Equals(b);
    public readonly bool Equals(QString128 other) => Text.SequenceEqual(other.Text);
    public override readonly bool Equals(object? obj) => obj is QString128 other && Equals(other);
    public override readonly int GetHashCode() => InlineText.Hash(67, Text);
    public override readonly string ToString() => Text.ToString();

    /// <summary>Takes over a text that was read from a stream. False: the text is too long.</summary>
    internal bool TryRead(ReadOnlySpan<char> text)
    {
        this = default;
        if (text.Length > Capacity) return false;
        text.CopyTo(Room);
        _byteCount = (ushort)(text.Length * 2);
        return true;
    }

    [InlineArray(Capacity)]
    private struct Units
    {
        private ushort _unit;
    }
}

internal static class InlineText
{
    public static void Write(string? text, Span<char> units, out ushort byteCount)
    {
        if (text != null && text.Length > units.Length) throw new ArgumentException("String is too long", "str");
        text.AsSpan().CopyTo(units);
        byteCount = (ushort)((text?.Length ?? 0) * 2);
    }

    public static string? Cut(string? text, int capacity, SimulationLog log)
    {
        if (text == null || text.Length <= capacity) return text;

        log.Error($"\"{UntrustedText.Line(text)}\" is longer than {capacity} characters. The rest is left out.");
        // Half of a surrogate pair would be no character.
        return text[..(char.IsHighSurrogate(text[capacity - 1]) ? capacity - 1 : capacity)];
    }

    /// <summary>Hashes the text's bytes as they lie in memory.</summary>
    public static int Hash(int seed, ReadOnlySpan<char> text) =>
        unchecked((((seed * 31) + (text.Length * 2)) * 31) + ValueHash.OfItems(MemoryMarshal.AsBytes(text)));
}
