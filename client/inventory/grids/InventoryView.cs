using System.Runtime.InteropServices;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A cell of a grid that is shown.</summary>
public readonly record struct InventorySlotView(InventoryView InventoryView, int X, int Y)
{
    public IntPair Position => new() { X = X, Y = Y };

    /// <summary>The tile that covers this cell.</summary>
    public InventoryItemView? InventoryItemView => InventoryView.TileAt(X, Y);
}

/// <summary>Shows a grid of cells and the items in it. The grid is one of the player's own, such as the stash, or one that an entity has in the session, such
/// as a box.</summary>
public class InventoryView : ItemHolderView
{
    /// <summary>The usual size of a cell, in canvas units.</summary>
    public const int UnitSize = 150;

    private EntityHandle _owner;
    private bool _isNew;

    public static Notice<InventoryView> OnInventoryViewDisplayed { get; } = new();
    public static Notice<InventoryView> OnInventoryViewHidden { get; } = new();

    /// <summary>The player has searched everything in this grid.</summary>
    public Notice OnItemsDiscovered { get; } = new();

    /// <summary>The size of a cell. Tiles that lie here already are fitted at once.</summary>
    public float Cell
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (Node is null) return;
            Fit();
            foreach (var tile in InventoryItemViews) Lay(tile, isNew: true);
        }
    } = UnitSize;

    /// <summary>True: the player sees all items at once. False: he has to search for them.</summary>
    public bool BypassDiscovery { get; init; } = true;

    /// <summary>False: tiles here can only be looked at.</summary>
    public bool IsInteractable { get; init; } = true;

    /// <summary>The kinds of items that fit here. Empty: all.</summary>
    public ItemType[] ItemType { get; init; } = [];

    /// <summary>What the player can't do with tiles here, for example in a lesson.</summary>
    public bool LockDrag, LockDrop, LockDoubleTap, LockRotate, LockContextMenu;

    /// <summary>Null: the session holds the items.</summary>
    public ClientInventory? ClientInventory { get; private set; }
    public override EntityHandle Owner => _owner;

    /// <summary>The grid as the session has it now. All zero: the session has no such grid, for example because it is one of the player's own.</summary>
    public Inventory Inventory => Q.IsRunning && Q.FP.TryGet(_owner, out Inventory inventory) ? inventory : default;

    public int Columns => ClientInventory?.CurrentSize.X ?? Inventory.CurrentWidth;

    /// <summary>Rows without a usable cell aren't shown.</summary>
    public int Rows => ClientInventory?.CurrentSize.Y ?? (Slots + Math.Max(1, Columns) - 1) / Math.Max(1, Columns);

    /// <summary>How many cells can be used, counted row by row.</summary>
    public int Slots => ClientInventory?.CountSlot ?? Inventory.TotalSlots;

    protected override ReadOnlySpan<InventoryItem> Items =>
        ClientInventory != null ? CollectionsMarshal.AsSpan(ClientInventory.InventoryItems)
        : Inventory is { InventoryItems.IsNone: false } inventory ? Q.FP.Heap.List(inventory.InventoryItems).Span
        : [];

    public void SetInventory(EntityHandle owner) => Bind(owner, null);
    public void SetInventory(ClientInventory grid) => Bind(EntityHandle.None, grid);

    public bool IsType(ItemType type) => ItemType.Length == 0 || ItemType.Contains(type);

    /// <summary>Whether this view shows the grid that <c>entity</c> has in the session.</summary>
    public bool Shows(EntityHandle entity) => !entity.IsNone && _owner == entity;

    public InventoryItemView? TileAt(int x, int y)
    {
        foreach (var tile in InventoryItemViews)
        {
            var item = tile.InventoryItem;
            var (columns, rows) = tile.Cells;
            var isInColumns = x >= item.X && x < item.X + columns;
            var isInRows = y >= item.Y && y < item.Y + rows;
            if (isInColumns && isInRows) return tile;
        }
        return null;
    }

    /// <summary>The cell under a pixel.</summary>
    public InventorySlotView? CellAt(Vector2 pixel)
    {
        if (!Rectangle.ScreenToLocal(pixel, out var local)) return null;
        var corner = local + Rectangle.Size * Rectangle.Pivot;
        var x = (int)MathF.Floor(corner.X / Cell);
        var y = (int)MathF.Floor((Rectangle.Size.Y - corner.Y) / Cell);
        return x >= 0 && x < Columns && y >= 0 && y < Rows ? new(this, x, y) : null;
    }

    protected override void OnEnabled()
    {
        _isNew = true;

        // Starts at the top: a list that was left scrolled down would look empty if it has only a few items now.
        if (Node.InParents<ScrollArea>() is { Vertical: true } list) list.Normalized = new(0, 1);
        OnInventoryViewDisplayed.Raise(this);
    }

    protected override void OnDisabled()
    {
        OnInventoryViewHidden.Raise(this);
        base.OnDisabled();
    }

    protected override void OnFrame()
    {
        Fit();
        base.OnFrame();
        _isNew = false;
        if (!BypassDiscovery) Search();
    }

    protected override void Prepare(InventoryItemView tile)
    {
        tile.IsMovable = IsInteractable;
        if (GameManager.Instance?.GetPlayerView(Q.Me) is not { } player) return;
        var id = tile.InventoryItem.InstanceId;
        if (BypassDiscovery) player.RegisterDiscoveryProgress(id, 1);
        else if (player.GetDiscoveryProgress(id) < 0) player.RegisterDiscoveryProgress(id, 0);
        tile.SetDiscoveryProgress(player.GetDiscoveryProgress(id));
    }

    protected override void Lay(InventoryItemView tile, bool isNew)
    {
        var item = tile.InventoryItem;
        var size = new Vector2(tile.Config.SizeX, tile.Config.SizeY) * Cell;
        var covered = item.IsRotated ? new(size.Y, size.X) : size;
        tile.Lay(new Vector2(item.X, item.Y) * Cell + covered / 2, size, instantly: isNew || _isNew);
    }

    protected override void Paint(Painter paint, Rect area)
    {
        var columns = Columns;
        var slots = Slots;
        for (var i = 0; i < columns * Rows; i++)
        {
            var cell = new Rect(area.X + i % columns * Cell, area.Y + i / columns * Cell, Cell, Cell);
            Slot.Draw(paint, cell, i < slots ? 0 : Icon.Lock);
        }
    }

    private void Bind(EntityHandle owner, ClientInventory? grid)
    {
        Empty();
        _owner = owner;
        ClientInventory = grid;
        _isNew = true;
        if (Node is null) return;
        Fit();

        // Makes the tiles now. Screens fill their grids at the end of a frame, which would otherwise be drawn with an empty grid.
        if (Node.ActiveInTree) Follow();
    }

    private void Fit()
    {
        var size = new Vector2(Columns, Rows) * Cell;
        if (Rectangle.SizeDelta != size) Rectangle.SizeDelta = size;
    }

    /// <summary>Uncovers the grid's hidden items one after the other, while the player searches. Large items take longer.</summary>
    private void Search()
    {
        if (GameManager.Instance?.GetPlayerView(Q.Me) is not { } player) return;
        if (FirstHidden is not { } next) return;

        var cells = next.Config.SizeX * next.Config.SizeY;
        var help = SkillTreeManager.Instance?.UpgradeStats.DiscoverItemsModifier.ToFloat() ?? 0;
        var step = Clock.Delta * GameSettings.Instance.BalancingSettings.DiscoveryRate.ToFloat() / cells * (1 - help / 100);
        player.RegisterDiscoveryProgress(next.InventoryItem.InstanceId, step);
        next.SetDiscoveryProgress(player.GetDiscoveryProgress(next.InventoryItem.InstanceId));
        if (FirstHidden == null) OnItemsDiscovered.Raise();
    }

    private InventoryItemView? FirstHidden
    {
        get
        {
            for (var i = 0; i < InventoryItemViews.Count; i++)
                if (!InventoryItemViews[i].IsDiscovered) return InventoryItemViews[i];
            return null;
        }
    }
}
