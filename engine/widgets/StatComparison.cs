using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Widgets;

/// <summary>A value of an item, beside the same value of the item that is worn. <c>Gain</c>: what the next level of the first item adds.</summary>
public readonly record struct Stat(
    string Name, float Value, float Worn, float Most, string Unit = "", bool LessIsBetter = false, float Gain = 0);

public static class StatComparison
{
    public const float Height = 44;
    private const float NameWidth = 140, ValueWidth = 76, DeltaWidth = 68, Gap = 8;

    public static void Draw(Painter paint, Rect row, in Stat stat)
    {
        var y = row.Centre.Y;
        paint.Text(Theme.Caption, stat.Name, new(row.X, y), Theme.Muted.Lighter(.15f));

        var delta = stat.Value - stat.Worn;
        var value = row.Right - DeltaWidth;
        var number = $"{stat.Value:0.#}{stat.Unit}";
        if (stat.Gain > 0)
        {
            // The gain stands to the right of the value. If there is no difference to the worn item, the gain takes the place of the difference.
            var gain = $"+{stat.Gain:0.#}";
            if (delta != 0) value -= paint.Width(Theme.Caption, gain) + Gap;
            paint.Text(Theme.Caption, gain, new(value + Gap, y), Theme.Gold);
        }
        var right = MathF.Min(row.Right - DeltaWidth - ValueWidth, value - paint.Width(Theme.Caption, number) - Gap);
        var bar = new Rect(row.X + NameWidth, y - 8, right - row.X - NameWidth, 16);
        var isBetter = delta > 0 != stat.LessIsBetter;
        var color = delta == 0 ? Theme.Muted : isBetter ? Theme.Good : Theme.Danger;
        Bar.Draw(paint, bar, MathF.Max(stat.Value, stat.Worn) / stat.Most, delta == 0 ? Theme.Gems : color);
        if (delta != 0)
        {
            // The part that both items have is drawn over the bar.
            var room = bar.Inset(3);
            var shared = room with { Width = MathF.Max(room.Height, room.Width * MathF.Min(stat.Value, stat.Worn) / stat.Most) };
            paint.Fill(shared, room.Height / 2, new Ramp(Theme.Gems.Lighter(.28f), Theme.Gems));
        }

        paint.Text(Theme.Caption, number, new(value, y), Theme.Text, Align.Right);
        if (delta == 0) return;
        var width = paint.Text(Theme.Caption, $"{MathF.Abs(delta):0.#}", new Vector2(row.Right, y), color.Lighter(.3f), Align.Right);
        paint.Icon(delta > 0 ? Icon.ArrowUp : Icon.ArrowDown, Theme.SmallIcon, new(row.Right - width - 14, y), color.Lighter(.2f));
    }
}
