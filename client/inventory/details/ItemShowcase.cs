namespace Draskel.Client;

/// <summary>A large picture of an item with its details beside it, for screens about one item.</summary>
internal sealed class ItemShowcase
{
    public const float Width = Side + Gap + ItemDetailView.Width, Height = 460;
    private const float Side = 400, Gap = 24;

    private readonly ItemTile _picture = new() { HitTarget = false, TakesRing = false };
    private readonly UiRect _pictureRect = new("Picture", At.Left(Side / 2, 0, Side, Side)), _ground;
    private UiRect? _details;

    public ItemShowcase(At at)
    {
        _pictureRect.Add(_picture);
        _ground = new("Item", at) { _pictureRect };
    }

    public UiRect Node => _ground;

    public void Show(in InventoryItem item)
    {
        var config = ItemConfigs.ConfigOf(item)!;
        _picture.Look = ItemLookFactory.Of(item, config);
        var cells = new Vector2(config.SizeX, config.SizeY);
        _pictureRect.SizeDelta = cells * Side / MathF.Max(cells.X, cells.Y);
        _details?.Destroy();
        _ground.Add(_details = ItemDetailView.Panel(item, static size => At.Right(-size.X / 2, 0, size.X, size.Y)));
    }

    /// <summary>Makes the details jump after an upgrade.</summary>
    public void Celebrate() => _details?.Punch(.1f, .3f, 10, 1);
}
