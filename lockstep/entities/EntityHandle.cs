using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>Refers to an entity. A handle may be kept after its entity was destroyed: it then refers to nothing, even if a new entity has the same
/// index.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly struct EntityHandle(int index, int version) : IEquatable<EntityHandle>
{
    public readonly int Index = index;

    /// <summary>Tells apart the entities that have had the same index. It starts at 1. 0: the handle refers to no entity.</summary>
    public readonly int Version = version;

    public static EntityHandle None => default;
    public bool IsNone => Version == 0;

    public bool Equals(EntityHandle other) => Index == other.Index && Version == other.Version;
    public override bool Equals(object? obj) => obj is EntityHandle other && Equals(other);
    public override int GetHashCode() => unchecked((Index * 59209) + Version);
    public static bool operator ==(EntityHandle a, EntityHandle b) => a.Equals(b);
    public static bool operator !=(EntityHandle a, EntityHandle b) => !a.Equals(b);

    /// <summary>This text must be the same on every peer: ids in the raid are made from it.</summary>
    public override string ToString() => IsNone ? "none" : $"#{Index}.{Version}";

    /// <summary>Writes the text of <c>ToString</c> into <c>text</c>, which needs room for it: 31 characters are always enough.</summary>
    internal void TryFormat(Span<char> text, out int length)
    {
        if (IsNone) text.TryWrite($"none", out length);
        else text.TryWrite($"#{Index}.{Version}", out length);
    }
}
