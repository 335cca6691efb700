using System.Numerics;
using Raylib_cs;

namespace Draskel.Engine.Rendering;

/// <summary>What a camera can see: the space between six planes.</summary>
internal readonly struct ViewFrustum
{
    private readonly Vector4 _left, _right, _bottom, _top, _near, _far;

    public ViewFrustum(in Matrix4x4 toPicture)
    {
        ToPicture = toPicture;
        Vector4 x = new(toPicture.M11, toPicture.M21, toPicture.M31, toPicture.M41),
            y = new(toPicture.M12, toPicture.M22, toPicture.M32, toPicture.M42);
        Vector4 z = new(toPicture.M13, toPicture.M23, toPicture.M33, toPicture.M43),
            w = new(toPicture.M14, toPicture.M24, toPicture.M34, toPicture.M44);
        _left = Plane(w + x);
        _right = Plane(w - x);
        _bottom = Plane(w + y);
        _top = Plane(w - y);
        _near = Plane(w + z);
        _far = Plane(w - z);
    }

    public Matrix4x4 ToPicture { get; }

    /// <summary>Whether the camera may see something of the box. Can also be true for a box just outside of the picture, but is never false for one
    /// inside.</summary>
    public bool Sees(in BoundingBox box)
    {
        Vector3 middle = (box.Min + box.Max) / 2, half = (box.Max - box.Min) / 2;
        return Touches(_left, middle, half) && Touches(_right, middle, half) && Touches(_bottom, middle, half)
            && Touches(_top, middle, half) && Touches(_near, middle, half) && Touches(_far, middle, half);
    }

    public bool Sees(Vector3 middle, float radius)
    {
        var at = new Vector4(middle, 1);
        return Vector4.Dot(_left, at) > -radius && Vector4.Dot(_right, at) > -radius && Vector4.Dot(_bottom, at) > -radius
            && Vector4.Dot(_top, at) > -radius && Vector4.Dot(_near, at) > -radius && Vector4.Dot(_far, at) > -radius;
    }

    private static bool Touches(in Vector4 plane, Vector3 middle, Vector3 half) =>
        Vector4.Dot(plane, new(middle, 1)) > -Vector3.Dot(Vector3.Abs(new(plane.X, plane.Y, plane.Z)), half);

    /// <summary>Scaled so that its product with a point is a distance.</summary>
    private static Vector4 Plane(Vector4 plane) => plane / new Vector3(plane.X, plane.Y, plane.Z).Length();
}
