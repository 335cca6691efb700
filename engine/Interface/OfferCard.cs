using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// An offer of the shop, without its button. It comes a little nearer under the mouse.
public class OfferCard : Control
{
    public OfferCard() => TakesRing = false;

    public Offer Offer { get; set; }

    /// How much of its picture is still there, while somebody takes it away.
    public float Shown { get; set; } = 1;

    public bool IsSold { get; set; }

    /// Of the sash that says so.
    public float SashScale { get; set; } = 1;

    /// Below it: when there will be others.
    public string Returns { get; set; } = "";

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (IsSold) Card.DrawSold(paint, area, Offer, Returns, SashScale);
        else Card.Draw(paint, area, Offer, NextState(), Shown);
    }
}
