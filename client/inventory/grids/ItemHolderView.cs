using System.Runtime.InteropServices;

namespace Draskel.Client;

/// <summary>A grid or slot that shows a tile for each of its items. The tiles follow the items by themselves, so code that moves an item needn't move its
/// tile.</summary>
public abstract class ItemHolderView : Graphic
{
    readonly List<InventoryItemView> tiles = [];
    readonly List<InventoryItem> seen = [];

    // Items whose tiles have left, although the session still has the items here. They aren't shown again before `Until`.
    readonly List<(int Id, float Until)> given = [];

    /// <summary>The tiles that are shown here, in the order in which they came.</summary>
    public IReadOnlyList<InventoryItemView> InventoryItemViews => tiles;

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
        foreach (var tile in tiles)
            if (tile.InventoryItem.InstanceID == instanceId) return tile;
        return null;
    }

    /// <summary>Shows what has changed. It runs by itself in each frame.</summary>
    public void Follow()
    {
        var items = Items;
        if (given.Count > 0) given.RemoveAll(static left => left.Until < Clock.Time);
        else if (MemoryMarshal.AsBytes(items).SequenceEqual(MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(seen)))) return;
        seen.Clear();
        seen.AddRange(items);

        for (var i = tiles.Count - 1; i >= 0; i--)
            if (!Has(tiles[i].InventoryItem.InstanceID)) LetGo(tiles[i]);
        for (var i = 0; i < seen.Count; i++) Show(seen[i]);
        OnRepaint.Raise(this);
    }

    /// <summary>Gives up the tile without destroying it, so that another grid or slot can take it over. <c>isGiven</c>: the session doesn't know yet that the
    /// item has left.</summary>
    internal void Forget(InventoryItemView tile, bool isGiven)
    {
        tiles.Remove(tile);
        if (isGiven) given.Add((tile.InventoryItem.InstanceID, Clock.Time + 1));
    }

    protected override void OnFrame() => Follow();

    /// <summary>Removes all tiles when the grid or slot is hidden. New ones are made when it is shown again, so changes since then aren't seen as
    /// movements.</summary>
    protected override void OnDisabled() => Empty();

    protected void Empty()
    {
        foreach (var tile in tiles) tile.Node.Destroy();
        tiles.Clear();
        seen.Clear();
        given.Clear();
    }

    protected virtual void Prepare(InventoryItemView tile) { }

    /// <summary>Moves the tile back to where its item really lies.</summary>
    internal void Restore(InventoryItemView tile)
    {
        foreach (var item in Items)
        {
            if (item.InstanceID != tile.InventoryItem.InstanceID) continue;
            tile.SetItem(item);
            Lay(tile, isNew: false);
            return;
        }
    }

    internal bool Holds(int instanceId)
    {
        foreach (var item in Items)
            if (item.InstanceID == instanceId) return true;
        return false;
    }

    bool Has(int instanceId)
    {
        foreach (var item in seen)
            if (item.InstanceID == instanceId) return true;
        return false;
    }

    void Show(in InventoryItem item)
    {
        if (ItemConfigs.ConfigOf(item) is not { } config || ItemManager.GetItem(config.ID) is { HideOnStash: true }) return;
        var id = item.InstanceID;
        if (Find(id) is { } known)
        {
            known.SetItem(item);
            Lay(known, isNew: false);
            return;
        }
        foreach (var left in given)
            if (left.Id == id) return;

        var moved = InventoryHandler.Instance?.TakeTile(id, by: this);
        var tile = moved ?? new InventoryItemView();
        tiles.Add(tile);
        if (moved == null) Node.Add(new UiRect("Item", At.TopLeft(0, 0, 0, 0)) { tile });
        else moved.Node.SetParent(Node);
        tile.Enter(this, item);
        Prepare(tile);
        Lay(tile, isNew: moved == null);
    }

    void LetGo(InventoryItemView tile)
    {
        tiles.Remove(tile);
        tile.Leave();
    }
}
