using System.Numerics;

namespace Draskel.Engine;

/// <summary>Rotations as pitch, yaw and roll in degrees, applied as the simulation does: roll, then pitch, then yaw.</summary>
public static class Angles
{
    public static Quaternion Rotation(Vector3 degrees) => Rotation(degrees.X, degrees.Y, degrees.Z);

    public static Quaternion Rotation(float pitch, float yaw, float roll) => Quaternion.CreateFromYawPitchRoll(
        float.DegreesToRadians(yaw), float.DegreesToRadians(pitch), float.DegreesToRadians(roll));

    /// <summary>The rotation that turns forward to <c>direction</c>, and up as near to <c>up</c> as it can be. Zero directions give no rotation.</summary>
    public static Quaternion Looking(Vector3 direction, Vector3 up)
    {
        if (direction.LengthSquared() < 1e-10f) return Quaternion.Identity;
        if (Vector3.Cross(direction, up).LengthSquared() < 1e-10f) up = new(up.Z, up.X, up.Y);
        return Quaternion.CreateFromRotationMatrix(Matrix4x4.CreateWorld(Vector3.Zero, -direction, up));
    }

    /// <summary>The pitch, yaw and roll of a rotation, each from 0 to 360.</summary>
    public static Vector3 Of(Quaternion q)
    {
        // Looking straight up or down, yaw and roll are the same turn: all of it counts as yaw.
        var sine = 2 * (q.W * q.X - q.Y * q.Z);
        if (MathF.Abs(sine) > .99999f)
            return Positive(MathF.CopySign(MathF.PI / 2, sine), 2 * MathF.Atan2(q.Y, q.W), 0);

        return Positive(MathF.Asin(sine),
            MathF.Atan2(2 * (q.W * q.Y + q.X * q.Z), 1 - 2 * (q.X * q.X + q.Y * q.Y)),
            MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z)));
    }

    private static Vector3 Positive(float pitch, float yaw, float roll) => new(Positive(pitch), Positive(yaw), Positive(roll));

    private static float Positive(float radians) => radians < 0 ? float.RadiansToDegrees(radians) + 360 : float.RadiansToDegrees(radians);
}
