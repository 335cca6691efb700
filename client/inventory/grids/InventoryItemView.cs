using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The tile of one item, in a grid or in a slot.</summary>
public sealed class InventoryItemView : ItemTile
{
    /// <summary>Seconds. How long a tile glides to its cell, and how long it waits for a new place before it vanishes.</summary>
    private const float Glide = .3f, Patience = .25f;

    /// <summary>Seconds. How long a tile waits for the session's answer before it returns to where its item lies.</summary>
    private const float LongestAnswer = 1;

    private Tween? _gliding, _turning, _shaking;

    /// <summary>Where the tile was placed last.</summary>
    private Vector2 _home;

    // The tile was moved, and waits for the session to move its item.
    private bool _isWaiting;

    /// <summary>The tile's item has reached a higher level.</summary>
    public static Notice<InventoryItemView> OnItemUpgradedStatic { get; } = new();

    public InventoryItem InventoryItem { get; private set; }
    public ItemConfig Config { get; private set; } = null!;
    public ItemView? ItemView => ItemManager.GetItem(Config.ItemId);

    /// <summary>Null: no grid or slot shows the tile now, for example because it is on its way from one place to another.</summary>
    public ItemHolderView? Holder { get; private set; }
    public InventoryView? InventoryView => Holder as InventoryView;
    public EquipmentSlotView? EquipmentSlotView => Holder as EquipmentSlotView;

    /// <summary>False: the item can be looked at, but not moved.</summary>
    public bool IsMovable { get; set; } = true;

    /// <summary>The player has searched long enough to see what the item is.</summary>
    public bool IsDiscovered => Searched >= 1;
    public Notice OnItemDiscovered { get; } = new();

    /// <summary>How many columns and rows the item covers, turned as it lies.</summary>
    public (int Columns, int Rows) Cells => InventoryItem.IsRotated ? (Config.SizeY, Config.SizeX) : (Config.SizeX, Config.SizeY);

    /// <summary>The size of the cells that the item covers, turned as it lies.</summary>
    public Vector2 CoveredSize => InventoryItem.IsRotated ? new(Rectangle.Size.Y, Rectangle.Size.X) : Rectangle.Size;

    public bool IsNew { get => Look.IsNew; set => Look = Look with { IsNew = value }; }

    public bool CanDrag() => InventoryView is not { LockDrag: true };
    public bool CanDrop() => InventoryView is not { LockDrop: true };
    public bool CanDoubleTap() => InventoryView is not { LockDoubleTap: true };
    public bool CanRotate() => InventoryView is not { LockRotate: true };
    public bool CanContextMenu() => InventoryView is not { LockContextMenu: true };

    public void SetItem(in InventoryItem item)
    {
        var before = InventoryItem;
        var level = Look.Level;

        // A held tile keeps the direction in which the player has turned it. Any change in its grid sets all items of the grid again, and would turn it back.
        InventoryItem = Held ? item with { IsRotated = before.IsRotated } : item;
        Config = ItemConfigs.ConfigOf(item)!;
        Look = ItemLookFactory.Of(item, Config) with { IsNew = IsNew };
        if (before.InstanceId == item.InstanceId && Look.Level > level) OnItemUpgradedStatic.Raise(this);
    }

    public void SetDiscoveryProgress(float progress)
    {
        var wasDiscovered = IsDiscovered;
        Searched = progress;
        if (IsDiscovered && !wasDiscovered) OnItemDiscovered.Raise();
    }

    /// <summary>Turns the item by a quarter, or back. Square items stay as they are.</summary>
    public void Rotate(bool animated)
    {
        if (Config.SizeX == Config.SizeY) return;
        InventoryItem = InventoryItem with { IsRotated = !InventoryItem.IsRotated };
        Turn(animated);
    }

    /// <summary>Moves the tile to where its item lies, turned as it lies there.</summary>
    public void Return()
    {
        StopWaiting();
        Holder?.Restore(this);
    }

    /// <summary>Lets the tile follow the player's finger. If it is still gliding to its cell, it stops.</summary>
    internal void PickUp()
    {
        _gliding?.Kill();
        Held = true;
    }

