using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>The player's level, and how much experience he has toward the next one. The experience that he has just won is paler.</summary>
public static class LevelBar
{
    public const float Height = 72;

    public static void Draw(Painter paint, Rect area, int level, int before, int now, int whole)
    {
        LevelDisc.Draw(paint, new Vector2(area.X + 36, area.Centre.Y), level);
        var bar = new Rect(area.X + 92, area.Centre.Y + 2, area.Width - 92, 28);
        paint.Text(Theme.Caption, $"Level {level}", new Vector2(bar.X + 4, bar.Y - 18), Theme.Text);
        paint.Text(Theme.Caption, $"{now:N0} / {whole:N0}", new Vector2(bar.Right - 4, bar.Y - 18), Theme.Muted.Lighter(.2f), Align.Right);
        Bar.Draw(paint, bar, (float)before / whole, Theme.Accent, ghost: (float)now / whole);
    }
}
