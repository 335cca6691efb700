/*
 * Holds the calls and divides a panel into a grid of four columns and three rows, filled row by
 * row.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Art;

public readonly record struct SquadCall(string Text, int Icon);

/// <summary>Short calls to other players: their words, and the place of each button in the panel.</summary>
public static class SquadCallPanel
{
    public const float Width = 900, Height = 260;
    private const int Columns = 4, Rows = 3;
    private const float Padding = 16, Gap = 10;

    /// <summary>
    /// Eleven calls for twelve places. More than twelve would put buttons below the panel.
    /// </summary>
    public static readonly SquadCall[] Barks =
    [
        new("Yes!", Icon.Check), new("No!", Icon.Cross), new("Group up!", Icon.Users), new("Don't shoot!", Icon.Hand),
        new("Help!", Icon.Bell), new("Love it!", Icon.Heart), new("Danger!", Icon.Warning), new("Need loot!", Icon.Box),
        new("Need healing!", Icon.Syringe), new("Take this!", Icon.Gift), new("Let's Draskel!", Icon.Helicopter),
    ];

    public static Rect ButtonArea(Rect panel, int index)
    {
        var room = panel.Inset(Padding);
        // One Gap is added because the last button needs none after it. At 900 × 260 the step is
        // 219.5, buttons are 209.5 wide, and the fourth ends exactly at 868, the room's width.
        float width = (room.Width + Gap) / Columns, height = (room.Height + Gap) / Rows;
        return new Rect(room.X + index % Columns * width, room.Y + index / Columns * height, width - Gap, height - Gap);
    }
}
