using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Widgets;

/// A value of an item beside that of the one which is worn.
public readonly record struct Stat(string Name, float Value, float Worn, float Most, string Unit = "", bool LessIsBetter = false);

public static class Comparison
{
    public const float Height = 44;
    const float NameWidth = 140, ValueWidth = 76, DeltaWidth = 68;

    public static void Draw(Painter paint, Rect row, in Stat stat)
    {
        var y = row.Centre.Y;
        paint.Text(Theme.Caption, stat.Name, new(row.X, y), Theme.Muted.Lighter(.15f));

        var bar = new Rect(row.X + NameWidth, y - 8, row.Width - NameWidth - ValueWidth - DeltaWidth, 16);
        var delta = stat.Value - stat.Worn;
        var color = delta == 0 ? Theme.Muted : delta > 0 != stat.LessIsBetter ? Theme.Good : Theme.Danger;
        Bar.Draw(paint, bar, MathF.Max(stat.Value, stat.Worn) / stat.Most, delta == 0 ? Theme.Gems : color);
        if (delta != 0)
        {
            // What both have lies over it.
            var room = bar.Inset(3);
            var shared = room with { Width = MathF.Max(room.Height, room.Width * MathF.Min(stat.Value, stat.Worn) / stat.Most) };
            paint.Fill(shared, room.Height / 2, new Ramp(Theme.Gems.Lighter(.28f), Theme.Gems));
        }

        paint.Text(Theme.Caption, $"{stat.Value:0.#}{stat.Unit}", new(row.Right - DeltaWidth, y), Theme.Text, Align.Right);
        if (delta == 0) return;
        var width = paint.Text(Theme.Caption, $"{MathF.Abs(delta):0.#}", new Vector2(row.Right, y), color.Lighter(.3f), Align.Right);
        paint.Icon(delta > 0 ? Icon.ArrowUp : Icon.ArrowDown, Theme.SmallIcon, new(row.Right - width - 14, y), color.Lighter(.2f));
    }
}
