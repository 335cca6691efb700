using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Everything that a player needs for his first raid, on one card: the keys, or on a touch screen the sticks, and the way out.</summary>
internal sealed class HowToPlay : Component
{
    private const float Width = 1164, Height = 230, Gap = 20, Size = 46;

    private const string Dash = "Dash";

    private static readonly Key[] LowerKeys = [Key.A, Key.S, Key.D];

    private static readonly (string Deed, Action<Painter, Vector2> ByKeys, Action<Painter, Vector2> ByTouch)[] Deeds =
    [
        ("Walk", static (paint, at) =>
        {
            Cap(paint, at - new Vector2(0, Size + 6), Key.W);
            for (var i = -1; i <= 1; i++) Cap(paint, at + new Vector2(i * (Size + 6), 0), LowerKeys[i + 1]);
        }, static (paint, at) => Stick(paint, at, new(-16, -10))),
        ("Aim and shoot", static (paint, at) => Mouse(paint, at - new Vector2(0, 22)), static (paint, at) => Stick(paint, at, new(22, -8))),
        (Dash, static (paint, at) => Cap(paint, at - new Vector2(0, 24), Key.Space, 150), static (paint, at) => Button(paint, at, Icon.Dash)),
        ("Open, take, help", static (paint, at) => Cap(paint, at - new Vector2(0, 24), Key.F), static (paint, at) => Button(paint, at, Icon.Hand)),
    ];

    private static readonly (int Icon, string Text)[] WayOut =
    [
        (Icon.Skull, "Defeat enemies until\nthe way out opens"), (Icon.Helicopter, "Call the helicopter\nfrom the zone"),
        (Icon.Clock, "Hold the zone,\nthen get on board"),
    ];

    private readonly UiRect[] _fields = [.. Deeds.Select(static deed => new UiRect(deed.Deed)
    {
        new Plate(PlateStyle.Field),
        new CustomGraphic((paint, area) => (Fingers.IsTouch ? deed.ByTouch : deed.ByKeys)(paint, area.Centre - new Vector2(0, 8))),
        new UiRect("Words", At.Bottom(0, 36, 256, 40)) { new Text { Value = deed.Deed, Style = Theme.Body } },
    })];

    public static UiRect Build()
    {
        var lesson = new HowToPlay();
        var card = new UiRect("How to play", At.Full()) { lesson };
        foreach (var field in lesson._fields) card.Add(field);
        for (var i = 0; i < WayOut.Length; i++)
            card.Add(new UiRect("Way out", At.Middle((i - 1) * 390, -106, 290, 80))
            {
                new UiRect("Icon", At.Left(34, 0, 44, 44)) { new Image { Sprite = Sprite.Of(WayOut[i].Icon), Color = Theme.Accent } },
                new UiRect("Words", At.Full(74, 0, 0, 0)) { new Text { Value = WayOut[i].Text, Style = Theme.Caption, Align = Corner.Left } },
            });
        return card;
    }

    /// <summary>The dash is only shown to players who have learnt it.</summary>
    protected override void OnEnabled()
    {
        var canDash = SkillTreeManager.Instance is { } skills && skills.UpgradeStats.DashAvailable;
        foreach (var field in _fields) field.Active = canDash || field.Name != Dash;
        UiRect[] shown = [.. _fields.Where(static field => field.Active)];
        var width = (Width + Gap) / shown.Length - Gap;
        for (var i = 0; i < shown.Length; i++)
            shown[i].Place(At.Middle((i - (shown.Length - 1) / 2f) * (width + Gap), 74, width, Height));
    }

    private static void Cap(Painter paint, Vector2 centre, Key key, float width = Size)
    {
        var area = Rect.Around(centre, width, Size);
        paint.Fill(area, Theme.Tight, Theme.Text);
        paint.Text(Theme.Body, Keys.NameOf(key), centre, Theme.Ink, Align.Centre);
    }

    /// <summary>Draws a mouse with its left button marked.</summary>
    private static void Mouse(Painter paint, Vector2 centre)
    {
        var body = Rect.Around(centre, 74, 108);
        paint.Fill(body, 37, Theme.Text);
        paint.Fill(new(body.X + 8, body.Y + 10, 26, 40), 12, Theme.Accent);
        paint.Fill(Rect.Around(centre - new Vector2(0, 24), 6, 30), 3, Theme.Ink);
    }

    private static void Stick(Painter paint, Vector2 centre, Vector2 push)
    {
        centre -= new Vector2(0, 22);
        ThumbStick.DrawBackground(paint, Rect.Around(centre, 120, 120), isUnderThumb: true);
        ThumbStick.DrawHandle(paint, Rect.Around(centre + push, 56, 56), isUnderThumb: true);
    }

    private static void Button(Painter paint, Vector2 centre, int icon)
    {
        centre -= new Vector2(0, 22);
        paint.Disc(centre, 50, Theme.Accent);
        paint.Icon(icon, 52, centre, Theme.Ink);
    }
}
