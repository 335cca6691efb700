namespace Draskel.Client;

/// <summary>Shows the details of an offer in the shop: while the mouse or the keys' focus rests on it, or after a tap.</summary>
internal sealed class OfferDetails(ScrollArea shelves) : Component
{
    private readonly HoverDelay _resting = new();
    private Vector2 _seen;
    private ItemDetailView? _details;

    /// <summary>Closes the open details. Escape and the back button call this first, and leave the shop only if it returns false: no details were open, or only
    /// those that close by themselves.</summary>
    public bool TryClose()
    {
        var wasPinned = IsPinned;
        Close();
        return wasPinned;
    }

    /// <summary>The details were opened by a tap, and stay until they are closed.</summary>
    private bool IsPinned => _details.Alive() && !_details!.IsPeek;

    protected override void OnCreated()
    {
        Fingers.Updated.Subscribe(this, finger =>
        {
            if (finger.WentDown && (!_details.Alive() || UiHits.Front(finger.Position)?.InParents<ItemDetailView>() != _details)) Close();
        });
        Fingers.Tapped.Subscribe(this, Tap);
        ShopManager.OnItemBuy.Subscribe(this, (_, _) => Close());
        ShopManager.OnRefresh.Subscribe(this, Close);
    }

    protected override void OnDisabled() => Close();

    protected override void OnFrame()
    {
        var hasScrolled = shelves.Normalized != _seen;
        _seen = shelves.Normalized;
        if (hasScrolled) Close();
        _resting.Follow(isBusy: hasScrolled);
        if (Fingers.IsTouch || IsPinned) return;
        if (!_resting.HasMoved && !_resting.IsDue) return;

        var offer = (Keys.Pointed?.Node ?? UiHits.Front(Fingers.Cursor))?.InParents<SlotItemShopUI>();
        if (_details.Alive() && _details!.Subject == offer?.Face) return;
        Close();
        if (_resting.IsDue && offer != null) Open(offer, isPeek: true);
    }

    private void Tap(Finger finger)
    {
        if (finger.Index is not (0 or Finger.LeftButton) || finger.DistanceFromStart >= .5f) return;
        if (UiHits.Front(finger.Position) is not { } front || front.Get<OfferCard>() == null) return;
        if (front.InParents<SlotItemShopUI>() is not { } offer) return;
        if (offer.IsLocked) Vibrations.Warning();
        else if (finger.TapCount == 1) Open(offer, isPeek: false, offer.CopyBuyButton());
        else if (finger.TapCount == 2) offer.Buy();
    }

    private void Open(SlotItemShopUI offer, bool isPeek, params ReadOnlySpan<JuicyButton> buttons)
    {
        Close();
        if (offer.Slot is { State: ItemSlotShop.StateSlot.Available, Item: var item })
            _details = ItemDetailView.Open(offer.Face, item, isPeek, buttons);
    }

    private void Close()
    {
        if (_details.Alive()) _details!.Node.Destroy();
        _details = null;
    }
}
