using System.Numerics;
using Raylib_cs;

namespace Draskel.Engine.Rendering;

/// <summary>What a camera can see: the space between six planes.</summary>
readonly struct ViewFrustum
{
    readonly Vector4 left, right, bottom, top, near, far;

    public ViewFrustum(in Matrix4x4 toPicture)
    {
        ToPicture = toPicture;
        Vector4 x = new(toPicture.M11, toPicture.M21, toPicture.M31, toPicture.M41),
            y = new(toPicture.M12, toPicture.M22, toPicture.M32, toPicture.M42);
        Vector4 z = new(toPicture.M13, toPicture.M23, toPicture.M33, toPicture.M43),
            w = new(toPicture.M14, toPicture.M24, toPicture.M34, toPicture.M44);
        left = Plane(w + x);
        right = Plane(w - x);
        bottom = Plane(w + y);
        top = Plane(w - y);
        near = Plane(w + z);
        far = Plane(w - z);
    }

    public Matrix4x4 ToPicture { get; }

    /// <summary>Whether the camera may see something of the box. Can also be true for a box just outside of the picture, but is never false for one
    /// inside.</summary>
    public bool Sees(in BoundingBox box)
    {
        Vector3 middle = (box.Min + box.Max) / 2, half = (box.Max - box.Min) / 2;
        return Touches(left, middle, half) && Touches(right, middle, half) && Touches(bottom, middle, half)
            && Touches(top, middle, half) && Touches(near, middle, half) && Touches(far, middle, half);
    }

    public bool Sees(Vector3 middle, float radius)
    {
        var at = new Vector4(middle, 1);
        return Vector4.Dot(left, at) > -radius && Vector4.Dot(right, at) > -radius && Vector4.Dot(bottom, at) > -radius
            && Vector4.Dot(top, at) > -radius && Vector4.Dot(near, at) > -radius && Vector4.Dot(far, at) > -radius;
    }

    static bool Touches(in Vector4 plane, Vector3 middle, Vector3 half) =>
        Vector4.Dot(plane, new(middle, 1)) > -Vector3.Dot(Vector3.Abs(new(plane.X, plane.Y, plane.Z)), half);

    /// <summary>Scaled so that its product with a point is a distance.</summary>
    static Vector4 Plane(Vector4 plane) => plane / new Vector3(plane.X, plane.Y, plane.Z).Length();
}
