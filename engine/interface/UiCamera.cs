using System.Numerics;

namespace Draskel.Engine;

/// <summary>The camera that draws the interface. The middle of the window is the world's origin.</summary>
public static class UiCamera
{
    /// <summary>In pixels from the bottom left.</summary>
    public static Vector2 ToScreen(Vector3 world) => new Vector2(world.X, world.Y) * PerUnit + Device.Window / 2;

    public static Vector3 ToWorld(Vector2 screen, float depth) => new((screen - Device.Window / 2) / PerUnit, depth);

    /// <summary>Converts a place in the interface's world to canvas units from the top left, with y down, as <c>Painter</c> needs them.</summary>
    internal static Vector2 ToCanvas(Vector3 world)
    {
        var screen = ToScreen(world);
        return new Vector2(screen.X, Device.Window.Y - screen.Y) / Canvas.Scale;
    }

    private static float PerUnit => UiRect.PerUnit * Canvas.Scale;

    /// <summary>Converts places in a rectangle, relative to its pivot, to pixels from the bottom left.</summary>
    internal static Matrix3x2 ToPixels(UiRect rect, Canvas? inWorld)
    {
        var world = rect.World;
        if (inWorld != null) return InWorld(world, inWorld);
        var middle = Device.Window / 2;
        return new(world.M11 * PerUnit, world.M12 * PerUnit, world.M21 * PerUnit, world.M22 * PerUnit,
            world.M41 * PerUnit + middle.X, world.M42 * PerUnit + middle.Y);
    }

    /// <summary>Converts places in a rectangle, relative to its upper left corner, to pixels from the top left. Both have y down, as <c>Painter</c> needs
    /// them.</summary>
    internal static Matrix3x2 FromTopLeft(UiRect rect, Canvas? inWorld)
    {
        Vector2 size = rect.Size, corner = new(-size.X * rect.Pivot.X, size.Y * (1 - rect.Pivot.Y));
        var up = ToPixels(rect, inWorld);
        var start = Vector2.Transform(corner, up);
        return new(up.M11, -up.M12, -up.M21, up.M22, start.X, Device.Window.Y - start.Y);
    }

    /// <summary>Converts places in a rectangle that stands in the world to pixels. All zeros if it is behind the camera, so that it is neither seen nor
    /// hit.</summary>
    private static Matrix3x2 InWorld(in Matrix4x4 place, Canvas canvas)
    {
        if (CameraRig.Game.OrNone() is not { } camera) return default;
        if (canvas.Upright) return OnScreen(place, canvas.Node, camera);

        // The scale and the slant are measured at the rectangle's pivot and used for all of it: a canvas is too small for perspective to show.
        if (!IsSeen(camera, place.Translation, out var start)) return default;
        IsSeen(camera, place.Translation + new Vector3(place.M11, place.M12, place.M13), out var right);
        IsSeen(camera, place.Translation + new Vector3(place.M21, place.M22, place.M23), out var up);
        return new(right.X - start.X, right.Y - start.Y, up.X - start.X, up.Y - start.Y, start.X, start.Y);
    }

    private static Matrix3x2 OnScreen(in Matrix4x4 place, Node canvas, Camera camera)
    {
        if (!IsSeen(camera, canvas.Position, out var start) || !Matrix4x4.Invert(canvas.World, out var back)) return default;
        var within = place * back;
        var size = canvas.Scale.X * PerUnit;
        return new(within.M11 * size, within.M12 * size, within.M21 * size, within.M22 * size,
            within.M41 * size + start.X, within.M42 * size + start.Y);
    }

    /// <summary>The pixel at which a place of the world shows. False: it is behind the camera.</summary>
    internal static bool IsSeen(Camera camera, Vector3 place, out Vector2 pixel)
    {
        var viewport = camera.ToViewport(place);
        pixel = new Vector2(viewport.X, viewport.Y) * Device.Window;
        return viewport.Z > 0;
    }
}
