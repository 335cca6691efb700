namespace Draskel.Lockstep;

/// <summary>The convex outline of something that stands or lies on the ground, seen from above.</summary>
public sealed class Outline
{
    private Outline(ReadOnlySpan<FixedVector2> corners)
    {
        Corners = [.. corners];
        Points = new GroundPoint[corners.Length];
        for (var i = 0; i < corners.Length; i++) Points[i] = PlanarGraph.Snap(corners[i]);
        Lowest = new(Points.Min(point => point.X), Points.Min(point => point.Z));
        Highest = new(Points.Max(point => point.X), Points.Max(point => point.Z));
    }

    /// <summary>The corners in counter-clockwise order, seen with x to the right and z up.</summary>
    public IReadOnlyList<FixedVector2> Corners { get; }

    internal GroundPoint[] Points { get; }

    /// <summary>The lowest x and the lowest z of all points: a corner of the rectangle around them.</summary>
    internal GroundPoint Lowest { get; }

    /// <summary>The highest x and the highest z of all points.</summary>
    internal GroundPoint Highest { get; }

    /// <summary>A rectangle, turned clockwise by so many degrees.</summary>
    public static Outline Box(FixedVector2 centre, FixedVector2 size, Fixed degrees)
    {
        // 2^64 is a full turn.
        var turn = (ulong)degrees.Raw * 781874935307;
        var (sine, cosine) = (FixedMath.SinOfTurn(turn), FixedMath.CosOfTurn(turn));
        return new([Corner(-1, -1), Corner(1, -1), Corner(1, 1), Corner(-1, 1)]);

        FixedVector2 Corner(int right, int up)
        {
            // These are twice the distances from the centre. Halving the size here would lose the last bit of an odd number.
            long x = size.X.Raw * right, z = size.Y.Raw * up;
            return new(centre.X + Half(x * cosine + z * sine), centre.Y + Half(z * cosine - x * sine));
        }

        static Fixed Half(long twice) => Fixed.FromRaw((twice + FixedMath.FineOne) >> (FixedMath.FineBits + 1));
    }

    /// <summary>The octagon around a circle.</summary>
    public static Outline Around(FixedVector2 centre, Fixed radius)
    {
        // Half of an octagon's side is the radius times the tangent of 22.5 degrees.
        var half = radius * Fixed.FromRaw(27146);
        return new(
        [
            At(half, -radius), At(radius, -half), At(radius, half), At(half, radius),
            At(-half, radius), At(-radius, half), At(-radius, -half), At(-half, -radius),
        ]);

        FixedVector2 At(Fixed x, Fixed z) => centre + new FixedVector2(x, z);
    }
}
