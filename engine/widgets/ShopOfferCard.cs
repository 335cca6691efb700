using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Widgets;

/// <summary>An offer of the shop. The shop itself adds the button that buys it.</summary>
public readonly record struct ShopOffer(string Name, ItemLook Item);

public static class ShopOfferCard
{
    public const float Width = 300, Height = 420;
    private const float Rise = 6, Padding = 20;

    public static readonly Vector2 PictureSize = new(260, 220);

    private static readonly Color DrainedPicture = new(120, 130, 155, 150);

    /// <summary>An offer that can be bought. <c>shown</c>: the size of its picture, which shrinks when it is bought.</summary>
    public static void Draw(Painter paint, Rect area, in ShopOffer offer, WidgetState state = default, float shown = 1)
    {
        using var risen = paint.Moved(0, -Rise * Easing.OutCubic(state.Hovered));
        var rarity = offer.Item.Rarity;
        DrawFrame(paint, area, rarity.Border(), state);
        DrawPicture(paint, area, rarity.Ground(), rarity.Border(), offer.Item.Picture, Theme.White, shown);
        DrawText(paint, area, offer, Theme.Text, rarity.Text());

        if (offer.Item.Count > 1 && shown >= 1) CornerBadge.Draw(paint, new Vector2(area.Right - 20, area.Y + 246), $"×{offer.Item.Count}");
    }

    /// <summary>Draws an offer that is sold out until the shop fills up again. <c>scale</c>: the size of the sash with the words "Sold out", while it falls
    /// onto the card.</summary>
    public static void DrawSold(Painter paint, Rect area, in ShopOffer offer, string returns, float scale = 1)
    {
        DrawFrame(paint, area, Theme.Line, default);
        DrawPicture(paint, area, Theme.Line, Theme.Line, offer.Item.Picture, DrainedPicture);
        DrawText(paint, area, offer, Theme.Muted, Theme.Muted);
        paint.Fill(PictureArea(area), Theme.Round, Theme.Ink.Fade(.55f));

        var sash = new Rect(area.X + 30, area.Y + 98, area.Width - 60, 64);
        using (paint.Scaled(sash.Centre, scale))
        {
            paint.Fill(sash, Theme.Round, new Ramp(Theme.Text, Theme.Text.Darker(.12f)), lean: 14);
            paint.Text(Theme.Title, "Sold out", sash.Centre, Theme.Ink.Lighter(.05f), Align.Centre);
        }

        paint.Text(Theme.Caption, returns, ButtonArea(area).Centre, Theme.Muted.Lighter(.1f), Align.Centre);
    }

    public static Rect ButtonArea(Rect area) => new(area.X + Padding, area.Y + 344, area.Width - 2 * Padding, 60);

    private static Rect PictureArea(Rect area) => new(area.X + 12, area.Y + 8, area.Width - 24, 246);

    private static void DrawFrame(Painter paint, Rect area, Color color, WidgetState state)
    {
        var frame = area.Inset(4, 0, 4, 0);
        if (state.Hovered > 0) paint.Blur(area.Moved(0, 8), Theme.Wide, 30, color.Lighter(.2f).Fade(.6f * state.Hovered));
        else paint.Blur(frame.Moved(0, 8), Theme.Wide, 12, Theme.Shade.Fade(.5f));

        paint.Fill(frame, Theme.Wide - 4, new Ramp(Colors.Mix(Theme.Panel.Top, color, .2f), Theme.Panel.Bottom.Lighter(.01f)));
        var edge = new Ramp(color.Lighter(.2f + .3f * state.Hovered), color.Fade(.5f + .5f * state.Hovered));
        paint.Stroke(frame, Theme.Wide - 4, Theme.Border + state.Hovered, edge);
    }

    private static void DrawPicture(Painter paint, Rect area, Color ground, Color glow, string picture, Color tint, float shown = 1)
    {
        var place = PictureArea(area);
        paint.Fill(place, Theme.Round, new Ramp(ground.Darker(.25f), ground.Lighter(.14f)));
        paint.Blur(new Rect(area.X + 60, area.Y + 60, area.Width - 120, 150), 75, 60, glow.Lighter(.5f).Fade(.4f));
        if (shown <= 0) return;
        using var shrunk = paint.Scaled(place.Centre, shown);
        paint.Picture(picture, new Rect(area.X + 20, area.Y + 20, PictureSize.X, PictureSize.Y), tint);
    }

    private static void DrawText(Painter paint, Rect area, in ShopOffer offer, Color name, Color rarity)
    {
        paint.Text(Theme.Label, offer.Name, new Vector2(area.X + 24, area.Y + 282), name);
        paint.Text(Theme.Caption, offer.Item.Rarity.Name(), new Vector2(area.X + 24, area.Y + 314), rarity);
    }
}
