using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// All clothes that the player has, each on somebody, with the worn ones marked.
public sealed class OutfitList : Component
{
    const float Width = 296, Height = 408, PictureHeight = 316, StepX = 304, StepY = 424, Ring = 8, ListWidth = 600 + Ring;

    readonly UiRect cards = new("Cards", At.Size(ListWidth, 0));
    string[] shown = [];

    static Belongings Belongings => PlayerDataManager.Instance!.Belongings;

    public UiRect Dress(At at) => new("Outfits", at)
    {
        this, new Painted(static (paint, area) => NotedPanel.Draw(paint, area, "Outfits", "")),
        new UiRect("Window", At.Full(16 - Ring, 84, 16, 12)) { new Scroll(), new ScrollBar(), cards },
    };

    /// What was worn goes where the new ones lay.
    public static void Wear(InventoryItem outfit)
    {
        var move = InventoryHandler.Rules.Equip(outfit, ItemPlace.In(Belongings.Stash.OutfitInventory, outfit.X, outfit.Y), EquipmentSlotType.Outfit);
        if (Belongings.Carry(move)) Sounds.Play("ui.drop.medium");
    }

    /// All that lies here and what is worn will be looked at soon.
    public static void Foresee()
    {
        foreach (var outfit in (InventoryItem[])[Belongings.LoadoutInfo[EquipmentSlotType.Outfit], .. Belongings.Stash.OutfitInventory.InventoryItems])
            if (ItemConfigs.ConfigOf(outfit) is { } config) Picture.Foresee(Looks.Of(outfit, config).Picture, Tile.PictureSize(new(Width, PictureHeight)));
    }

    protected override void OnDisabled() => shown = [];

    /// Late: the story opens this screen while the frame runs, and the list would be drawn empty once.
    protected override void OnLateFrame()
    {
        if (!Q.IsRunning) return;
        var worn = PlayerDataManager.Worn(EquipmentSlotType.Outfit);

        // First the worn one: the stash may hold another of its kind.
        InventoryItem[] all = [worn, .. Belongings.Stash.OutfitInventory.InventoryItems];

        // Always in the same order, whichever is worn.
        var sorted = all.Where(static item => !item.IsNull()).DistinctBy(static item => item.Config).OrderBy(static item => ItemConfigs.ConfigOf(item)!.ID).ToArray();
        string[] now = [.. sorted.Select(item => $"{item.InstanceID}{item.InstanceID == worn.InstanceID}")];
        if (now.SequenceEqual(shown)) return;
        shown = now;
        cards.DestroyChildren();
        cards.SizeDelta = new(ListWidth, Ring + (sorted.Length + 1) / 2 * StepY);
        for (var i = 0; i < sorted.Length; i++) cards.Add(Card(sorted[i], sorted[i].InstanceID == worn.InstanceID, i));
    }

    static UiRect Card(InventoryItem outfit, bool isWorn, int place)
    {
        var config = ItemConfigs.ConfigOf(outfit)!;
        var wear = new JuicyButton { Caption = "Wear", Clicked = { () => Wear(outfit) } };
        var card = new UiRect(config.ID, At.TopLeft(Ring + place % 2 * StepX + Width / 2, -Ring - place / 2 * StepY - Height / 2, Width, Height))
        {
            new UiRect("Picture", At.Top(0, -PictureHeight / 2, Width, PictureHeight))
            {
                new ItemTile { Look = Looks.Of(outfit, config), Chosen = isWorn, TakesRing = false },
                new UiRect("Name", At.TopLeft(61, -46, 94, 64))
                {
                    new Text
                    {
                        Value = ItemManager.GetItem(config.ID)!.Name.Replace(" Outfit", "", StringComparison.Ordinal),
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
