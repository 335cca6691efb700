/*
 * Draws the amount and its icon as one group, centred 18 below the tile.
 */
using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>How much an item was sold for, shown below its tile.</summary>
public static class Proceeds
{
    public static void Draw(Painter paint, Rect tile, int amount, int icon, Color color)
    {
        var centre = new Vector2(tile.Centre.X, tile.Bottom + 18);
        TemporaryText text = $"+{amount:N0}";
        // The extra 32 hold the icon, whose middle is 12 from the right end. The group thus stays
        // centred however long the number is.
        var width = paint.Width(Theme.Caption, text.Text) + 32;
        paint.Text(Theme.Caption, text, centre - new Vector2(width / 2, 0), color.Lighter(.25f));
        paint.Icon(icon, Theme.SmallIcon, centre + new Vector2(width / 2 - 12, 0), color);
    }
}
