using System.Numerics;

namespace Draskel.Engine;

public readonly record struct Bounds(Vector3 Centre, Vector3 Size)
{
    public Vector3 Min => Centre - Size / 2;
    public Vector3 Max => Centre + Size / 2;

    /// <summary>The radius of a ball around it.</summary>
    public float Radius => Size.Length() / 2;

    /// <summary>The box around this box after <c>place</c> has moved, turned and scaled it.</summary>
    public Bounds Placed(in Matrix4x4 place) => new(Vector3.Transform(Centre, place),
        Vector3.Abs(new(place.M11, place.M12, place.M13)) * Size.X
        + Vector3.Abs(new(place.M21, place.M22, place.M23)) * Size.Y
        + Vector3.Abs(new(place.M31, place.M32, place.M33)) * Size.Z);

    public Bounds Around(in Bounds other)
    {
        Vector3 min = Vector3.Min(Min, other.Min), max = Vector3.Max(Max, other.Max);
        return new((min + max) / 2, max - min);
    }
}
