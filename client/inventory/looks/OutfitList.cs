using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>All outfits that the player has, each on a figure. The worn one is marked.</summary>
public sealed class OutfitList : Component
{
    private const float Width = 296, Height = 408, PictureHeight = 316, StepX = 304, StepY = 424, Ring = 8, ListWidth = 600 + Ring;

    private readonly UiRect _cards = new("Cards", At.Size(ListWidth, 0));
    private string[] _shown = [];

    private static Belongings Belongings => PlayerDataManager.Instance!.Belongings;

    public UiRect Dress(At at) => new("Outfits", at)
    {
        this, new CustomGraphic(static (paint, area) => NotedPanel.Draw(paint, area, "Outfits", "")),
        new UiRect("Window", At.Full(16 - Ring, 84, 16, 12)) { new ScrollArea(), new ScrollBar(), _cards },
    };

    /// <summary>Puts an outfit on. The old one goes to the new one's cell.</summary>
    public static void Wear(InventoryItem outfit)
    {
        var place = ItemPlace.In(Belongings.Stash.OutfitInventory, outfit.X, outfit.Y);
        var move = InventoryHandler.Rules.Equip(outfit, place, EquipmentSlotType.Outfit);
        if (Belongings.Execute(move)) Sounds.Play("ui.drop.medium");
    }

    /// <summary>Has the pictures of all outfits drawn ahead, since the player may open this screen soon.</summary>
    public static void Preload()
    {
        var size = Tile.PictureSize(new(Width, PictureHeight));
        InventoryItem[] all = [Belongings.LoadoutInfo[EquipmentSlotType.Outfit], .. Belongings.Stash.OutfitInventory.InventoryItems];
        foreach (var outfit in all)
            if (ItemConfigs.ConfigOf(outfit) is { } config) FrameOutput.Preload(ItemLookFactory.Of(outfit, config).Picture, size);
    }

    protected override void OnDisabled() => _shown = [];

    /// <summary>Updates the list at the end of the frame. The story may open this screen in the middle of a frame, which would otherwise be drawn with an empty
    /// list.</summary>
    protected override void OnLateFrame()
    {
        if (!Q.IsRunning) return;
        var worn = PlayerDataManager.Worn(EquipmentSlotType.Outfit);

        // The worn outfit comes first, so that `DistinctBy` keeps it: the stash may hold another one of its kind.
        InventoryItem[] all = [worn, .. Belongings.Stash.OutfitInventory.InventoryItems];

        // Sorts the outfits by their ids, so that their order doesn't depend on which one is worn.
        var sorted = all.Where(static item => !item.IsNull())
            .DistinctBy(static item => item.Config)
            .OrderBy(static item => ItemConfigs.ConfigOf(item)!.ItemId)
            .ToArray();
        string[] now = [.. sorted.Select(item => $"{item.InstanceId}{item.InstanceId == worn.InstanceId}")];
        if (now.SequenceEqual(_shown)) return;
        _shown = now;
        _cards.DestroyChildren();
        _cards.SizeDelta = new(ListWidth, Ring + (sorted.Length + 1) / 2 * StepY);
        for (var i = 0; i < sorted.Length; i++) _cards.Add(Card(sorted[i], sorted[i].InstanceId == worn.InstanceId, i));
    }

    private static UiRect Card(InventoryItem outfit, bool isWorn, int place)
    {
        var config = ItemConfigs.ConfigOf(outfit)!;
        var wear = new JuicyButton { Caption = "Wear", Clicked = { () => Wear(outfit) } };
        var x = Ring + place % 2 * StepX + Width / 2;
        var y = -Ring - place / 2 * StepY - Height / 2;
        var card = new UiRect(config.ItemId, At.TopLeft(x, y, Width, Height))
        {
            new UiRect("Picture", At.Top(0, -PictureHeight / 2, Width, PictureHeight))
            {
                new ItemTile { Look = ItemLookFactory.Of(outfit, config), Chosen = isWorn, TakesRing = false },
                new UiRect("Name", At.TopLeft(61, -46, 94, 64))
                {
                    new Text
                    {
                        Value = ItemManager.GetItem(config.ItemId)!.Name.Replace(" Outfit", "", StringComparison.Ordinal),
                        Style = Theme.Caption, Align = Corner.TopLeft, HitTarget = false,
                    },
                },
            },
        };
        card.Add(new UiRect("Wear", At.Bottom(0, 42, Width - 8, 60))
        {
            isWorn ? new Text { Value = "Worn", Color = Theme.Own, HitTarget = false } : wear,
        });
        return card;
    }
}
