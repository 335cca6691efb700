using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>A set of physics layers: bit n stands for layer n.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly struct LayerMask(int bits) : IEquatable<LayerMask>
{
    public readonly int Bits = bits;

    public static LayerMask None => default;
    public static LayerMask All => new(-1);
    public static LayerMask Of(int layer) => new(1 << layer);

    public bool Contains(int layer) => (Bits & (1 << layer)) != 0;

    public static LayerMask operator |(LayerMask a, LayerMask b) => new(a.Bits | b.Bits);
    public static LayerMask operator &(LayerMask a, LayerMask b) => new(a.Bits & b.Bits);
    public static LayerMask operator ~(LayerMask mask) => new(~mask.Bits);

    public bool Equals(LayerMask other) => Bits == other.Bits;
    public override bool Equals(object? obj) => obj is LayerMask other && Equals(other);
    public override int GetHashCode() => Bits;
    public static bool operator ==(LayerMask a, LayerMask b) => a.Bits == b.Bits;
    public static bool operator !=(LayerMask a, LayerMask b) => a.Bits != b.Bits;
    public override string ToString() => $"layers {Bits:x8}";
}
