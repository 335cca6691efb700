/*
 * Fills the screen with a grid of tiles, then draws sprites over it that drift to the right.
 * Nothing is kept between frames: each place follows from the index and the time alone.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Shapes;

namespace Draskel.Client.Gallery.Screens;

/// <summary>Draws 920 tiles and 600 sprites from a single texture, to measure how long even the simplest picture takes.</summary>
internal sealed class PlainSprites : Scene
{
    private const int Columns = 40, Rows = 23, Sprites = 600;
    private const float Side = 48;

    private static readonly string[] Tiles = ["box_small", "box_safe", "box_crate", "barrel"],
        Items = ["coin", "grenade", "heal_kit", "pistol", "pot"];

    public override void Draw(Painter paint, float time)
    {
        // Index 41 lands in column 1, row 1, at (48, 48). Since 40 is a multiple of four, each
        // column repeats one picture.
        for (var i = 0; i < Columns * Rows; i++)
            paint.Picture(Tiles[i % Tiles.Length], new Rect(i % Columns * Side, i / Columns * Side, Side, Side));
        for (var i = 0; i < Sprites; i++)
        {
            // The remainder brings a sprite that passes the right edge back to the left.
            var x = (ValueNoise.At(i, 1) * Screen.Width + time * 60) % Screen.Width;
            paint.Picture(Items[i % Items.Length], new Rect(x - Side / 2, ValueNoise.At(i, 2) * Screen.Height - Side / 2, Side, Side));
        }
    }
}
