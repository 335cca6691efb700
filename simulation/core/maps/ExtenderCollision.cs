namespace Draskel.Simulation;

/// <summary>A turned box: its centre, its three directions and its eight corners.</summary>
public sealed class OrientedBox(FixedVector3 position)
{
    public FixedVector3 Position => position;
    public FixedVector3[] Axes { get; private set; } = [FixedVector3.Right, FixedVector3.Up, FixedVector3.Forward];
    public FixedVector3[] Vertices { get; private set; } = new FixedVector3[8];

    public void SetAxes(FixedVector3[] axes) => Axes = axes;

    /// <summary><c>rotation</c>: degrees.</summary>
    public void SetAxes(FixedVector3 rotation)
    {
        var turn = FixedQuaternion.Euler(rotation);
        Axes = [turn * FixedVector3.Right, turn * FixedVector3.Up, turn * FixedVector3.Forward];
    }

    /// <summary><c>size</c>: the whole box, along its own axes.</summary>
    public void SetVertices(FixedVector3 size)
    {
        var (x, y, z) = (Axes[0] * (size.X / 2), Axes[1] * (size.Y / 2), Axes[2] * (size.Z / 2));
        Vertices =
        [
            position - x - y - z, position + x - y - z, position + x + y - z, position - x + y - z,
            position - x - y + z, position + x - y + z, position + x + y + z, position - x + y + z,
        ];
    }
}

/// <summary>Whether two shapes overlap: spheres, and boxes turned any way.</summary>
public static class ExtenderCollision
{
    public static bool IsCollide(
        FixedVector3 posCollider1, in ColliderAvoidanceGenerate collider1,
        FixedVector3 posCollider2, in ColliderAvoidanceGenerate collider2) =>
        (collider1.ShapeType, collider2.ShapeType) switch
        {
            (ShapeType.Sphere, ShapeType.Sphere) =>
                collider1.SphereRadius + collider2.SphereRadius >= FixedVector3.Distance(posCollider1, posCollider2),
            (ShapeType.Sphere, ShapeType.Box) => IsNear(posCollider1, collider1.SphereRadius, posCollider2, collider2),
            (ShapeType.Box, ShapeType.Sphere) => IsNear(posCollider2, collider2.SphereRadius, posCollider1, collider1),
            (ShapeType.Box, ShapeType.Box) => CheckCollision(CubeOf(posCollider1, collider1), CubeOf(posCollider2, collider2)),
            _ => false,
        };

    /// <summary>Whether two turned boxes overlap. If they don't, or only touch, there is a plane between them that is perpendicular to one of these 15
    /// axes.</summary>
    public static bool CheckCollision(OrientedBox a, OrientedBox b)
    {
        Span<FixedVector3> axes = stackalloc FixedVector3[15];
        a.Axes.CopyTo(axes);
        b.Axes.CopyTo(axes[3..]);
        for (var i = 0; i < 3; i++)
        {
            for (var j = 0; j < 3; j++) axes[6 + (i * 3) + j] = FixedVector3.Cross(a.Axes[i], b.Axes[j]);
        }

        return ProjectionHasOverlap(axes, a.Vertices, b.Vertices);
    }

    /// <summary>The point of a turned box nearest to another point.</summary>
    public static FixedVector3 GetClosestPointSphereBox(
        FixedVector3 posSphere, FixedVector3 posBox, FixedVector3 boxSize, FixedVector3 boxRotation)
    {
        var turn = FixedQuaternion.Euler(boxRotation);
        var within = turn.Inverse * (posSphere - posBox);
        var half = boxSize / 2;
        return posBox + (turn * new FixedVector3(
            Fixed.Clamp(within.X, -half.X, half.X), Fixed.Clamp(within.Y, -half.Y, half.Y), Fixed.Clamp(within.Z, -half.Z, half.Z)));
    }

    private static bool ProjectionHasOverlap(
        ReadOnlySpan<FixedVector3> axes, ReadOnlySpan<FixedVector3> aVertices, ReadOnlySpan<FixedVector3> bVertices)
    {
        foreach (var axis in axes)
        {
            // An axis is zero if it was made from two parallel edges. In that case the axes of the faces, which were checked before, are enough.
            if (axis.SqrLength.Raw <= 1) return true;
            var (aMin, aMax) = Span(aVertices, axis);
            var (bMin, bMax) = Span(bVertices, axis);
            if (Fixed.Min(aMax, bMax) <= Fixed.Max(aMin, bMin)) return false;
        }

        return true;
    }

    private static (Fixed Min, Fixed Max) Span(ReadOnlySpan<FixedVector3> vertices, FixedVector3 axis)
    {
        var min = Fixed.MaxValue;
        var max = Fixed.MinValue;
        foreach (var vertex in vertices)
        {
            var at = FixedVector3.Dot(vertex, axis);
            min = Fixed.Min(min, at);
            max = Fixed.Max(max, at);
        }

        return (min, max);
    }

    private static bool IsNear(FixedVector3 ball, Fixed radius, FixedVector3 at, in ColliderAvoidanceGenerate box) =>
        radius >= FixedVector3.Distance(ball, GetClosestPointSphereBox(ball, at, box.BoxExtents, box.OffsetRotation));

    private static OrientedBox CubeOf(FixedVector3 at, in ColliderAvoidanceGenerate box)
    {
        var cube = new OrientedBox(at);
        cube.SetAxes(box.OffsetRotation);
        cube.SetVertices(box.BoxExtents);
        return cube;
    }
}
