using System.Runtime.InteropServices;

namespace Draskel.Client;

/// <summary>A grid or slot that shows a tile for each of its items. The tiles follow the items by themselves, so code that moves an item needn't move its
/// tile.</summary>
public abstract class ItemHolderView : Graphic
{
    private readonly List<InventoryItemView> _tiles = [];
    private readonly List<InventoryItem> _seen = [];

    // Items whose tiles have left, although the session still has the items here. They aren't shown again before `Until`.
    private readonly List<(int Id, float Until)> _given = [];

    /// <summary>The tiles that are shown here, in the order in which they came.</summary>
    public IReadOnlyList<InventoryItemView> InventoryItemViews => _tiles;

    /// <summary>What lies here has changed, and its tiles with it.</summary>
    public Notice<ItemHolderView> OnRepaint { get; } = new();

    /// <summary>The entity that holds the items in the session. <c>None</c>: this is one of the player's own grids.</summary>
    public abstract EntityHandle Owner { get; }

    /// <summary>The session decides what lies here, and carries out a command some ticks later.</summary>
    public bool IsInSession => !Owner.IsNone;

    /// <summary>What lies here now.</summary>
    protected abstract ReadOnlySpan<InventoryItem> Items { get; }

    /// <summary>Moves the tile to where its item lies. <c>isNew</c>: it appears there at once and doesn't glide.</summary>
    protected abstract void Lay(InventoryItemView tile, bool isNew);

    public InventoryItemView? Find(int instanceId)
    {
        foreach (var tile in _tiles)
            if (tile.InventoryItem.InstanceId == instanceId) return tile;
        return null;
    }

    /// <summary>Shows what has changed. It runs by itself in each frame.</summary>
    public void Follow()
    {
        var items = Items;
        if (_given.Count > 0) _given.RemoveAll(static left => left.Until < Clock.Time);
        else if (MemoryMarshal.AsBytes(items).SequenceEqual(MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(_seen)))) return;
        _seen.Clear();
        _seen.AddRange(items);

        for (var i = _tiles.Count - 1; i >= 0; i--)
            if (!Has(_tiles[i].InventoryItem.InstanceId)) LetGo(_tiles[i]);
        for (var i = 0; i < _seen.Count; i++) Show(_seen[i]);
        OnRepaint.Raise(this);
    }

    /// <summary>Gives up the tile without destroying it, so that another grid or slot can take it over. <c>isGiven</c>: the session doesn't know yet that the
    /// item has left.</summary>
    internal void Forget(InventoryItemView tile, bool isGiven)
    {
        _tiles.Remove(tile);
        if (isGiven) _given.Add((tile.InventoryItem.InstanceId, Clock.Time + 1));
    }

    protected override void OnFrame() => Follow();

    /// <summary>Removes all tiles when the grid or slot is hidden. New ones are made when it is shown again, so changes since then aren't seen as
    /// movements.</summary>
    protected override void OnDisabled() => Empty();

    protected void Empty()
    {
        foreach (var tile in _tiles) tile.Node.Destroy();
        _tiles.Clear();
        _seen.Clear();
        _given.Clear();
    }

    protected virtual void Prepare(InventoryItemView tile) { }

    /// <summary>Moves the tile back to where its item really lies.</summary>
    internal void Restore(InventoryItemView tile)
    {
        foreach (var item in Items)
        {
            if (item.InstanceId != tile.InventoryItem.InstanceId) continue;
            tile.SetItem(item);
            Lay(tile, isNew: false);
            return;
        }
    }

    internal bool Holds(int instanceId)
    {
        foreach (var item in Items)
            if (item.InstanceId == instanceId) return true;
        return false;
    }

    private bool Has(int instanceId)
    {
        foreach (var item in _seen)
            if (item.InstanceId == instanceId) return true;
        return false;
    }

    private void Show(in InventoryItem item)
    {
        if (ItemConfigs.ConfigOf(item) is not { } config || ItemManager.GetItem(config.ItemId) is { HideOnStash: true }) return;
        var id = item.InstanceId;
        if (Find(id) is { } known)
        {
            known.SetItem(item);
            Lay(known, isNew: false);
            return;
        }
        foreach (var left in _given)
            if (left.Id == id) return;

        var moved = InventoryHandler.Instance?.TakeTile(id, by: this);
        var tile = moved ?? new InventoryItemView();
        _tiles.Add(tile);
        if (moved == null) Node.Add(new UiRect("Item", At.TopLeft(0, 0, 0, 0)) { tile });
        else moved.Node.SetParent(Node);
        tile.Enter(this, item);
        Prepare(tile);
        Lay(tile, isNew: moved == null);
    }

    private void LetGo(InventoryItemView tile)
    {
        _tiles.Remove(tile);
        tile.Leave();
    }
}
