using System.Numerics;
using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>Converts the raid's fixed-point numbers to floats, with which the client draws and measures, and floats to fixed-point numbers.</summary>
public static class FixedNumbers
{
    public static float ToFloat(this Fixed value) => value.Raw / 65536f;
    public static Vector2 ToVector(this FixedVector2 value) => new(value.X.ToFloat(), value.Y.ToFloat());
    public static Vector3 ToVector(this FixedVector3 value) => new(value.X.ToFloat(), value.Y.ToFloat(), value.Z.ToFloat());

    /// <summary>A quaternion of zeros means no rotation, as in the simulation.</summary>
    public static Quaternion ToRotation(this FixedQuaternion value) => value == default
        ? Quaternion.Identity
        : Quaternion.Normalize(new(value.X.ToFloat(), value.Y.ToFloat(), value.Z.ToFloat(), value.W.ToFloat()));

    public static Fixed ToFixed(this float value) => Fixed.FromRaw((long)MathF.Round(value * 65536));
    public static FixedVector2 ToFixed(this Vector2 value) => new(value.X.ToFixed(), value.Y.ToFixed());
    public static FixedVector3 ToFixed(this Vector3 value) => new(value.X.ToFixed(), value.Y.ToFixed(), value.Z.ToFixed());
}
