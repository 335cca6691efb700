namespace Draskel.Client;

/// What the player carries, beside the box that he looks into. Pressing takes an item out of the box, or chooses one of his own.
public sealed partial class InventoryScreen : UIScreen
{
    const int FramesBetweenItems = 8;

    /// How much further from the box than he was he may go.
    const float Leeway = 1;

    bool takesAll;
    float reach = float.MaxValue;

    public ItemGridView Own { get; } = new();
    public ItemGridView Other { get; } = new();

    /// What is shown beside the backpack.
    public EntityHandle _otherInventory { get; set; }
    public override bool CanClose => true;

    float DistanceToBox => Q.FP.TryGet(Q.Me, out Transform3D me) && Q.FP.TryGet(_otherInventory, out Transform3D box)
        ? Vector3.Distance(me.Position.ToVector(), box.Position.ToVector())
        : 0;

    public override void InitScreen() => SimulationEvents.Subscribe<EventInventoryOpened>(this, opened =>
    {
        if (!Q.IsMe(opened.owner)) return;
        _otherInventory = opened.openedInventory.Owner;
        Show();
    });

    public override void OnShow()
    {
        Arrange(withBox: !_otherInventory.IsNone);
        if (!Q.IsRunning) return;
        reach = DistanceToBox + Leeway;
        Read();
    }

    /// Others may use the box now.
    public override void OnHide()
    {
        if (!_otherInventory.IsNone) MultiplayerManager.Send(new StopInteractingCommand { Interactable = _otherInventory });
        (_otherInventory, takesAll, reach, Own.Marked) = (EntityHandle.None, false, float.MaxValue, null);
    }

    protected override void OnCreated() => MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
    {
        if (IsOpen) Hide();
    });

    protected override void OnFrame()
    {
        if (Q.IsRunning) Follow();
        Describe(Own.Find(Own.Marked));
    }

    /// Whoever walks away or falls doesn't look into anything any more.
    void Follow()
    {
        var isUp = Q.FP.TryGet(Q.Me, out Health health) && health.CurrentValue > 0;
        if (!isUp || !Read() || DistanceToBox > reach)
        {
            Hide();
            return;
        }

        if (takesAll && Clock.Frame % FramesBetweenItems == 0) TakeNext();
    }

    /// False when one of the two is gone.
    bool Read()
    {
        if (!Q.FP.TryGet(Q.Me, out Inventory own)) return false;
        Own.Show(Q.FP, own);
        if (!Q.FP.TryGet(_otherInventory, out Inventory other)) return _otherInventory.IsNone;
        Other.Show(Q.FP, other);
        return true;
    }

    /// One after the other: what was taken makes no room for itself twice. It ends with the last one that fits.
    void TakeNext()
    {
        foreach (ref var item in Q.FP.Heap.List(Q.FP.Ref<Inventory>(_otherInventory).InventoryItems))
            if (TryTake(item)) return;
        takesAll = false;
        if (Other.Count == 0) Hide();
        else UIManager.Toast("Backpack full");
    }

    bool TryTake(InventoryItem item)
    {
        if (!Q.IsRunning || !Q.FP.Ref<Inventory>(Q.Me).CanAddItem(Q.FP, item, out var x, out var y) || x < 0) return false;
        MultiplayerManager.Send(new MoveInventoryItemCommand
        {
            SourceInventory = _otherInventory, TargetInventory = Q.Me, InstanceID = item.InstanceID, EndX = x, EndY = y,
        });
        Sounds.Play("ui.drop.small");
        return true;
    }

    void Wear()
    {
        if (!Q.IsRunning || Own.Find(Own.Marked) is not { } item) return;

        // With no slot free it takes the first one's place.
        if (!PlayerDataManager.Instance!.Belongings.CanEquipItem(item, out var slot)) slot = LoadoutSlot.For(item.Type).FirstOrDefault()?.Slot ?? slot;
        MultiplayerManager.Send(new EquipInventoryItemCommand
        {
            SourceInventory = Q.Me, InstanceID = item.InstanceID, SlotType = slot, Owner = Q.Me,
        });
    }

    void Drop()
    {
        if (Own.Marked is { } id) MultiplayerManager.Send(new DropInventoryItemCommand { SourceInventory = Q.Me, InstanceID = id });
    }
}
