using Draskel.Engine.Shapes;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>An offer on its shelf, with the button that buys it. Two quick taps on the offer buy it as well.</summary>
public sealed class SlotItemShopUI : Component
{
    private const float TakeSeconds = .25f, SoldAfter = 1.5f, SashSeconds = .5f, LookSeconds = .6f;

    private static readonly EffectLook Bought = new Emitter
    {
        Burst = 24, Lifetime = .8f, Speed = 5, Drag = 2.5f, Shape = ParticleShape.Star, Size = .2f, EndSize = .04f, Color = Palette.Gold,
    };

    private readonly ParticleEffect _particleSystemBuy = new() { Look = Bought, WhenFinished = WhenDone.Deactivate };
    private readonly OfferCard _card = new();
    private readonly JuicyButton _buy = new() { OverrideSounds = false };
    private ItemSlotShop? _slot;
    private Price _price;

    /// <summary>From when on this offer can be bought. When it has just replaced another offer, the player's press may have been meant for that one.</summary>
    private float _sellsFrom;

    /// <summary>The shelf on which the offer stands. For a daily deal: the group of items from which it was drawn.</summary>
    public required ShopCategory Category { get; init; }

    /// <summary>The button that buys the offer. Lessons point to it.</summary>
    public JuicyButton BuyButton => _buy;
    public ItemSlotShop? Slot => _slot;
    public Graphic Face => _card;

    /// <summary>The offer can be looked at, but not bought.</summary>
    public bool IsLocked { get => !_buy.Interactable; set => _buy.Interactable = !value; }

    public UiRect Dress() => new("Offer", At.Size(ShopOfferCard.Width, ShopOfferCard.Height))
    {
        this, _card, new UiRect("Buy", At.Top(0, -374, ShopOfferCard.Width - 40, 60)) { _buy },
        new UiRect("Sparks") { Active = false, Layer = Layers.Interface, LocalScale = new(100), Components = { _particleSystemBuy } },
    };

    public void SetItem(ItemSlotShop offer)
    {
        CancelInvoke(SellOut);
        Tweens.Kill(_card);
        if (_slot != null && _slot != offer && Node.ActiveInTree) _sellsFrom = Clock.Time + LookSeconds;
        _slot = offer;
        _price = ShopManager.Instance!.Shop.GetPriceShop(offer.Item);
        var config = GameAssets.Rules.ConfigOf(offer.Item)!;
        _card.Offer = new(ItemManager.GetItem(config.ItemId)!.Name, ItemLookFactory.Of(offer.Item, config));
        FrameOutput.Preload(_card.Offer.Item.Picture, ShopOfferCard.PictureSize);
        _card.Shown = 1;
        _card.SashScale = 1;
        _card.IsSold = offer.State != ItemSlotShop.StateSlot.Available;
        _buy.Node.Active = !_card.IsSold;
        ShowPrice();
    }

    /// <summary>Shows when there will be a new offer here, such as "New deals in 03h12m47s".</summary>
    public void ShowReturn(string text) => _card.Returns = text;

    /// <summary>A copy of the button that buys the offer, for its details.</summary>
    public JuicyButton CopyBuyButton()
    {
        var copy = new JuicyButton { Caption = _buy.Caption, Icon = _buy.Icon, Style = CanPay ? ButtonStyle.Price : ButtonStyle.TooDear };
        copy.Clicked.Subscribe(this, () => Buy(copy, "Not enough resources!"));
        return copy;
    }

    protected override void OnCreated()
    {
        _buy.Clicked.Subscribe(this, Buy);
        ShopManager.OnItemBuy.Subscribe(this, CheckItemBuy);
        ResourceManager.OnAmountChanged.Subscribe(this, (_, _, _) => ShowPrice());
    }

    protected override void OnDisabled() => _particleSystemBuy.Node.Active = false;

    private bool CanPay => ResourceManager.Instance!.CanBuy(_price);

    private void ShowPrice()
    {
        if (_slot == null) return;
        var isFree = _price.Amount == 0;
        _buy.Caption = isFree ? "FREE" : $"{_price.Amount:N0}";
        _buy.Icon = isFree ? 0 : Icon.Coins;
        _buy.Style = isFree ? ButtonStyle.Next : CanPay ? ButtonStyle.Price : ButtonStyle.TooDear;
    }

    public void Buy() => Buy(_buy, "Not enough money:");

    private void Buy(JuicyButton pressed, string tooDear)
    {
        // The offer may be gone already, if the player has tapped twice.
        if (_slot!.State != ItemSlotShop.StateSlot.Available || Clock.Time < _sellsFrom) return;
        if (ShopManager.Instance!.TryBuyItem(_slot.Item, out var reason)) return;
        pressed.Scaled.FailShake();
        Sounds.Play("ui.refused");
        var missing = _price.Amount - (ResourceManager.Instance!.Wallet.GetResource(_price.ResourceData)?.Amount ?? 0);
        UIManager.Toast(reason == Shop.ReasonCantBuy.NoSpace ? "Not enough space!" : $"{tooDear} {missing:N0} <sprite name=gold> more");
    }

    private void CheckItemBuy(InventoryItem item, bool equipped)
    {
        if (_slot?.Item.InstanceId != item.InstanceId || !Node.Active) return;
        _buy.Node.Active = false;
        Sounds.Play("ui.buy");
        Tweens.To(_card, () => _card.Shown, share => _card.Shown = share, 0, TakeSeconds).Ease(Ease.InBack).OnComplete(() => Celebrate(equipped));
    }

    private void Celebrate(bool equipped)
    {
        _particleSystemBuy.Node.Active = true;
        _particleSystemBuy.Play();
        if (DamageNumbersDisplayer.Instance is { } words)
        {
            var word = equipped ? words.EquippedUI : Category == ShopCategory.FreeItem ? words.FreeItemUI : words.AddToStashUI;
            word.Spawn(Node.Position).Node.SetParent(Node);
        }

        Invoke(SellOut, SoldAfter);
    }

    private void SellOut()
    {
        _card.IsSold = true;
        _card.SashScale = 2;
        Tweens.To(_card, () => _card.SashScale, scale => _card.SashScale = scale, 1, SashSeconds).Ease(Ease.OutBounce);
    }
}
