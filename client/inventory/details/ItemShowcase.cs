namespace Draskel.Client;

/// <summary>A large picture of an item with its details beside it, for screens about one item.</summary>
sealed class ItemShowcase
{
    public const float Width = Side + Gap + ItemDetailView.Width, Height = 460;
    const float Side = 400, Gap = 24;

    readonly ItemTile picture = new() { HitTarget = false, TakesRing = false };
    readonly UiRect pictureRect = new("Picture", At.Left(Side / 2, 0, Side, Side)), ground;
    UiRect? details;

    public ItemShowcase(At at)
    {
        pictureRect.Add(picture);
        ground = new("Item", at) { pictureRect };
    }

    public UiRect Node => ground;

    public void Show(in InventoryItem item)
    {
        var config = ItemConfigs.ConfigOf(item)!;
        picture.Look = ItemLookFactory.Of(item, config);
        var cells = new Vector2(config.SizeX, config.SizeY);
        pictureRect.SizeDelta = cells * Side / MathF.Max(cells.X, cells.Y);
        details?.Destroy();
        ground.Add(details = ItemDetailView.Panel(item, static size => At.Right(-size.X / 2, 0, size.X, size.Y)));
    }

    /// <summary>Makes the details jump after an upgrade.</summary>
    public void Celebrate() => details?.Punch(.1f, .3f, 10, 1);
}
