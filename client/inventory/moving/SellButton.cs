using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A button on which the player drops items to get scraps for them.</summary>
public sealed class SellButton : Graphic
{
    private const float Grown = 1.05f;

    private InventoryItemView? _over;

    /// <summary>An item was scrapped, and the player got this many scraps for it.</summary>
    public static Notice<InventoryItemView, int> OnSold { get; } = new();

    /// <summary>Whether the shop is open. Before that, the player can only scrap items that have no room in the stash.</summary>
    public static bool IsOffered => BuildingsManager.Instance is { Buildings: { } home } && home.IsOpen(BuildingsManager.BuildingShopId);

    public void OverSellButton(InventoryItemView? tile)
    {
        if (tile == _over) return;
        _over = tile;
        Tweens.Kill(Rectangle);
        Rectangle.Scale(tile == null ? 1 : Grown, MotionTimes.Hover);
    }

    /// <summary>Pays the player for a scrapped item, which is already gone.</summary>
    public static void Pay(InventoryItemView tile, int amount)
    {
        ResourceManager.Instance!.Scraps.Add(amount);
        Tracking.TrackEvent("HQ_Loadout_item_scrapped", new() { ["item_name"] = tile.ItemView!.Name, ["item_price"] = amount });
        Sounds.Play("ui.sell");
        OnSold.Raise(tile, amount);
        SaveManager.Instance?.TrySave();
    }

    protected override void Paint(Painter paint, Rect area)
    {
        var lit = _over != null ? .25f : 0;
        paint.Fill(area, Theme.Wide, new Ramp(Colors.Hex(0x2A3342, .85f).Lighter(lit), Colors.Hex(0x1A1F2A, .9f).Lighter(lit)));
        paint.Stroke(area, Theme.Wide, Theme.Border, new Ramp(Theme.Scraps.Fade(.9f), Theme.Scraps.Fade(.5f)));
        paint.Icon(Icon.Tools, Theme.LargeIcon, area.Centre - new Vector2(0, 23), Theme.Scraps);
        var words = _over.Alive() ? $"+{Upgrades.ScrapValueOf(_over!.InventoryItem)}" : "Drop to scrap";
        paint.Text(Theme.Label, words, area.Centre + new Vector2(0, 33), Theme.Scraps.Lighter(.2f), Align.Centre);
    }
}
