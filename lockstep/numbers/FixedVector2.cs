/*
 * A point or direction in a plane, whose sums, differences and scaling work on each component
 * alone. Lengths, unit vectors and dot products instead pass through `Flat` to the code of
 * `FixedVector3`, so both types share one rounding and one treatment of very long vectors.
 */
namespace Draskel.Lockstep;

public struct FixedVector2(Fixed x, Fixed y) : IEquatable<FixedVector2>
{
    public Fixed X = x;
    public Fixed Y = y;

    public static FixedVector2 Zero => default;
    public static FixedVector2 One => new(1, 1);
    public static FixedVector2 Right => new(1, 0);
    public static FixedVector2 Up => new(0, 1);

    public readonly Fixed SqrLength => Flat.SqrLength;
    /// <summary>
    /// For (3, 4) the raw squares add up to 25 * 2^32, whose whole root is 5 * 2^16, which is
    /// exactly 5.
    /// </summary>
    public readonly Fixed Length => Flat.Length;

    /// <summary>The vector with length 1. A zero vector stays zero.</summary>
    public readonly FixedVector2 Normalized
    {
        get
        {
            var unit = Flat.Normalized;
            return new(unit.X, unit.Y);
        }
    }

    /// <summary>The same point on the ground: <c>Y</c> becomes z.</summary>
    public readonly FixedVector3 XOY => new(X, 0, Y);

    /// <summary>
    /// The third component must stay 0, or it would count in the lengths and leak into
    /// `Normalized`, which drops it.
    /// </summary>
    private readonly FixedVector3 Flat => new(X, Y, 0);

    public static FixedVector2 operator +(FixedVector2 a, FixedVector2 b) => new(a.X + b.X, a.Y + b.Y);
    public static FixedVector2 operator -(FixedVector2 a, FixedVector2 b) => new(a.X - b.X, a.Y - b.Y);
    public static FixedVector2 operator -(FixedVector2 a) => new(-a.X, -a.Y);
    public static FixedVector2 operator *(FixedVector2 a, Fixed b) => new(a.X * b, a.Y * b);
    public static FixedVector2 operator /(FixedVector2 a, Fixed b) => new(a.X / b, a.Y / b);
    public static bool operator ==(FixedVector2 a, FixedVector2 b) => a.X == b.X && a.Y == b.Y;
    public static bool operator !=(FixedVector2 a, FixedVector2 b) => !(a == b);

    /// <summary>
    /// The products are added before the single shift, which rounds down: raw 1 times raw -1 gives
    /// raw -1, not 0.
    /// </summary>
    public static Fixed Dot(FixedVector2 a, FixedVector2 b) => FixedVector3.Dot(a.Flat, b.Flat);
    public static Fixed Distance(FixedVector2 a, FixedVector2 b) => (a - b).Length;
    public static Fixed SqrDistance(FixedVector2 a, FixedVector2 b) => (a - b).SqrLength;

    public readonly bool Equals(FixedVector2 other) => this == other;
    public override readonly bool Equals(object? obj) => obj is FixedVector2 other && this == other;
    /// <summary>
    /// Uses the same fields as `==`, so changing `X` or `Y` of a stored key changes its hash.
    /// </summary>
    public override readonly int GetHashCode() => unchecked((X.GetHashCode() * 31) + Y.GetHashCode() + 16337);
    public override readonly string ToString() => $"({X}, {Y})";
}
