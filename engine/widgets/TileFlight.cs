using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Widgets;

/// <summary>An item that flies into its cells, and lands there with a flash.</summary>
public static class TileFlight
{
    private const float Length = .45f, FlashLength = .3f, Bow = 90, Start = .35f, Tilt = .5f;

    /// <summary><c>cells</c>: where it lands.</summary>
    public static void Draw(Painter paint, Rect cells, Vector2 from, in ItemLook item, float age)
    {
        var share = Easing.Share(age, 0, Length);
        var way = Easing.OutCubic(share);
        if (share < 1)
        {
            Slot.DrawFootprint(paint, cells, fits: true);
            for (var back = 4; back > 0; back--)
                paint.Disc(At(from, cells.Centre, way - .07f * back), 30 - 5 * back, Theme.Text.Fade(.55f - .11f * back));
        }
        using (paint.Moved(At(from, cells.Centre, way) - cells.Centre))
        using (paint.Turned(cells.Centre, Tilt * (1 - way)))
        using (paint.Scaled(cells.Centre, Start + (1 - Start) * way))
            Tile.Draw(paint, cells, item, held: MathF.Sin(MathF.PI * share));
        if (share == 1) DrawFlash(paint, cells, item.Rarity, age - Length);
    }

    private static void DrawFlash(Painter paint, Rect cells, Rarity rarity, float age)
    {
        var gone = Easing.Share(age, 0, FlashLength);
        if (gone == 1) return;
        var ring = cells.Inset(Slot.Gap - 14 * gone);
        paint.Stroke(ring, Theme.Round + 10 * gone, Theme.Ring, rarity.Border().Lighter(.5f).Fade(1 - gone));
    }

    private static Vector2 At(Vector2 from, Vector2 to, float way)
    {
        way = MathF.Max(0, way);
        return Vector2.Lerp(from, to, way) - new Vector2(0, Bow * MathF.Sin(MathF.PI * way));
    }
}
