namespace Draskel.Client;

// The first finger, or the left mouse button, grabs and drops items. A second finger, the right button or Q turns the item that is held.
public sealed partial class InventoryHandler
{
    /// <summary>How far a finger may move and still tap, in units of 20 pixels.</summary>
    private const float ContextMenuOpenThreshold = .5f;

    /// <summary>How near to a list's edge a held tile makes it scroll, and by which share of the list per second.</summary>
    private const float EdgeOfList = 60, ScrollSpeed = .5f;

    private readonly DropPreview _footprint = new();

    // Lists that don't scroll under the finger while an item is held.
    private readonly List<ScrollArea> _lockedLists = [];

    /// <summary>The player has pressed a slot. The stash then opens the tab with the items that fit there, except for the outfit's slot.</summary>
    public static Notice<EquipmentSlotType> OnSlotPressed { get; } = new();

    /// <summary>What lies under the held tile.</summary>
    private DropTarget _ahead;

    /// <summary>Seconds. How long a finger must rest on a tile, without moving it, to open its menu.</summary>
    private const float LongPress = .5f;

    /// <summary>Seconds. On a touch screen, a swipe up or down scrolls the list, also where items fill it. A finger takes an item as soon as it moves sideways, or
    /// once it has rested on the item for this long.</summary>
    private const float RestBeforeGrab = .2f;

    /// <summary>The key that turns the held item.</summary>
    public const Key TurnKey = Key.Q;

    private Canvas? _lifted;

    /// <summary>Where the finger went down that waits on a tile in a list: it may scroll the list or take the tile. Null: no finger waits.</summary>
    private Vector2? _grabsFrom;
    private float _pressedAt;
    private Node? _rotationBlock;
    private Vector3 _grip;

    private bool IsListening => CanInteractWithInventory && Q.IsRunning;

    private static bool Grabs(Finger finger) => finger.Index is 0 or Finger.LeftButton;

    private void Follow(Finger finger)
    {
        if (!IsListening) return;
        if (Grabs(finger))
        {
            if (finger.WentDown) Press(finger);
            else if (finger.TapCount == 2) DoubleTap();
            else if (_grabsFrom is { } start) GrabOrScroll(finger, start);
        }

        var isMenuAsked = finger is { WentDown: true, Index: Finger.RightButton } && SelectedInventoryItemView == null;
        if (isMenuAsked && UiHits.Front(finger.Position)?.Get<InventoryItemView>() is { IsDiscovered: true, Holder: not null } asked)
            ShowContextMenu(asked);
        if (SelectedInventoryItemView is not { Held: true } tile) return;

        // Another player has taken the item while it was held.
        if (tile.Holder == null)
        {
            LetGo(tile);
            return;
        }
        var turns = Grabs(finger) ? Keys.Down(TurnKey) : finger is { WentDown: true, Index: 1 or Finger.RightButton };
        if (turns && tile.CanRotate())
        {
            tile.Rotate(animated: true);
            Sounds.Play("ui.turn");
        }
        if (Grabs(finger) && finger.Active) Drag(tile, finger.Position);
        if (Keys.Down(Key.Escape)) PutBack(tile);
    }

    private void Press(Finger finger)
    {
        _grabsFrom = null;
        var pixel = finger.Position;
        var front = UiHits.Front(pixel);
        if (_details.Alive() && front?.InParents<ItemDetailView>() == _details) return;
        HideItemDetail();
        if (!BlockSlotClick && front?.InParents<EquipmentSlotView>() is { } slot) OnSlotPressed.Raise(slot.SlotType);
        if (front?.Get<InventoryItemView>() is not { IsDiscovered: true, Holder: not null } tile) return;

        if (Keys.Held(Key.Shift))
        {
            SendAway(tile);
            return;
        }
        SelectedInventoryItemView = tile;
        _pressedAt = Clock.Time;
        SelectedItemOriginRotation = tile.InventoryItem.IsRotated;
        OnInventoryItemViewSelected.Raise(tile);
        if (!tile.IsMovable || !tile.CanDrag() || BlockDrag) return;
        var scrolls = tile.Node.Parent?.InParents<ScrollArea>() is { Vertical: true } list && list.Content.Size.Y > list.Viewport.Size.Y;
        if (finger.Index == 0 && scrolls) _grabsFrom = pixel;
        else Grab(tile, pixel);
    }

