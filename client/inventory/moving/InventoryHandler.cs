namespace Draskel.Client;

/// <summary>Lets the player move items with a finger or the mouse, between all grids and slots that are shown.
/// <c>MovingRules</c> decides where items may go, and tiles follow their items by themselves.</summary>
public sealed partial class InventoryHandler : Manager<InventoryHandler>
{
    private readonly List<InventoryView> _inventoryViews = [];
    private readonly List<EquipmentSlotView> _equipmentSlots = [];

    // Tiles whose item has left its place and isn't in another one yet.
    private readonly List<InventoryItemView> _onTheWay = [];

    public static Notice<InventoryItemView> OnInventoryItemViewAutoTransfer { get; } = new();
    public static Notice<InventoryItemView> OnInventoryItemViewMoveFail { get; } = new();
    public static Notice<InventoryItemView> OnInventoryItemViewDrop { get; } = new();
    public static Notice<InventoryItemView> OnInventoryItemViewPlaced { get; } = new();
    public static Notice<InventoryItemView> OnInventoryItemViewSwapped { get; } = new();
    public static Notice<InventoryItemView> OnInventoryItemViewEquipped { get; } = new();
    public static Notice<InventoryItemView> OnInventoryItemViewUnequipped { get; } = new();
    public static Notice<InventoryItemView> OnInventoryItemViewSelected { get; } = new();
    public static Notice<InventoryItemView> OnInventoryItemViewUnSelected { get; } = new();
    public static Notice<InventoryItemView> OnInventoryItemViewSell { get; } = new();

    /// <summary>False: the player can't move any item.</summary>
    public bool CanInteractWithInventory { get; set; } = true;

    // What the player can't do during some lessons: open an item's details and menu, press a slot, and drag.
    public bool BlockContextMenu, BlockSlotClick, BlockDrag;

    public InventoryItemView? SelectedInventoryItemView { get => field.OrNone(); private set; }

    /// <summary>Whether the held item lay turned before the player took it.</summary>
    public bool SelectedItemOriginRotation { get; set; }

    public void SetOnlyDoubleTapItem(bool only) => BlockContextMenu = BlockSlotClick = BlockDrag = only;

    /// <summary>The player is at home, or on his way there from a raid that he has won.</summary>
    internal static bool IsOutOfDanger => GameManager.IsAtHome || PlayerDataManager.Instance?.Belongings.Won != null;

    internal static MovingRules Rules => new(GameAssets.Rules, Belongings.FrameAhead, Q.Me, SkillTreeManager.Instance!.UpgradeStats)
    {
        Won = Belongings.Won, IsInRaid = !IsOutOfDanger,
    };

    private static Belongings Belongings => PlayerDataManager.Instance!.Belongings;

    /// <summary>Takes the item's tile out of the grid or slot where the item was, so that the player sees it move to <c>by</c>. Null: no tile shows the
    /// item.</summary>
    internal InventoryItemView? TakeTile(int instanceId, ItemHolderView by)
    {
        _onTheWay.RemoveAll(static tile => !tile.Alive() || tile.Holder != null);
        var tile = _onTheWay.Find(tile => tile.InventoryItem.InstanceId == instanceId);
        foreach (var view in _inventoryViews) tile ??= TileIn(view);
        foreach (var slot in _equipmentSlots) tile ??= TileIn(slot);
        if (tile == null) return null;

        // If `by` is one of the player's own grids, the item is there already, but the session removes it from its old place only some ticks later.
        tile.TakeOut(isGiven: !by.IsInSession);
        _onTheWay.Remove(tile);
        return tile;

        InventoryItemView? TileIn(ItemHolderView other) =>
            other != by && (!by.IsInSession || !other.Holds(instanceId)) ? other.Find(instanceId) : null;
    }

    internal void TrackMovingTile(InventoryItemView tile) => _onTheWay.Add(tile);

    protected override void OnCreated()
    {
        base.OnCreated();
        InventoryView.OnInventoryViewDisplayed.Subscribe(this, _inventoryViews.Add);
        InventoryView.OnInventoryViewHidden.Subscribe(this, view => _inventoryViews.Remove(view));
        EquipmentSlotView.OnEquipmentSlotViewDisplayed.Subscribe(this, _equipmentSlots.Add);
        EquipmentSlotView.OnEquipmentSlotViewHidden.Subscribe(this, view => _equipmentSlots.Remove(view));
        Fingers.Updated.Subscribe(this, Follow);
        Fingers.Tapped.Subscribe(this, Tap);
        Fingers.Lifted.Subscribe(this, Lift);
        SubscribeToSession();

        InventoryItemView.OnItemUpgradedStatic.Subscribe(this, tile =>
        {
            if (Details is { IsPeek: false } open && open.Tile == tile) open.Update(tile.InventoryItem, [.. Buttons(tile)]);
        });
    }

    private static ItemPlace PlaceOf(InventoryItemView tile) => tile.Holder switch
    {
        EquipmentSlotView slot => ItemPlace.Worn(slot.Owner, slot.SlotType),
        InventoryView view => PlaceIn(view, tile.InventoryItem.X, tile.InventoryItem.Y),
        _ => throw new InvalidOperationException("A tile on its way can't be moved."),
    };

    private static ItemPlace PlaceIn(InventoryView view, int x = 0, int y = 0) =>
        (view.ClientInventory is { } grid ? ItemPlace.In(grid, x, y) : ItemPlace.In(view.Owner, x, y)) with { Accepts = view.ItemType };

    /// <summary>Carries out a move that was decided, and raises the notices about it. False: nothing has moved.</summary>
    private bool Execute(InventoryItemView tile, ItemMoveResult move)
    {
        if (!tile.IsMovable) return false;
        if (move.IsRefused)
        {
            if (move.Reason != "") UIManager.Toast(move.Reason);
            Refuse(tile);
            return false;
        }

        // The item is on its way already.
        if (move.Kind == MoveKind.None) return false;

        // The session may still be moving the same items, or doesn't accept this move. In the first case, the player can try again in a moment.
        if (!Belongings.Execute(move))
        {
            tile.Return();
            return false;
        }
        tile.ReturnLater();
        switch (move.Kind)
        {
            case MoveKind.Dropped:
                tile.Vanish();
                OnInventoryItemViewDrop.Raise(tile);
                break;
            case MoveKind.Scrapped:
                SellButton.Pay(tile, Upgrades.ScrapValueOf(tile.InventoryItem));
                tile.Vanish();
                OnInventoryItemViewSell.Raise(tile);
                break;
            default:
                var notice = NoticeOf(move.Kind);
                notice.Raise(tile);
                if (notice != OnInventoryItemViewPlaced) OnInventoryItemViewPlaced.Raise(tile);
                break;
        }
        if (move.Kind is MoveKind.Equipped or MoveKind.Swapped) Vibrations.Success();
        else Vibrations.LightImpact();
        return true;
    }

    private static Notice<InventoryItemView> NoticeOf(MoveKind kind) => kind switch
    {
        MoveKind.Equipped => OnInventoryItemViewEquipped,
        MoveKind.Unequipped => OnInventoryItemViewUnequipped,
        MoveKind.Swapped => OnInventoryItemViewSwapped,
        _ => OnInventoryItemViewPlaced,
    };

    /// <summary>Returns the tile to its place and shakes it there.</summary>
    private void Refuse(InventoryItemView tile)
    {
        tile.Return();
        tile.Shake();
        Vibrations.Failure();
        OnInventoryItemViewMoveFail.Raise(tile);
    }
}
