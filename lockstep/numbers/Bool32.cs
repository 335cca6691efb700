/*
 * Wraps an int that the constructor sets to 1 or 0, and converts implicitly from and to bool.
 */
namespace Draskel.Lockstep;

/// <summary>A truth value of four bytes, so that records have the same layout everywhere.</summary>
public readonly struct Bool32(bool value) : IEquatable<Bool32>
{
    private readonly int _value = value ? 1 : 0;

    public static implicit operator bool(Bool32 flag) => flag._value != 0;
    public static implicit operator Bool32(bool flag) => new(flag);

    /// <summary>
    /// Compares truth, not the stored ints: 1 and 2 would both be true and so equal.
    /// </summary>
    public static bool operator ==(Bool32 a, Bool32 b) => (bool)a == (bool)b;
    public static bool operator !=(Bool32 a, Bool32 b) => (bool)a != (bool)b;

    public bool Equals(Bool32 other) => this == other;
    public override bool Equals(object? obj) => obj is Bool32 other && this == other;
    /// <summary>
    /// Equal values need equal hashes, so any nonzero int gives 1.
    /// </summary>
    public override int GetHashCode() => _value != 0 ? 1 : 0;
    public override string ToString() => _value != 0 ? "true" : "false";
}
