namespace Draskel.Lockstep;

/// <summary>A rotation. All zero, as in a new component, leaves vectors as they are.</summary>
public struct FixedQuaternion(Fixed x, Fixed y, Fixed z, Fixed w) : IEquatable<FixedQuaternion>
{
    public Fixed X = x;
    public Fixed Y = y;
    public Fixed Z = z;
    public Fixed W = w;

    public static FixedQuaternion Identity => new(0, 0, 0, 1);

    /// <summary>The opposite rotation, if this one has length 1.</summary>
    public readonly FixedQuaternion Inverse => new(-X, -Y, -Z, W);

    /// <summary>The rotation that turns by <c>b</c> first, then by <c>a</c>.</summary>
    public static FixedQuaternion operator *(FixedQuaternion a, FixedQuaternion b) => new(
        Round(a.W.Raw * b.X.Raw + a.X.Raw * b.W.Raw + a.Y.Raw * b.Z.Raw - a.Z.Raw * b.Y.Raw),
        Round(a.W.Raw * b.Y.Raw + a.Y.Raw * b.W.Raw + a.Z.Raw * b.X.Raw - a.X.Raw * b.Z.Raw),
        Round(a.W.Raw * b.Z.Raw + a.Z.Raw * b.W.Raw + a.X.Raw * b.Y.Raw - a.Y.Raw * b.X.Raw),
        Round(a.W.Raw * b.W.Raw - a.X.Raw * b.X.Raw - a.Y.Raw * b.Y.Raw - a.Z.Raw * b.Z.Raw));

    public static FixedVector3 operator *(FixedQuaternion q, FixedVector3 v)
    {
        // Rotates by the formula v + w t + u x t with t = 2 u x v, where u is the quaternion's vector part. t has 24 fraction bits here.
        var x = (q.Y.Raw * v.Z.Raw - q.Z.Raw * v.Y.Raw) >> 7;
        var y = (q.Z.Raw * v.X.Raw - q.X.Raw * v.Z.Raw) >> 7;
        var z = (q.X.Raw * v.Y.Raw - q.Y.Raw * v.X.Raw) >> 7;
        return new(
            v.X + RoundTurned(q.W.Raw * x + q.Y.Raw * z - q.Z.Raw * y),
            v.Y + RoundTurned(q.W.Raw * y + q.Z.Raw * x - q.X.Raw * z),
            v.Z + RoundTurned(q.W.Raw * z + q.X.Raw * y - q.Y.Raw * x));

        static Fixed RoundTurned(long value) => Fixed.FromRaw((value + (1L << 23)) >> 24);
    }

    public static bool operator ==(FixedQuaternion a, FixedQuaternion b) => a.X == b.X && a.Y == b.Y && a.Z == b.Z && a.W == b.W;
    public static bool operator !=(FixedQuaternion a, FixedQuaternion b) => !(a == b);

    /// <summary>Angles in degrees: roll about z first, then pitch about x, then yaw about y.</summary>
    public static FixedQuaternion Euler(Fixed pitch, Fixed yaw, Fixed roll)
    {
        var (sinX, cosX) = HalfAngle(pitch);
        var (sinY, cosY) = HalfAngle(yaw);
        var (sinZ, cosZ) = HalfAngle(roll);
        return new(
            Fine(Times(cosY, sinX, cosZ) + Times(sinY, cosX, sinZ)),
            Fine(Times(sinY, cosX, cosZ) - Times(cosY, sinX, sinZ)),
            Fine(Times(cosY, cosX, sinZ) - Times(sinY, sinX, cosZ)),
            Fine(Times(cosY, cosX, cosZ) + Times(sinY, sinX, sinZ)));

        static long Times(long a, long b, long c) => (a * b >> FixedMath.FineBits) * c >> FixedMath.FineBits;
    }

    public static FixedQuaternion Euler(FixedVector3 degrees) => Euler(degrees.X, degrees.Y, degrees.Z);

    public static FixedQuaternion AngleAxis(Fixed degrees, FixedVector3 axis)
    {
        var (sine, cosine) = HalfAngle(degrees);
        var unit = FineVector.Unit(axis);
        return new(Fine(unit.X * sine >> FixedMath.FineBits), Fine(unit.Y * sine >> FixedMath.FineBits),
            Fine(unit.Z * sine >> FixedMath.FineBits), Fine(cosine));
    }

    /// <summary>Finds the upright rotation that looks along <c>forward</c>. False: <c>forward</c> is zero, and the caller keeps the old rotation.</summary>
    public static bool TryLookRotation(FixedVector3 forward, out FixedQuaternion rotation)
    {
        rotation = Identity;
        if (forward == default) return false;

        var look = FineVector.Unit(forward);
        var ground = (long)FixedMath.WholeSqrt((ulong)(look.X * look.X + look.Z * look.Z));
        var (sinY, cosY) = HalfAngleOf(look.X, look.Z, ground);
        var (sinX, cosX) = HalfAngleOf(-look.Y, ground, FixedMath.FineOne);
        rotation = new(
            Fine(cosY * sinX >> FixedMath.FineBits), Fine(sinY * cosX >> FixedMath.FineBits),
            Fine(-sinY * sinX >> FixedMath.FineBits), Fine(cosY * cosX >> FixedMath.FineBits));
        return true;
    }

