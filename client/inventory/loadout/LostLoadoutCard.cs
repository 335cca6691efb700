using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Reminds the player at home of the last loadout that he has lost and can get back. A loadout that is still in an unfinished raid is shown
/// first.</summary>
public sealed class LostLoadoutCard : Component
{
    private readonly JuicyButton _price = new() { Lettering = Theme.Body };
    private readonly Text _title = new()
    {
        Value = "Lost loadout", Style = Theme.Caption, Color = Theme.Gold.Lighter(.2f),
        Align = Corner.Left, Wraps = false, HitTarget = false,
    };
    private readonly UiRect _card = new("Card", At.Full());
    private ItemLook? _look;

    public static UiRect Build(At at)
    {
        var reminder = new LostLoadoutCard();
        var open = new Button { Clicked = { Open } };
        reminder._price.Clicked.Subscribe(reminder, Open);
        reminder._card.Add(new Plate(PlateStyle.Glass));
        reminder._card.Add(open);
        reminder._card.Add(new UiRect("Item", At.Left(72, 0, 112, 96))
        {
            // The item is drawn on a tile, since black guns can't be seen on the card's glass.
            HudParts.Drawing((paint, area) =>
            {
                if (reminder._look is { } item) Tile.Draw(paint, area, item);
            }),
        });
        reminder._card.Add(new UiRect("Words", At.TopRight(-100, -30, 184, 32))
        {
            reminder._title,
        });
        reminder._card.Add(new UiRect("Price", At.BottomRight(-100, 40, 176, 52))
        {
            reminder._price, new ButtonSetPriority { Type = HUDManager.ButtonType.LoadoutRetrievalButton },
        });
        return new("Lost loadout", at) { reminder, reminder._card.Inactive() };
    }

    /// <summary>Looks for a lost loadout twice a second, so that the card is there when the player comes home.</summary>
    protected override void OnStarted() => Invoke(Refresh, 0, every: .5f);

    private static void Open() => UIManager.Instance!.ShowPopup<LoadoutRetrievalScreen>();

    private void Refresh()
    {
        if (Q.IsPlaying) return;
        var loadouts = LoadoutRetrievalManager.Instance?.Loadouts;

        // Finds the last loadout with worn items. Without any, the player has lost only his backpack, which he can't get back.
        var last = loadouts?.All.Concat(PlayerDataManager.Instance!.Belongings.Away)
            .LastOrDefault(static loadout => !loadout.IsRetrieved && loadout.GetItems().Length > 0);
        _card.Active = last != null;
        if (last == null) return;
        var item = last.GetItems().MaxBy(item => GameAssets.Rules.Balancing.GetPriceShop(ItemConfigs.ConfigOf(item)));
        if (ItemConfigs.ConfigOf(item) is { } config) _look = new(ItemManager.GetItem(config.ItemId)!.Model, (RarityLook)(int)config.Rarity);
        _title.Value = last.Raid == null ? "Lost loadout" : "Still in a raid";
        var (type, gems) = loadouts!.GetOffer(last);
        var costs = type == LoadoutRetrieval.TypeCollect.HardCurrency;
        _price.Caption = costs ? $"{gems}"
            : last.Raid is { } raid ? LoadoutRetrievalUIElement.SettledBy(raid)
            : "Get back";
        _price.Icon = costs ? Icon.Gem : 0;
        _price.Style = !costs ? null
            : ResourceManager.Instance!.HardCurrency.CanRemove(gems) ? ButtonStyle.GemPrice
            : ButtonStyle.TooManyGems;
    }
}