    /// <summary>Lets the finger that waits on a tile take it, or leaves its movement to the list.</summary>
    private void GrabOrScroll(Finger finger, Vector2 start)
    {
        if (!finger.HasStrayed && Clock.Time - _pressedAt < RestBeforeGrab) return;
        _grabsFrom = null;
        if (!finger.Active || SelectedInventoryItemView is not { Holder: not null } tile) return;
        var way = Vector2.Abs(finger.Position - start);
        if (finger.HasStrayed && way.Y > way.X) LetGo(tile);
        else Grab(tile, start);
    }

    private void Grab(InventoryItemView tile, Vector2 pixel)
    {
        _grip = tile.Rectangle.ToLocal(UiCamera.ToWorld(pixel, 0));
        tile.PickUp();
        _lifted = new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.HeldTile, TakesHits = false, Clipped = false };
        tile.Node.Add(_lifted);
        LockLists();
        Block(tile);
        Vibrations.Selection();
    }

    /// <summary>Moves the held tile with the finger. The point where the player has gripped it stays under the finger, also while the tile turns.</summary>
    private void Drag(InventoryItemView tile, Vector2 pixel)
    {
        var rect = tile.Rectangle;
        rect.Position += UiCamera.ToWorld(pixel, 0) - rect.ToWorld(_grip);
        var under = TargetUnder(tile, pixel);
        var rules = Rules;
        var move = Decide(tile, under, rules);
        var isLikely = rules.IsLikely(move);
        tile.IsForbidden = !isLikely;
        _footprint.Show(tile, under, move, isLikely);
        if (under.Scrapper != _ahead.Scrapper) _ahead.Scrapper?.OverSellButton(null);
        under.Scrapper?.OverSellButton(tile);
        if (under.Cell != _ahead.Cell || under.Slot != _ahead.Slot) Vibrations.Selection();
        _ahead = under;
        ScrollAtEdges(tile, pixel);
    }

    private ItemMoveResult Decide(InventoryItemView tile, DropTarget under, MovingRules rules)
    {
        var item = tile.InventoryItem;
        var place = PlaceOf(tile);
        if (under.Scrapper != null) return rules.Scrap(item, place);
        if (under.Ground != null) return rules.Drop(item, place);
        return rules.Release(item, place, under.Target, isTurned: item.IsRotated != SelectedItemOriginRotation, tile.CanDrop());
    }

    /// <summary>Shows the details of the tapped item. A tap moves nothing, since it may be the first half of a double tap.</summary>
    private void Tap(Finger finger)
    {
        if (!IsListening || !Grabs(finger) || finger.TapCount != 1 || SelectedInventoryItemView is not { } tile) return;
        if (finger.DistanceFromStart < ContextMenuOpenThreshold && tile.CanContextMenu()) ShowItemDetail(tile);
    }

    private void DoubleTap()
    {
        if (SelectedInventoryItemView is not { } tile || !tile.CanDoubleTap()) return;
        LetGo(tile);
        if (TryAutoTransfer(tile)) OnInventoryItemViewAutoTransfer.Raise(tile);
    }

    private void Lift(Finger finger)
    {
        if (!IsListening || !Grabs(finger) || SelectedInventoryItemView is not { } tile) return;
        var wasHeld = tile.Held;
        var under = wasHeld ? TargetUnder(tile, finger.Position) : default;
        var isClick = finger.DistanceFromStart < ContextMenuOpenThreshold && tile.InventoryItem.IsRotated == SelectedItemOriginRotation;
        LetGo(tile);
        if (tile.Holder == null) return;
        if (isClick && Clock.Time - _pressedAt > LongPress)
        {
            tile.Return();
            ShowContextMenu(tile);
            return;
        }
        if (!wasHeld) return;
        if (isClick) tile.PutDown();
        else if (under.Scrapper != null) Scrap(tile);
        else if (Decide(tile, under, Rules) is { Kind: not MoveKind.None } move) Execute(tile, move);
        else tile.PutDown();
    }

    private void PutBack(InventoryItemView tile)
    {
        LetGo(tile);
        tile.Return();
    }

    private void LetGo(InventoryItemView tile)
    {
        tile.Held = false;
        tile.IsForbidden = false;
        if (_lifted.Alive()) tile.Node.Remove(_lifted!);
        _lifted = null;
        SelectedInventoryItemView = null;
        OnInventoryItemViewUnSelected.Raise(tile);
        FreeHands();
    }

    private void FreeHands()
    {
        _ahead.Scrapper.OrNone()?.OverSellButton(null);
        _ahead = default;
        _footprint.Hide();
        foreach (var list in _lockedLists) list.Vertical = true;
        _lockedLists.Clear();
    }

    /// <summary>Covers the screen while a tile is held, so that a second finger, which turns it, presses nothing else.</summary>
    private void Block(InventoryItemView tile)
    {
        _rotationBlock?.Destroy();
        _rotationBlock = new UiRect("RotationBlock", At.Full())
        {
            new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.HeldTile }, new CustomGraphic(static (_, _) => { }),
        };
        (tile.Node.InParents<UIScreen>()?.Node ?? tile.Node.Parent!).Add(_rotationBlock);
    }

    /// <summary>Removes the cover of <c>Block</c> after the player has let go of the tile, but only once all buttons have seen this frame's keys. Otherwise,
    /// the Escape that puts a tile back would also close the screen.
    /// <para>The tile may also have vanished with its screen, or because another player has taken its item.</para></summary>
    protected override void OnFrame()
    {
        if (SelectedInventoryItemView == null && _rotationBlock != null)
        {
            FreeHands();
            _rotationBlock.Destroy();
            _rotationBlock = null;
        }
        Peek();
    }

    private void LockLists()
    {
        foreach (var view in _inventoryViews)
        {
            if (view.Node.InParents<ScrollArea>() is not { Vertical: true } list) continue;
            list.Vertical = false;
            _lockedLists.Add(list);
        }
    }

    private static void ScrollAtEdges(InventoryItemView tile, Vector2 pixel)
    {
        if (tile.Node.Parent?.InParents<ScrollArea>() is not { } list || !list.Viewport.ScreenToLocal(pixel, out var local)) return;
        var place = local + list.Viewport.Size * list.Viewport.Pivot;
        if (place.X < 0 || place.X > list.Viewport.Size.X) return;
        var way = place.Y > list.Viewport.Size.Y - EdgeOfList ? 1 : place.Y < EdgeOfList ? -1 : 0;
        if (way != 0) list.Normalized = new(0, Math.Clamp(list.Normalized.Y + way * ScrollSpeed * Clock.Delta, 0, 1));
    }

    /// <summary>What lies under the held tile. The tile's corners decide on the cell, and the finger on the slot, the other item or the zone.</summary>
    private static DropTarget TargetUnder(InventoryItemView tile, Vector2 pixel) =>
        new(CellUnder(tile), UnderFinger<EquipmentSlotView>(tile, pixel), UnderFinger<InventoryItemView>(tile, pixel),
            UnderFinger<SellButton>(tile, pixel), UnderFinger<DropZone>(tile, pixel));

    /// <summary>The cell on which the tile's upper left corner would lie. A tile that hangs over the grid's left or upper edge is moved inside.</summary>
    private static InventorySlotView? CellUnder(InventoryItemView tile)
    {
        const float inset = InventoryView.UnitSize / 2f;
        var half = tile.CoveredSize / 2 - new Vector2(inset);
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(-1, 1), new(1, 1), new(1, -1), new(-1, -1)])
        {
            var pixel = UiCamera.ToScreen(tile.Rectangle.Position + new Vector3(half * corner, 0) / 100);
            if (UnderFinger<InventoryView>(tile, pixel)?.CellAt(pixel) is not { } cell) continue;
            var (columns, rows) = tile.Cells;
            return cell with
            {
                X = corner.X < 0 ? cell.X : Math.Max(0, cell.X - columns + 1),
                Y = corner.Y > 0 ? cell.Y : Math.Max(0, cell.Y - rows + 1),
            };
        }
        return null;
    }

    /// <summary>The front-most component of this type under a pixel, on the tile's own screen.</summary>
    private static T? UnderFinger<T>(InventoryItemView tile, Vector2 pixel) where T : Component
    {
        var screen = tile.Node.InParents<UIScreen>();
        foreach (var hit in UiHits.At(pixel))
            if (hit.Get<T>() is { } found && hit.InParents<UIScreen>() == screen) return found;
        return null;
    }

    internal readonly record struct DropTarget(
        InventorySlotView? Cell, EquipmentSlotView? Slot, InventoryItemView? Item, SellButton? Scrapper, DropZone? Ground)
    {
        public ItemDropLocation Target => new(Slot?.SlotType, Cell is { } cell ? PlaceIn(cell.InventoryView, cell.X, cell.Y) : null,
            Item is { InventoryView: not null } ? PlaceOf(Item) : null);
    }
}
