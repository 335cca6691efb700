using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// The tile of one item, in a grid or in a slot.
public sealed class InventoryItemView : ItemTile
{
    /// So long it glides to its cell, and so long it waits for a place that takes it in.
    const float Glide = .3f, Patience = .25f;

    /// Then the session has other plans for it.
    const float LongestAnswer = 1;

    Tween? gliding, turning, shaking;

    /// Where it was laid last.
    Vector2 home;

    // For what the session says.
    bool isWaiting;

    /// Its item has reached another level.
    public static Notice<InventoryItemView> OnItemUpgradedStatic { get; } = new();

    public InventoryItem InventoryItem { get; private set; }
    public ItemConfig Config { get; private set; } = null!;
    public ItemView? ItemView => ItemManager.GetItem(Config.ID);

    /// Null while it is on its way from one to the next.
    public ItemHolderView? Holder { get; private set; }
    public InventoryView? InventoryView => Holder as InventoryView;
    public EquipmentSlotView? EquipmentSlotView => Holder as EquipmentSlotView;

    /// Off: it can be looked at, but not taken hold of.
    public bool IsMovable { get; set; } = true;

    /// All of it has been searched out.
    public bool IsDiscovered => Searched >= 1;
    public Notice OnItemDiscovered { get; } = new();

    /// Columns and rows that it covers as it lies.
    public (int Columns, int Rows) Cells => InventoryItem.IsRotated ? (Config.SizeY, Config.SizeX) : (Config.SizeX, Config.SizeY);

    /// Of the cells that it covers as it lies.
    public Vector2 CoveredSize => InventoryItem.IsRotated ? new(Rectangle.Size.Y, Rectangle.Size.X) : Rectangle.Size;

    public bool IsNew { get => Look.IsNew; set => Look = Look with { IsNew = value }; }

    public bool CanDrag() => InventoryView is not { lockDrag: true };
    public bool CanDrop() => InventoryView is not { lockDrop: true };
    public bool CanDoubleTap() => InventoryView is not { lockDoubleTap: true };
    public bool CanRotate() => InventoryView is not { lockRotate: true };
    public bool CanContextMenu() => InventoryView is not { lockContextMenu: true };

    public void SetItem(in InventoryItem item)
    {
        var (before, level) = (InventoryItem, Look.Level);

        // What lies beside it may change in each tick, while the player turns it in his hand.
        InventoryItem = Held ? item with { IsRotated = before.IsRotated } : item;
        Config = ItemConfigs.ConfigOf(item)!;
        Look = Looks.Of(item, Config) with { IsNew = IsNew };
        if (before.InstanceID == item.InstanceID && Look.Level > level) OnItemUpgradedStatic.Raise(this);
    }

    public void SetDiscoveryProgress(float progress)
    {
        var wasDiscovered = IsDiscovered;
        Searched = progress;
        if (IsDiscovered && !wasDiscovered) OnItemDiscovered.Raise();
    }

    /// By a quarter, to and fro. What is square stays as it is.
    public void Rotate(bool animated)
    {
        if (Config.SizeX == Config.SizeY) return;
        InventoryItem = InventoryItem with { IsRotated = !InventoryItem.IsRotated };
        Turn(animated);
    }

    /// To where its item lies, turned as it lies there.
    public void Return()
    {
        StopWaiting();
        Holder?.Restore(this);
    }

    /// The same, unless the session moves it meanwhile: whatever it was asked for may be passed over.
    internal void ReturnLater()
    {
        isWaiting = true;
        Invoke(Return, LongestAnswer);
    }

    /// "No", as soon as it is back.
    internal void Shake() => Invoke(ShakeHead, Motion.Hover);

    void ShakeHead() => shaking = Rectangle.FailShake();

    /// What goes elsewhere after all would end up where it was refused.
    void StopShaking()
    {
        CancelInvoke(ShakeHead);
        shaking?.Kill(complete: true);
        shaking = null;
    }

    internal void Enter(ItemHolderView holder, in InventoryItem item)
    {
        CancelInvoke(Vanish);
        StopShaking();

        // Where things are new, the stash says so.
        IsNew = false;
        Holder = holder;
        SetItem(item);
    }

    /// Out of the old place, for another one. Given: the session hasn't heard of it yet.
    internal void TakeOut(bool isGiven)
    {
        Holder?.Forget(this, isGiven);
        Holder = null;
    }

    /// Another place may show the item in a moment. If none does, it is gone.
    internal void Leave()
    {
        Holder = null;
        InventoryHandler.Instance?.Await(this);
        Invoke(Vanish, Patience);
    }

    internal void Vanish()
    {
        TakeOut(isGiven: true);
        Tweens.Kill(Rectangle);
        Rectangle.Scale(0, Motion.Hover).Ease(Ease.InQuad).OnComplete(Rectangle.Destroy);
    }

    /// Middle: from the top left of its parent, y down. Size: as it lies unturned.
    internal void Lay(Vector2 middle, Vector2 size, bool instantly)
    {
        Rectangle.SizeDelta = size;
        var place = new Vector2(middle.X, -middle.Y);
        if (Held || (isWaiting && place == home)) return;
        StopWaiting();
        if (place != home) StopShaking();
        home = place;
        gliding?.Kill();
        if (instantly) Rectangle.Anchored = place;
        else if (Rectangle.Anchored != place) gliding = Rectangle.Anchored(place, Glide).Ease(Ease.OutExpo);
        Turn(animated: !instantly);
    }

    void StopWaiting()
    {
        if (isWaiting) CancelInvoke(Return);
        isWaiting = false;
    }

    void Turn(bool animated)
    {
        var angle = new Vector3(0, 0, InventoryItem.IsRotated ? 90 : 0);
        turning?.Kill(complete: true);
        if (animated && Rectangle.LocalEuler.Z != angle.Z) turning = Rectangle.LocalRotate(angle, Motion.Turn).Ease(Ease.OutExpo);
        else Rectangle.LocalEuler = angle;
    }
}

static class Looks
{
    /// Clothes are shown on somebody.
    public static ItemLook Of(in InventoryItem item, ItemConfig config)
    {
        var view = ItemManager.GetItem(config.ID)!;
        return new((view as OutfitView)?.Outfit ?? view.Model, (RarityLook)(int)config.Rarity, item.StackSize, ItemLevels.LevelOf(item, config) ?? 0);
    }
}