    /// <summary>Like <c>TryLookRotation</c>, for directions that should never be zero. For a zero one it gives <c>Identity</c>.</summary>
    public static FixedQuaternion LookRotation(FixedVector3 forward)
    {
        TryLookRotation(forward, out var rotation);
        return rotation;
    }

    /// <summary>In degrees, from 0 to 180.</summary>
    public static Fixed Angle(FixedQuaternion a, FixedQuaternion b)
    {
        var difference = b * a.Inverse;
        var sine = new FixedVector3(difference.X, difference.Y, difference.Z).Length;
        return FixedMath.TurnToDegrees(2 * FixedMath.TurnOf(sine.Raw, Math.Abs(difference.W.Raw)));
    }

    /// <summary>Turns toward <c>to</c>, by at most so many degrees.</summary>
    public static FixedQuaternion RotateTowards(FixedQuaternion from, FixedQuaternion to, Fixed maxDegrees)
    {
        // Returns early, without calculating angles: most objects already have the rotation that they should have.
        if (from == to) return to;
        var angle = Angle(from, to);
        if (angle <= maxDegrees) return to;
        return maxDegrees <= 0 ? from : SlerpUnclamped(from, to, maxDegrees / angle);
    }

    /// <summary>Turns the short way round. <c>t</c> is clamped to the range from 0 to 1.</summary>
    public static FixedQuaternion Slerp(FixedQuaternion from, FixedQuaternion to, Fixed t) => SlerpUnclamped(from, to, Fixed.Clamp01(t));

    public static FixedQuaternion SlerpUnclamped(FixedQuaternion from, FixedQuaternion to, Fixed t)
    {
        if (t == Fixed.One) return to;
        var cosine = (from.X.Raw * to.X.Raw + from.Y.Raw * to.Y.Raw + from.Z.Raw * to.Z.Raw + from.W.Raw * to.W.Raw) >> 2;
        if (cosine < 0) (to, cosine) = (new(-to.X, -to.Y, -to.Z, -to.W), -cosine);

        // These four are the part of `to` that is at right angles to `from`, with 30 fraction bits.
        var x = Aside(from.X, to.X, cosine);
        var y = Aside(from.Y, to.Y, cosine);
        var z = Aside(from.Z, to.Z, cosine);
        var w = Aside(from.W, to.W, cosine);
        var sine = (long)FixedMath.WholeSqrt((ulong)(x * x + y * y + z * z + w * w));
        if (sine == 0) return from;

        var turn = (ulong)(FixedMath.TurnOf(sine, cosine) * t.Raw) << (32 - Fixed.FractionBits);
        var (along, aside) = (FixedMath.CosOfTurn(turn), FixedMath.SinOfTurn(turn));
        return new(Blend(from.X, x), Blend(from.Y, y), Blend(from.Z, z), Blend(from.W, w));

        static long Aside(Fixed from, Fixed to, long cosine) => (to.Raw << 14) - (from.Raw * cosine >> Fixed.FractionBits);
        Fixed Blend(Fixed from, long part) => Fine((from.Raw * along >> Fixed.FractionBits) + aside * part / sine);
    }

    public readonly bool Equals(FixedQuaternion other) => this == other;
    public override readonly bool Equals(object? obj) => obj is FixedQuaternion other && this == other;
    public override readonly int GetHashCode() =>
        unchecked((((((X.GetHashCode() * 31) + Y.GetHashCode()) * 31) + Z.GetHashCode()) * 31) + W.GetHashCode());
    public override readonly string ToString() => $"({X}, {Y}, {Z}, {W})";

    private static Fixed Round(long product) => Fixed.FromRaw((product + (1L << 15)) >> 16);
    private static Fixed Fine(long fine) => Fixed.FromRaw(FixedMath.RoundFine(fine));

    private static (long Sine, long Cosine) HalfAngle(Fixed degrees)
    {
        var half = (ulong)((long)FixedMath.ToTurn(degrees * FixedMath.DegreesToRadians) >> 1);
        return (FixedMath.SinOfTurn(half), FixedMath.CosOfTurn(half));
    }

    /// <summary>The sine and cosine of half an angle. <c>sine</c> and <c>cosine</c>: those of the whole angle, multiplied by <c>length</c>.</summary>
    private static (long Sine, long Cosine) HalfAngleOf(long sine, long cosine, long length)
    {
        // Half of a zero angle is zero, which needs no square root. If `length` is zero, there is no angle, and zero is used as well.
        if (length == 0 || (sine == 0 && cosine >= 0)) return (0, FixedMath.FineOne);
        var half = cosine >= 0 ? FineVector.Unit(sine, length + cosine, 0)
            : sine >= 0 ? FineVector.Unit(length - cosine, sine, 0)
            : FineVector.Unit(cosine - length, -sine, 0);
        return (half.X, half.Y);
    }
}
