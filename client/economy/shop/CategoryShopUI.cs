using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A shelf of the shop, with its offers in two rows.</summary>
public sealed class CategoryShopUI : Component
{
    private const float Step = ShopOfferCard.Width + 8, Top = 84, Side = 16;

    private readonly List<SlotItemShopUI> _slots = [];
    private readonly UiRect _cards = new("Cards", At.Full(Side, Top, Side - 8, 0)) { new Grid { CellSize = new(ShopOfferCard.Width, ShopOfferCard.Height), Spacing = new(8) } };

    public required ShopCategory CategoryType { get; init; }
    public IReadOnlyList<SlotItemShopUI> Slots => _slots;

    public SlotItemShopUI? GetFreeItem() => _slots.Find(static slot => slot.Category == ShopCategory.FreeItem);

    /// <summary>Builds the shelf with a place for every possible offer.</summary>
    public UiRect Dress(string title, IReadOnlyList<ShopCategory> offers)
    {
        foreach (var from in offers)
        {
            var slot = new SlotItemShopUI { Category = from };
            _slots.Add(slot);
            _cards.Add(slot.Dress());
        }

        var isFirst = CategoryType == ShopCategory.DailyDeal;
        return new UiRect(title, At.Size(WidthOf(offers.Count), MenuBackdrop.Height))
        {
            this, HudParts.Drawing((paint, area) =>
            {
                paint.Panel(area);
                if (isFirst) paint.Stroke(area, Theme.Wide, Theme.Border, new Ramp(Theme.Accent.Fade(.9f), Theme.Accent.Fade(.15f)));
                Heading.Draw(paint, new(area.X + 20, area.Y + 35), title);
            }),
            _cards,
        };
    }

    /// <summary>Shows these offers. An item that this version of the game doesn't know has no picture, so its place stays empty.</summary>
    public void SetInventory(IReadOnlyList<ItemSlotShop> offers)
    {
        for (var i = 0; i < _slots.Count; i++)
        {
            _slots[i].Node.Active = i < offers.Count && !offers[i].Item.IsNull();
            if (_slots[i].Node.Active) _slots[i].SetItem(offers[i]);
        }
    }

    private static float WidthOf(int offers) => Side + (offers + 1) / 2 * Step + 8;
}
