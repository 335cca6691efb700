using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The page of a building: what it is for, in the words of the character who wants it, and what it needs.</summary>
public static class BuildingPanel
{
    /// <summary>A condition that must be met first. <c>Note</c>: how far the player is.</summary>
    public readonly record struct Need(string Text, string Note, bool IsMet);

    private const float Width = 560, Top = 112, Margin = 20, Foot = 36;
    private const float Room = Width - 2 * Panels.Margin, NeedsTop = 332, NeedHeight = 64, NeedStep = 72;

    /// <summary><c>face</c>: the speaker's picture, such as "face/jess".</summary>
    public static UiRect Build(string name, string face, string speaker, string words, Need[] needs, Action close)
    {
        var height = NeedsTop + needs.Length * NeedStep + Foot;
        var panel = Panels.Titled(name, Width, height, close);
        panel.Place(At.TopRight(-Margin - Width / 2, -Top - height / 2, Width, height));
        panel.Add(Speech(face, speaker, words));
        panel.Add(new UiRect("Needed", At.Top(0, -310, Room, 32))
        {
            new Text { Value = "Needed", Style = Theme.Caption, Color = Theme.Muted.Lighter(.1f), Align = Corner.Left },
        });
        for (var i = 0; i < needs.Length; i++)
        {
            var need = needs[i];
            panel.Add(new UiRect(need.Text, At.Top(0, -NeedsTop - NeedHeight / 2 - i * NeedStep, Room, NeedHeight))
            {
                HudParts.Drawing((paint, area) => PaintNeed(paint, area, need)),
            });
        }
        return panel;
    }

    private static UiRect Speech(string face, string speaker, string words) => new("Speech", At.Top(0, -196, Room, 152))
    {
        new Plate(PlateStyle.Field),
        new UiRect("Face", At.Left(72, 0, 120, 128)) { HudParts.Drawing((paint, area) => Portrait.Draw(paint, area, face)) },
        new UiRect("Speaker", At.Full(148, 12, 16, 108))
        {
            new Text { Value = speaker, Style = Theme.Caption, Color = Theme.Own.Lighter(.2f), Align = Corner.Left },
        },
        new UiRect("Words", At.Full(148, 46, 12, 8)) { new Text { Value = words, Style = Theme.Body, Align = Corner.TopLeft } },
    };

    private static void PaintNeed(Painter paint, Rect area, in Need need)
    {
        var y = area.Centre.Y;
        var disc = new Vector2(area.X + 34, area.Centre.Y);
        paint.Field(area);
        paint.Disc(disc, 18, need.IsMet ? Theme.Good : Theme.Trough);
        if (need.IsMet) paint.Icon(Icon.Check, Theme.SmallIcon, disc, Theme.Ink);
        else paint.Ring(disc, 18, Theme.Border, Theme.Line);
        paint.Text(Theme.Body, need.Text, new(area.X + 68, y), need.IsMet ? Theme.Text : Theme.Muted.Lighter(.2f));
        paint.Text(Theme.Caption, need.Note, new(area.Right - 20, y), need.IsMet ? Theme.Good.Lighter(.25f) : Theme.Muted, Align.Right);
    }
}
