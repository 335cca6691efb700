/*
 * Shows the weapon of one inventory tile and lets the player upgrade it. Setup stores the tile and
 * fills in everything, while a change of resources restyles only the button. An upgrade comes back
 * as a notice from the tile, which refills the screen. OnHide drops the tile, so Setup has to run
 * before each showing.
 */
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Shows one weapon, what its next level costs, and what that level adds.</summary>
public sealed class UpgradeScreen : UIScreen
{
    private const float Height = 740;

    private readonly ItemShowcase _itemDetailView = new(At.Middle(0, 34, ItemShowcase.Width, ItemShowcase.Height));
    private readonly Text _upgradeBonusText = new() { Style = Theme.Title, Wraps = false, HitTarget = false };
    private readonly JuicyButton _upgradeButton = new();
    private InventoryItemView? _inventoryItemView;

    public override bool CanClose => true;
    public string BonusText => _upgradeBonusText.Value;

    public static UiRect Build()
    {
        // Declared before the initializer because the closing lambda captures it. The lambda reads
        // it when run, by which time it holds the finished screen.
        UpgradeScreen screen = null!;
        screen = new()
        {
            Content = Panels.Titled("Upgrade", ItemShowcase.Width + 2 * Panels.Margin, Height, () => screen.Hide()),
            Overlay = new(),
        };
        screen.Content.Add(screen._itemDetailView.Node);
        screen.Content.Add(new UiRect("Bonus", At.BottomLeft(Panels.Margin + 200, 76, 400, 88)) { screen._upgradeBonusText });
        screen.Content.Add(new UiRect("Upgrade", At.BottomRight(-Panels.Margin - 208, 76, 416, 88)) { screen._upgradeButton });
        return Frame("Upgrade", screen);
    }

    /// <summary>Called before the screen is shown.</summary>
    public void Setup(InventoryItemView view)
    {
        _inventoryItemView = view;
        Refresh();
    }

    /// <summary>
    /// Changes no text itself: the new level appears once the tile raises OnItemUpgradedStatic. A
    /// refusal only shakes the button.
    /// </summary>
    public void TryUpgrade()
    {
        if (_inventoryItemView.Alive() && !InventoryHandler.TryUpgrade(_inventoryItemView!)) _upgradeButton.Scaled.FailShake();
    }

    public override void InitScreen()
    {
        _upgradeButton.Clicked.Subscribe(this, TryUpgrade);
        ResourceManager.OnAmountChanged.Subscribe(this, (_, _, _) => ShowPrice());
        InventoryItemView.OnItemUpgradedStatic.Subscribe(this, view =>
        {
            // The notice is static, so upgrades of other tiles arrive here too.
            if (!IsOpen || view != _inventoryItemView) return;
            Refresh();
            _itemDetailView.Celebrate();
        });
    }

    public override void OnShow() { }
    public override void OnHide() => _inventoryItemView = null;

    /// <summary>Closes the screen if the weapon's tile is gone, for example with the screen on which it lay.</summary>
    protected override void OnFrame()
    {
        if (IsOpen && !_inventoryItemView.Alive()) Hide();
    }

    private void ShowPrice()
    {
        // Amounts can also change while the screen is hidden and has no tile.
        if (!_inventoryItemView.Alive()) return;
        var item = _inventoryItemView!.InventoryItem;
        // The last level is tested first, since CanPay is also true when there is no cost.
        _upgradeButton.Style = Upgrades.CostOf(item) == null ? ButtonStyle.Second
            : Upgrades.CanPay(item) ? ButtonStyle.Next
            : ButtonStyle.TooDear;
    }

    /// <summary>
    /// Needs a live tile whose config is a WeaponConfig, or the cast throws.
    /// </summary>
    private void Refresh()
    {
        var item = _inventoryItemView!.InventoryItem;
        var weapon = (WeaponConfig)_inventoryItemView.Config;
        var level = (int)item.Data.Weapon.Level;
        var isLastLevel = Upgrades.CostOf(item) == null;
        ShowPrice();
        _itemDetailView.Show(item);
        _upgradeButton.Caption = Upgrades.CaptionOf(item);
        // A price that is too high leaves the button clickable.
        _upgradeButton.Interactable = !isLastLevel;
        _upgradeButton.Key = isLastLevel ? Key.None : Key.F;
        var damage = $"Damage {ItemStats.DamageOf(weapon, level)}";
        // Seven pellets going from 8 to 9 damage give "Damage 56 > 63".
        _upgradeBonusText.Value = isLastLevel ? damage : $"{damage} > {ItemStats.DamageOf(weapon, level + 1)}";
        _upgradeBonusText.Color = isLastLevel ? Theme.Text : Theme.Good;
    }
}