    /// <summary>Returns the tile after the player has let go of it without moving its item. If the item is already on its way, the tile stays and goes on
    /// waiting.</summary>
    internal void PutDown()
    {
        if (!_isWaiting) Return();
    }

    /// <summary>Returns the tile if the session hasn't moved its item after <c>LongestAnswer</c>: the session may ignore the command.</summary>
    internal void ReturnLater()
    {
        _isWaiting = true;
        Invoke(Return, LongestAnswer);
    }

    /// <summary>Shakes the tile after a refused move, as soon as it is back in its place.</summary>
    internal void Shake() => Invoke(ShakeHead, MotionTimes.Hover);

    private void ShakeHead() => _shaking = Rectangle.FailShake();

    /// <summary>Ends a shake at once, before the tile moves elsewhere. A shake that ended later would put the tile back to where the shake began.</summary>
    private void StopShaking()
    {
        CancelInvoke(ShakeHead);
        _shaking?.Kill(complete: true);
        _shaking = null;
    }

    internal void Enter(ItemHolderView holder, in InventoryItem item)
    {
        CancelInvoke(Vanish);
        StopShaking();

        // The session has answered. A tile that went on waiting would stay over its old grid if its cell there had the same number.
        StopWaiting();

        // Removes the mark for new items. Only the stash marks them, and does it after this.
        IsNew = false;
        Holder = holder;
        SetItem(item);
    }

    /// <summary>Takes the tile out of the grid or slot that shows it, so that another one can show it. <c>isGiven</c>: the session doesn't know yet that the
    /// item has left.</summary>
    internal void TakeOut(bool isGiven)
    {
        Holder?.Forget(this, isGiven);
        Holder = null;
    }

    /// <summary>Called when the item has left the grid or slot of this tile. The tile vanishes if no other grid or slot shows the item within
    /// <c>Patience</c>.</summary>
    internal void Leave()
    {
        Holder = null;
        InventoryHandler.Instance?.TrackMovingTile(this);
        Invoke(Vanish, Patience);
    }

    internal void Vanish()
    {
        TakeOut(isGiven: true);
        Tweens.Kill(Rectangle);
        Rectangle.Scale(0, MotionTimes.Hover).Ease(Ease.InQuad).OnComplete(Rectangle.Destroy);
    }

    /// <summary>Moves the tile to where its item lies. <c>middle</c>: the tile's middle, from the parent's upper left corner, y down. <c>size</c>: of the item
    /// before it is turned.</summary>
    internal void Lay(Vector2 middle, Vector2 size, bool instantly)
    {
        Rectangle.SizeDelta = size;
        var place = new Vector2(middle.X, -middle.Y);
        if (_isWaiting && place == _home) return;
        StopWaiting();
        if (Held) return;
        if (place != _home) StopShaking();
        _home = place;
        _gliding?.Kill();
        if (instantly) Rectangle.Anchored = place;
        else if (Rectangle.Anchored != place) _gliding = Rectangle.Anchored(place, Glide).Ease(Ease.OutExpo);
        Turn(animated: !instantly);
    }

    private void StopWaiting()
    {
        if (_isWaiting) CancelInvoke(Return);
        _isWaiting = false;
    }

    private void Turn(bool animated)
    {
        var angle = new Vector3(0, 0, InventoryItem.IsRotated ? 90 : 0);
        _turning?.Kill(complete: true);
        if (animated && Rectangle.LocalEuler.Z != angle.Z) _turning = Rectangle.LocalRotate(angle, MotionTimes.Turn).Ease(Ease.OutExpo);
        else Rectangle.LocalEuler = angle;
    }
}

internal static class ItemLookFactory
{
    /// <summary>What an item's tile shows. Outfits are shown on a figure.</summary>
    public static ItemLook Of(in InventoryItem item, ItemConfig config)
    {
        var view = ItemManager.GetItem(config.ItemId)!;
        var picture = (view as OutfitView)?.Outfit ?? view.Model;
        return new(picture, (RarityLook)(int)config.Rarity, item.StackSize, ItemLevels.LevelOf(item, config) ?? 0);
    }
}
