namespace Draskel.Client;

/// What the player carries in a raid, beside the box that he looks into or, without one, what he wears.
public sealed partial class InventoryScreen : UIScreen, IDetailScreen
{
    /// The box that is open. None: only his own things are shown.
    public EntityHandle _otherInventory { get; set; }

    /// What has found no room. It lies at the player's feet, and is taken as soon as it fits.
    public ClientInventory? _noSpaceLeftInventory { get; private set; }
    (EntityHandle Pickable, InventoryItem Item, float AsksAgainAt) waiting;

    public override bool CanClose => true;

    /// The backpack, the pocket, the box, and what has found no room.
    public InventoryView[] GetInventoryViews() => [_inventoryView, _pocketView, _otherInventoryView, _noSpaceLeftInventoryView];

    /// Shows the player's things beside one that he would like to take, too.
    public void MakeRoomFor(in InventoryItem item, EntityHandle pickable)
    {
        _noSpaceLeftInventory = new(GameAssets.Rules);
        _noSpaceLeftInventory.InitClientInventory(ClientInventory.TypeInventory.All, new() { x = 4, y = 4 });
        _noSpaceLeftInventory.TryAddItem(item with { IsRotated = false }, out _);
        waiting = (pickable, item, 0);
        Show();
    }

    public void TakeAll()
    {
        if (IsOpen && !_otherInventory.IsNone) InventoryHandler.Instance?.TakeAll(_otherInventoryView);
    }

    public override void InitScreen()
    {
        SimulationEvents.Subscribe<EventInventoryOpened>(this, opened =>
        {
            if (!Q.IsMe(opened.owner)) return;
            _otherInventory = opened.openedInventory.Owner;
            if (!IsOpen)
            {
                Show();
                return;
            }

            // He was quicker than the lid, or than his line.
            Arrange();
            BeginLesson();
        });

        // Whoever is shot at needs his hands.
        SimulationEvents.Subscribe<EventDamaged>(this, damaged =>
        {
            if (IsOpen && Q.IsMe(damaged.damageInfo.Target)) Hide();
        });
        SimulationEvents.Subscribe<EventPickableTriggerExit>(this, left =>
        {
            if (Q.IsMe(left.Picker) && left.PickableEntity == waiting.Pickable) StopWaiting();
        });
    }

    public override void OnShow()
    {
        Arrange();
        if (!Q.IsRunning) return;
        BeginLesson();
        MultiplayerManager.Send(new PlayerBagOpenedCommand { Owner = Q.Me });
    }

    /// Others may use the box now.
    public override void OnHide()
    {
        InventoryHandler.Instance?.PutDown();
        EndLesson();
        MultiplayerManager.Send(new StopInteractingCommand { Interactable = _otherInventory });
        (_otherInventory, _noSpaceLeftInventory, waiting) = (EntityHandle.None, null, default);
        MultiplayerManager.Send(new PlayerBagClosedCommand { Owner = Q.Me });
    }

    protected override void OnCreated() => MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
    {
        if (IsOpen) Hide();
    });

    /// Whoever walks away or falls doesn't look into anything any more. On a slow line he may be past the box, and another at it, before it opens.
    protected override void OnFrame()
    {
        if (!Q.IsRunning) return;
        var isUp = Q.FP.TryGet(Q.Me, out Health health) && health.CurrentValue > 0 && !Q.FP.IsDown(Q.Me);
        if (!isUp || !_otherInventory.IsNone && (!Q.FP.Has<Inventory>(_otherInventory) || !Q.FP.IsLookingInto(Q.Me, _otherInventory))) Hide();
        else if (_noSpaceLeftInventory != null) TakeWhatFits();
        else if (!_otherInventory.IsNone) TakeAllButton.Interactable = Q.FP.Ref<Inventory>(_otherInventory).GetOccupiedSlots(Q.FP) > 0;
    }

    void TakeWhatFits()
    {
        if (!Q.FP.Has<Pickable>(waiting.Pickable)) StopWaiting();
        else if (Clock.Time > waiting.AsksAgainAt && Q.FP.Ref<Inventory>(Q.Me).HasRoomFor(Q.FP, waiting.Item))
        {
            MultiplayerManager.Send(new TryPickUpAndLootCommand { pickableEntity = waiting.Pickable, playerEntity = Q.Me });
            waiting.AsksAgainAt = Clock.Time + 1;
        }
    }

    /// Taken, by whomever, or out of reach.
    void StopWaiting()
    {
        (_noSpaceLeftInventory, waiting) = (null, default);
        if (IsOpen) Arrange();
    }
}
