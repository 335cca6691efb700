using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

// Opens the details or the menu of an item. The details open for a tap on its tile, or while the mouse rests on it. The menu opens for a long press, the right
// mouse button or a key.
public sealed partial class InventoryHandler
{
    private const Key MenuKey = Key.C;

    private readonly HoverDelay _resting = new();
    private ItemDetailView? _details;
    private InventoryItemContextMenu? _menu;

    /// <summary>Null: no details are open.</summary>
    public ItemDetailView? Details => _details.OrNone();

    public void ShowItemDetail(InventoryItemView tile)
    {
        HideItemDetail();
        if (BlockContextMenu) return;
        _details = ItemDetailView.Open(tile, isPeek: false, [.. Buttons(tile)]);
        tile.Chosen = true;
        Vibrations.Selection();
    }

    public void HideItemDetail()
    {
        if (!_details.Alive()) return;
        if (_details!.Tile.Alive()) _details.Tile.Chosen = false;
        _details.Node.Destroy();
        _details = null;
    }

    /// <summary>Called when the player wants to leave a screen. If an item's details are open, Escape closes only these, and leaves the screen the next time. A
    /// click has already closed the details before this is called.</summary>
    public static void Leave(Action hide)
    {
        if (Instance is { Details.IsPeek: false } hands) hands.HideItemDetail();
        else hide();
    }

    /// <summary>Opens a short menu with what can be done with the item.</summary>
    public void ShowContextMenu(InventoryItemView tile)
    {
        HideItemDetail();
        HideContextMenu();
        if (BlockContextMenu || !tile.CanContextMenu()) return;
        _menu = InventoryItemContextMenu.Open(tile);
        tile.Chosen = true;
        Keys.GoOnFrom(tile);
        Vibrations.Selection();
    }

    public void HideContextMenu()
    {
        if (!_menu.Alive()) return;
        if (_menu!.InventoryItemView.Alive()) _menu.InventoryItemView.Chosen = false;
        _menu.Node.Destroy();
        _menu = null;
    }

    /// <summary>Called by a screen that closes: puts back the item that is held there, and closes menu and details.</summary>
    public void PutDown()
    {
        HideContextMenu();
        if (SelectedInventoryItemView is { } tile) PutBack(tile);
        HideItemDetail();
    }

    /// <summary>Shows the details of the item on which the mouse has rested for a moment, or on which the ring is that the player moves with keys.</summary>
    private void Peek()
    {
        if (_menu.Alive()) return;
        var isMenuAsked = IsListening && SelectedInventoryItemView == null && Keys.Down(MenuKey);
        if (isMenuAsked && PointedAt is { IsDiscovered: true, Holder: not null } asked)
        {
            ShowContextMenu(asked);
            return;
        }
        var hasScrolled = Details is { HasScrolled: true };
        if (hasScrolled || _details.Alive() && (!_details!.Tile.Alive() || _details.Tile.Holder == null)) HideItemDetail();
        _resting.Follow(isBusy: hasScrolled || SelectedInventoryItemView != null);
        if (BlockContextMenu || Fingers.IsTouch || !CanInteractWithInventory || Details is { IsPeek: false }) return;
        if (!_resting.HasMoved && !_resting.IsDue || _inventoryViews.Count == 0) return;
        var tile = PointedAt;
        if (_details.Alive() && _details!.Tile == tile) return;
        HideItemDetail();
        if (_resting.IsDue && tile is { IsDiscovered: true, Holder: not null }) _details = ItemDetailView.Open(tile, isPeek: true);
    }

    private static InventoryItemView? PointedAt => (Keys.Pointed?.Node ?? UiHits.Front(Fingers.Cursor))?.Get<InventoryItemView>();

    private IEnumerable<JuicyButton> Buttons(InventoryItemView tile)
    {
        if (!tile.IsMovable) yield break;
        if (tile.EquipmentSlotView != null)
            yield return Button("Unequip", null, () => TryAutoTransfer(tile));
        else if (LoadoutSlot.For(tile.Config.ItemType).Any())
        {
            var (style, key) = IsOutOfDanger ? (ButtonStyle.Next, Key.E) : (ButtonStyle.Own, Key.G);
            yield return Button("Equip", style, () => Equip(tile), key);
        }
        if (tile.InventoryView is { IsInSession: true } && !IsOutOfDanger && OtherGrids(tile).Any())
            yield return Button(tile.InventoryView.Shows(Q.Me) ? "Put away" : "Take", null, () => SendAway(tile));

        if (IsOutOfDanger && tile.Config is WeaponConfig or ArmorConfig) yield return UpgradeButton(tile);
        var canBeScrapped = tile.EquipmentSlotView?.SlotType != EquipmentSlotType.Weapon && tile.Config.ItemType != ItemType.Outfit;
        if (IsOutOfDanger && SellButton.IsOffered && canBeScrapped)
        {
            var scrap = Button($"Scrap for {Upgrades.ScrapValueOf(tile.InventoryItem)}", null, () => Scrap(tile), icon: Icon.Tools);
            scrap.Lettering = Theme.Body;
            yield return scrap;
        }
    }

    private JuicyButton UpgradeButton(InventoryItemView tile)
    {
        var caption = Upgrades.CaptionOf(tile.InventoryItem);
        if (Upgrades.CostOf(tile.InventoryItem) == null) return new() { Caption = caption, Interactable = false };
        ButtonStyle? style = Upgrades.CanPay(tile.InventoryItem) ? null : ButtonStyle.TooDear;
        var button = new JuicyButton { Caption = caption, Lettering = Theme.Body, Style = style };
        button.Clicked.Subscribe(this, () =>
        {
            if (!TryUpgrade(tile)) button.Scaled.FailShake();
        });
        return button;
    }

    private JuicyButton Button(string caption, ButtonStyle? style, Action action, Key key = Key.None, int icon = 0)
    {
        var button = new JuicyButton { Caption = caption, Style = style, Key = key, Icon = icon };
        button.Clicked.Subscribe(this, () =>
        {
            HideItemDetail();
            action();
        });
        return button;
    }
}
