using System.Numerics;

namespace Draskel.Engine;

/// The camera that draws the interface. The middle of the window is the world's origin.
public static class UiCamera
{
    /// In pixels from the bottom left.
    public static Vector2 ToScreen(Vector3 world) => new Vector2(world.X, world.Y) * PerUnit + Device.Window / 2;

    public static Vector3 ToWorld(Vector2 screen, float depth) => new((screen - Device.Window / 2) / PerUnit, depth);

    static float PerUnit => UiRect.PerUnit * Canvas.Scale;

    /// From places in a rectangle, counted from its pivot, to pixels from the bottom left.
    /// In the world it holds near the pivot: a canvas is small enough to look the same all over.
    internal static Matrix3x2 ToPixels(UiRect rect, bool isInWorld)
    {
        var world = rect.World;
        if (isInWorld) return ThroughGameCamera(world);
        var middle = Device.Window / 2;
        return new(world.M11 * PerUnit, world.M12 * PerUnit, world.M21 * PerUnit, world.M22 * PerUnit,
            world.M41 * PerUnit + middle.X, world.M42 * PerUnit + middle.Y);
    }

    /// The same as painters count: from the upper left corner of the rectangle to pixels from the top left, both with y down.
    internal static Matrix3x2 FromTopLeft(UiRect rect, bool isInWorld)
    {
        Vector2 size = rect.Size, corner = new(-size.X * rect.Pivot.X, size.Y * (1 - rect.Pivot.Y));
        var up = ToPixels(rect, isInWorld);
        var start = Vector2.Transform(corner, up);
        return new(up.M11, -up.M12, -up.M21, up.M22, start.X, Device.Window.Y - start.Y);
    }

    static Matrix3x2 ThroughGameCamera(in Matrix4x4 world)
    {
        if (CameraRig.Game.OrNone() is not { } camera) return default;
        var start = Seen(camera, world.Translation);
        var right = Seen(camera, world.Translation + new Vector3(world.M11, world.M12, world.M13)) - start;
        var up = Seen(camera, world.Translation + new Vector3(world.M21, world.M22, world.M23)) - start;
        return new(right.X, right.Y, up.X, up.Y, start.X, start.Y);
    }

    static Vector2 Seen(Camera camera, Vector3 place)
    {
        var viewport = camera.ToViewport(place);
        return new Vector2(viewport.X, viewport.Y) * Device.Window;
    }
}
