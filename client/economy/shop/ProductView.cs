using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Offers one currency for another, or for an advertisement.</summary>
public sealed class ProductView : Component
{
    private const float Width = 560, Height = 240, Gap = 16;

    /// <summary>How many offers fit below each other. Further ones stand beside them.</summary>
    private const int Rows = 3;
    private const float DoubleClickSeconds = .5f;

    private readonly JuicyButton _buy = new();
    private readonly Text _nameText = new() { Style = Theme.Label, Align = Corner.Left, Wraps = false, HitTarget = false };
    private int _secondsLeft = -1;

    /// <summary>From when on the next press buys again. An earlier one belongs to a double click.</summary>
    private float _sellsFrom;

    public required Product Product { get; init; }

    /// <summary>Builds the shelf on which these offers stand. <c>title</c>: how far its title is below the upper edge.</summary>
    public static UiRect BuildShelf(float height, float title = 35)
    {
        var products = GameAssets.All.All.OfType<Product>().OrderBy(static product => product.PriceType != Product.PriceKind.Rewarded).ToArray();
        var columns = Math.Max(1, (products.Length + Rows - 1) / Rows);
        var shelf = new UiRect("Exchange", At.Size(columns * (Width + Gap) + Gap, height))
        {
            HudParts.Drawing((paint, area) =>
            {
                paint.Panel(area);
                Heading.Draw(paint, new(area.X + 20, area.Y + title), "Exchange");
            }),
        };
        for (var i = 0; i < products.Length; i++)
        {
            var x = (i / Rows - (columns - 1) / 2f) * (Width + Gap);
            shelf.Add(new ProductView { Product = products[i] }.Dress(At.Top(x, -84 - Height / 2 - i % Rows * (Height + Gap), Width, Height)));
        }
        return shelf;
    }

    protected override void OnCreated()
    {
        _buy.Clicked.Subscribe(this, TryPurchase);
        ShopManager.OnPurchased.Subscribe(this, _ => ShowPrice());
        ResourceManager.OnAmountChanged.Subscribe(this, (_, _, _) => ShowPrice());
    }

    protected override void OnStarted() => ShowPrice();

    protected override void OnFrame()
    {
        var left = (int)Math.Ceiling(ShopManager.Instance!.Products.TimeBeforeEnable(Product).TotalSeconds);
        if (left == _secondsLeft) return;
        _secondsLeft = left;
        _nameText.Value = left > 0 ? $"Next favor in {Extender.ToDHMS(left)}" : Product.DisplayName;
        ShowPrice();
    }

    private UiRect Dress(At at) => new(Product.Name, at)
    {
        this, HudParts.Drawing(PaintCard),
        new UiRect("Name", At.TopLeft(388, -54, 320, 50)) { _nameText },
        new UiRect("Buy", At.BottomLeft(380, 60, 304, 72)) { _buy },
    };

    private void ShowPrice()
    {
        var products = ShopManager.Instance!.Products;
        var isOffered = !products.IsPurchased(Product);
        _buy.Interactable = isOffered && _secondsLeft <= 0;
        _buy.Caption = isOffered ? products.GetPriceString(Product) : "Purchased";
        _buy.Icon = isOffered && Product.PriceType == Product.PriceKind.Rewarded ? Icon.Radio : 0;
        var isTooDear = Product.PriceType == Product.PriceKind.Resource && !ResourceManager.Instance!.CanBuy(products.PriceOf(Product));
        _buy.Style = isTooDear ? ButtonStyle.TooDear : null;
    }

    private void TryPurchase()
    {
        if (Clock.Time < _sellsFrom) return;
        if (ShopManager.Instance!.TryPurchase(Product))
        {
            _sellsFrom = Clock.Time + DoubleClickSeconds;
            if (Product.PriceType != Product.PriceKind.Rewarded) Sounds.Play("ui.buy");
            return;
        }

        ((UiRect)Node).FailShake();
        Sounds.Play("ui.refused");
    }

    private void PaintCard(Painter paint, Rect area)
    {
        var (icon, color) = CurrencyLook.Of((Product as ProductCurrency)?.Resource ?? default);
        paint.Field(area);
        paint.Stroke(area, Theme.Round, Theme.Edge, color.Fade(.4f));
        var disc = new Vector2(area.X + 116, area.Centre.Y);
        paint.Blur(Rect.Around(disc, 130), 65, 40, color.Fade(.3f));
        paint.Disc(disc, 76, color.Fade(.16f));
        paint.Icon(icon, 84, disc, color);
        paint.Text(Theme.Title, $"x{Product.Amount}", new(area.X + 228, area.Y + 108), color.Lighter(.2f));
    }
}
