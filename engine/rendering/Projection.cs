using System.Numerics;
using Raylib_cs;

namespace Draskel.Engine.Rendering;

/// <summary>Computes the matrices from the world to the picture. The library's own matrices depend on which target was opened last.</summary>
internal static class Projection
{
    private const float Near = .5f, Far = 300;

    /// <summary><c>aspect</c>: how much wider than high the picture is.</summary>
    public static Matrix4x4 ToPicture(this in Camera3D camera, float aspect, float near = Near, float far = Far) =>
        Matrix4x4.CreateLookAt(camera.Position, camera.Target, camera.Up) * (camera.Projection == CameraProjection.Perspective
            ? Perspective(camera.FovY, aspect, near, far)
            : Orthographic(camera.FovY, aspect, near, far));

    private static Matrix4x4 Perspective(float degrees, float aspect, float near, float far)
    {
        var scale = 1 / MathF.Tan(float.DegreesToRadians(degrees) / 2);
        return new(
            scale / aspect, 0, 0, 0,
            0, scale, 0, 0,
            0, 0, (far + near) / (near - far), -1,
            0, 0, 2 * far * near / (near - far), 0);
    }

    private static Matrix4x4 Orthographic(float height, float aspect, float near, float far) => new(
        2 / (height * aspect), 0, 0, 0,
        0, 2 / height, 0, 0,
        0, 0, 2 / (near - far), 0,
        0, 0, (far + near) / (near - far), 1);
}
