using System.Numerics;

namespace Draskel.Engine;

public static class UiHits
{
    static readonly CanvasWalk walk = new(forFingers: true);
    static readonly List<UiRect> hits = [];

    /// Every hit target under the point, front to back. The list is used again by the next call.
    public static List<UiRect> At(Vector2 screen)
    {
        hits.Clear();
        walk.Go();
        var fromTop = screen with { Y = Device.Window.Y - screen.Y };
        for (var i = walk.Sheets.Length - 1; i >= 0; i--)
        {
            var sheet = walk.Sheets[i];
            for (var k = sheet.Shown.Count - 1; k >= 0; k--)
            {
                var (graphic, rect, around) = sheet.Shown[k];
                if (!graphic.HitTarget || !around.TakesHits || !around.BlocksHits || around.Clip is { } clip && !clip.Contains(fromTop)) continue;
                if (IsUnder(rect, screen, sheet.InWorld) && (hits.Count == 0 || hits[^1] != rect)) hits.Add(rect);
            }
        }
        return hits;
    }

    static bool IsUnder(UiRect rect, Vector2 screen, Canvas? inWorld)
    {
        if (!Matrix3x2.Invert(UiCamera.ToPixels(rect, inWorld), out var back)) return false;
        Vector2 size = rect.Size, place = Vector2.Transform(screen, back) + size * rect.Pivot;
        return place.X >= 0 && place.Y >= 0 && place.X < size.X && place.Y < size.Y;
    }
}
