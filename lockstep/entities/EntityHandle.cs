using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>Names an entity. A handle outlives its entity: after the entity's end it names nothing.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly struct EntityHandle(int index, int version) : IEquatable<EntityHandle>
{
    public readonly int Index = index;

    /// <summary>Living entities start at 1, so that all zero means none.</summary>
    public readonly int Version = version;

    public static EntityHandle None => default;
    public bool IsNone => Version == 0;

    public bool Equals(EntityHandle other) => Index == other.Index && Version == other.Version;
    public override bool Equals(object? obj) => obj is EntityHandle other && Equals(other);
    public override int GetHashCode() => unchecked((Index * 59209) + Version);
    public static bool operator ==(EntityHandle a, EntityHandle b) => a.Equals(b);
    public static bool operator !=(EntityHandle a, EntityHandle b) => !a.Equals(b);

    /// <summary>The same text on every peer: ids in the raid are made from it.</summary>
    public override string ToString() => IsNone ? "none" : $"#{Index}.{Version}";

    /// <summary>Writes the same text into a buffer of 31 characters or more.</summary>
    internal void TryFormat(Span<char> text, out int length)
    {
        if (IsNone) text.TryWrite($"none", out length);
        else text.TryWrite($"#{Index}.{Version}", out length);
    }
}
