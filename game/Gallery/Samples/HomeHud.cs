using Draskel.Engine;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client.Gallery.Samples;

/// What a sample player of the headquarters has come to.
static class HomeHud
{
    public static UiRect Level() => new("Level", At.TopLeft(230, -60, 400, 90)) { new Painted(PaintLevel) };

    public static UiRect Money() => new("Money", At.Full()) { new Painted(PaintMoney) { HitTarget = false } };

    static void PaintLevel(Painter paint, Rect area)
    {
        paint.Glass(area, area.Height / 2);
        LevelDisc.Draw(paint, new(area.X + 45, area.Centre.Y), 6);
        paint.Text(Theme.Label, "Nova", new(area.X + 96, area.Y + 30), Theme.Text);
        paint.Text(Theme.Caption, "1,221 / 1,400", new(area.Right - 28, area.Y + 31), Theme.Muted.Lighter(.2f), Align.Right);
        Bar.Draw(paint, new(area.X + 94, area.Y + 54, 278, 16), .72f, Theme.Accent);
    }

    static void PaintMoney(Painter paint, Rect area)
    {
        const float gap = 24, y = 54;
        var right = area.Right - 32;
        right -= gap + Counter.Draw(paint, new(right, y), Icon.Coins, Theme.Gold, 24650);
        right -= gap + Counter.Draw(paint, new(right, y), Icon.Gem, Theme.Gems, 310);
        Counter.Draw(paint, new(right, y), Icon.Tools, Theme.Scraps, 1284);
    }
}
