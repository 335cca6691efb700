using System.Numerics;
using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// <summary>Draws all canvases over the world.</summary>
internal static class CanvasPainter
{
    /// <summary>How far shadows and glows reach out, in canvas units.</summary>
    private const float Reach = 64;

    // Into how many steps a pixel is divided. Places are rounded to these steps first, so that neighbours at nearly the same place end up at the same whole
    // pixel.
    private const float Finest = 64;

    public static void Draw(Painter paint)
    {
        if (FrameOutput.AreWordsSeen)
        {
            WorldText.DrawAll(paint);
            FloatingText.DrawAll(paint);
        }
        using var walk = CanvasWalk.Go();
        var window = new Rect(0, 0, Device.Window.X, Device.Window.Y);
        foreach (ref readonly var shown in walk.Shown)
            if (FrameOutput.AreWordsSeen || shown.Around.Sheet.InWorld == null) Draw(paint, shown, window);
        paint.Unplace();
    }

    private static void Draw(Painter paint, in Shown shown, Rect window)
    {
        var graphic = shown.Graphic!;
        var rect = shown.Rect;
        var around = shown.Around;
        var alpha = around.Alpha * graphic.Color.A / 255;
        if (alpha <= 0) return;
        if (rect == null)
        {
            paint.Place(Matrix3x2.CreateScale(Canvas.Scale), isCrisp: true, alpha, around.Clip);
            graphic.Paint(paint, window);
            return;
        }

        var toPixels = UiCamera.FromTopLeft(rect, around.Sheet.InWorld);
        var size = rect.Size;
        if (!IsSeen(toPixels, size, around.Clip?.Common(window) ?? window)) return;

        if (!IsAtRest(graphic, toPixels))
        {
            paint.Place(toPixels, isCrisp: false, alpha, around.Clip);
            graphic.Paint(paint, new(around.Shift.X, around.Shift.Y, size.X, size.Y));
            return;
        }

        // All places count from the window's corner, so that edges that touch are rounded to the same pixel.
        var scale = IsNear(toPixels.M11, Canvas.Scale) ? Canvas.Scale : toPixels.M11;
        var corner = Vector2.Round((toPixels.Translation + around.Nudge) * Finest) / (Finest * scale) + around.Shift;
        paint.Place(Matrix3x2.CreateScale(scale), isCrisp: true, alpha, around.Clip);
        graphic.Paint(paint, new(corner.X, corner.Y, size.X, size.Y));
    }

    /// <summary>Whether a graphic is upright and neither grows nor shrinks since the last frame. Remembers its scale for the next one. Only a graphic at rest
    /// gets letters that are drawn for its exact size.</summary>
    private static bool IsAtRest(Graphic graphic, in Matrix3x2 toPixels)
    {
        var before = graphic.ShownScale;
        graphic.ShownScale = toPixels.M11;
        return IsUpright(toPixels) && (IsNear(toPixels.M11, Canvas.Scale) || IsNear(toPixels.M11, before));
    }

    private static bool IsUpright(in Matrix3x2 toPixels) =>
        toPixels.M11 > 0 && IsNear(toPixels.M11, toPixels.M22) && IsNear(toPixels.M12, 0) && IsNear(toPixels.M21, 0);

    private static bool IsSeen(in Matrix3x2 toPixels, Vector2 size, Rect window)
    {
        var middle = Vector2.Transform(size / 2, toPixels);
        var half = size / 2 + new Vector2(Reach);
        var reach = new Vector2(MathF.Abs(toPixels.M11) * half.X + MathF.Abs(toPixels.M21) * half.Y,
            MathF.Abs(toPixels.M12) * half.X + MathF.Abs(toPixels.M22) * half.Y);
        return middle.X + reach.X > window.X && middle.X - reach.X < window.Right
            && middle.Y + reach.Y > window.Y && middle.Y - reach.Y < window.Bottom;
    }

    private static bool IsNear(float one, float other) => MathF.Abs(one - other) < 1e-3f;
}
