using Draskel.Engine.Shapes;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>An offer on its shelf, with the button that buys it. Two quick taps on the offer buy it as well.</summary>
public sealed class SlotItemShopUI : Component
{
    const float TakeSeconds = .25f, SoldAfter = 1.5f, SashSeconds = .5f, LookSeconds = .6f;

    static readonly EffectLook bought = new Emitter
    {
        Burst = 24, Lifetime = .8f, Speed = 5, Drag = 2.5f, Shape = ParticleShape.Star, Size = .2f, EndSize = .04f, Color = Palette.Gold,
    };

    readonly ParticleEffect _particleSystemBuy = new() { Look = bought, WhenFinished = WhenDone.Deactivate };
    readonly OfferCard card = new();
    readonly JuicyButton buy = new() { OverrideSounds = false };
    ItemSlotShop? slot;
    Price price;

    /// <summary>From when on this offer can be bought. When it has just replaced another offer, the player's press may have been meant for that one.</summary>
    float sellsFrom;

    /// <summary>The shelf on which the offer stands. For a daily deal: the group of items from which it was drawn.</summary>
    public required ShopCategorie Categorie { get; init; }

    /// <summary>The button that buys the offer. Lessons point to it.</summary>
    public JuicyButton BuyButton => buy;
    public ItemSlotShop? Slot => slot;
    public Graphic Face => card;

    /// <summary>The offer can be looked at, but not bought.</summary>
    public bool IsLocked { get => !buy.Interactable; set => buy.Interactable = !value; }

    public UiRect Dress() => new("Offer", At.Size(ShopOfferCard.Width, ShopOfferCard.Height))
    {
        this, card, new UiRect("Buy", At.Top(0, -374, ShopOfferCard.Width - 40, 60)) { buy },
        new UiRect("Sparks") { Active = false, Layer = Layers.Interface, LocalScale = new(100), Components = { _particleSystemBuy } },
    };

    public void SetItem(ItemSlotShop offer)
    {
        CancelInvoke(SellOut);
        Tweens.Kill(card);
        if (slot != null && slot != offer && Node.ActiveInTree) sellsFrom = Clock.Time + LookSeconds;
        slot = offer;
        price = ShopManager.Instance!.Shop.GetPriceShop(offer.Item);
        var config = GameAssets.Rules.ConfigOf(offer.Item)!;
        card.Offer = new(ItemManager.GetItem(config.ID)!.Name, ItemLookFactory.Of(offer.Item, config));
        FrameOutput.Preload(card.Offer.Item.Picture, ShopOfferCard.PictureSize);
        card.Shown = 1;
        card.SashScale = 1;
        card.IsSold = offer.state != ItemSlotShop.StateSlot.Available;
        buy.Node.Active = !card.IsSold;
        ShowPrice();
    }

    /// <summary>Shows when there will be a new offer here, such as "New deals in 03h12m47s".</summary>
    public void ShowReturn(string text) => card.Returns = text;

    /// <summary>A copy of the button that buys the offer, for its details.</summary>
    public JuicyButton CopyBuyButton()
    {
        var copy = new JuicyButton { Caption = buy.Caption, Icon = buy.Icon, Style = CanPay ? ButtonStyle.Price : ButtonStyle.TooDear };
        copy.Clicked.Subscribe(this, () => Buy(copy, "Not enough resources!"));
        return copy;
    }

    protected override void OnCreated()
    {
        buy.Clicked.Subscribe(this, Buy);
        ShopManager.OnItemBuy.Subscribe(this, CheckItemBuy);
        ResourceManager.onAmountChanged.Subscribe(this, (_, _, _) => ShowPrice());
    }

    protected override void OnDisabled() => _particleSystemBuy.Node.Active = false;

    bool CanPay => ResourceManager.Instance!.CanBuy(price);

    void ShowPrice()
    {
        if (slot == null) return;
        var isFree = price.Amount == 0;
        buy.Caption = isFree ? "FREE" : $"{price.Amount:N0}";
        buy.Icon = isFree ? 0 : Icon.Coins;
        buy.Style = isFree ? ButtonStyle.Next : CanPay ? ButtonStyle.Price : ButtonStyle.TooDear;
    }

    public void Buy() => Buy(buy, "Not enough money:");

    void Buy(JuicyButton pressed, string tooDear)
    {
        // The offer may be gone already, if the player has tapped twice.
        if (slot!.state != ItemSlotShop.StateSlot.Available || Clock.Time < sellsFrom) return;
        if (ShopManager.Instance!.TryBuyItem(slot.Item, out var reason)) return;
        pressed.scaled.FailShake();
        Sounds.Play("ui.refused");
        var missing = price.Amount - (ResourceManager.Instance!.Wallet.GetResource(price.resourceData)?.amount ?? 0);
        UIManager.Toast(reason == Shop.ReasonCantBuy.NoSpace ? "Not enough space!" : $"{tooDear} {missing:N0} <sprite name=gold> more");
    }

    void CheckItemBuy(InventoryItem item, bool equipped)
    {
        if (slot?.Item.InstanceID != item.InstanceID || !Node.Active) return;
        buy.Node.Active = false;
        Sounds.Play("ui.buy");
        Tweens.To(card, () => card.Shown, share => card.Shown = share, 0, TakeSeconds).Ease(Ease.InBack).OnComplete(() => Celebrate(equipped));
    }

    void Celebrate(bool equipped)
    {
        _particleSystemBuy.Node.Active = true;
        _particleSystemBuy.Play();
        if (DamageNumbersDisplayer.Instance is { } words)
        {
            var word = equipped ? words.EQUIPED_UI : Categorie == ShopCategorie.FreeItem ? words.FREEITEM_UI : words.ADDTOSTASH_UI;
            word.Spawn(Node.Position).Node.SetParent(Node);
        }

        Invoke(SellOut, SoldAfter);
    }

    void SellOut()
    {
        card.IsSold = true;
        card.SashScale = 2;
        Tweens.To(card, () => card.SashScale, scale => card.SashScale = scale, 1, SashSeconds).Ease(Ease.OutBounce);
    }
}
