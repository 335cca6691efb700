using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// <summary>An offer of the shop, without its button. It comes a little nearer under the mouse.</summary>
public class OfferCard : Control
{
    public OfferCard() => TakesRing = false;

    public ShopOffer Offer { get; set; }

    /// <summary>From 0 to 1: the size of its picture, which shrinks when the player buys the item.</summary>
    public float Shown { get; set; } = 1;

    public bool IsSold { get; set; }

    /// <summary>The size of the sash that says that it is sold: 1 once it has fallen into place.</summary>
    public float SashScale { get; set; } = 1;

    /// <summary>The words below a sold offer. They say when there will be new offers.</summary>
    public string Returns { get; set; } = "";

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (IsSold) ShopOfferCard.DrawSold(paint, area, Offer, Returns, SashScale);
        else ShopOfferCard.Draw(paint, area, Offer, NextState(), Shown);
    }
}
