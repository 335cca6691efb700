namespace Draskel.Client;

/// <summary>Shows what the player carries and wears in a raid, and the box that he looks into.</summary>
public sealed partial class InventoryScreen : UIScreen, IDetailScreen
{
    /// <summary>The box that is open. <c>None</c>: only the player's own things are shown.</summary>
    public EntityHandle OtherInventory { get; set; }

    /// <summary>Holds an item that had no room. It lies at the player's feet, and he takes it as soon as it fits. Null: there is none.</summary>
    public ClientInventory? NoSpaceLeftInventory { get; private set; }
    private (EntityHandle Pickable, InventoryItem Item, float AsksAgainAt) _waiting;

    public override bool CanClose => true;

    /// <summary>The grids of the backpack, the pocket, the box, and the item that had no room.</summary>
    public InventoryView[] GetInventoryViews() => [_inventoryView, _pocketView, _otherInventoryView, _noSpaceLeftInventoryView];

    /// <summary>Shows the player's things beside an item that he wants to take but has no room for.</summary>
    public void MakeRoomFor(in InventoryItem item, EntityHandle pickable)
    {
        NoSpaceLeftInventory = new(GameAssets.Rules);
        NoSpaceLeftInventory.InitClientInventory(ClientInventory.TypeInventory.All, new() { X = 4, Y = 4 });
        NoSpaceLeftInventory.TryAddItem(item with { IsRotated = false }, out _);
        _waiting = (pickable, item, 0);
        Show();
    }

    public void TakeAll()
    {
        if (IsOpen && !OtherInventory.IsNone) InventoryHandler.Instance?.TakeAll(_otherInventoryView);
    }

    public override void InitScreen()
    {
        SimulationEvents.Subscribe<EventInventoryOpened>(this, opened =>
        {
            if (!Q.IsMe(opened.Owner)) return;
            OtherInventory = opened.OpenedInventory.Owner;
            if (!IsOpen)
            {
                Show();
                return;
            }

            // The screen is open already if the player opened his backpack while he waited for the box. The box is then added to the screen.
            Arrange();
            BeginLesson();
        });

        // Closes the screen when the player is hit, so that he can fight back.
        SimulationEvents.Subscribe<EventDamaged>(this, damaged =>
        {
            if (IsOpen && Q.IsMe(damaged.DamageInfo.Target)) Hide();
        });
        SimulationEvents.Subscribe<EventPickableTriggerExit>(this, left =>
        {
            if (Q.IsMe(left.Picker) && left.PickableEntity == _waiting.Pickable) StopWaiting();
        });
    }

    public override void OnShow()
    {
        Arrange();
        if (!Q.IsRunning) return;
        BeginLesson();
        MultiplayerManager.Send(new PlayerBagOpenedCommand { Owner = Q.Me });
    }

    /// <summary>Closes the box, so that other players can open it.</summary>
    public override void OnHide()
    {
        InventoryHandler.Instance?.PutDown();
        EndLesson();
        MultiplayerManager.Send(new StopInteractingCommand { Interactable = OtherInventory });
        if (!OtherInventory.IsNone) InteractionPrompts.Instance?.BeginHaste();
        OtherInventory = EntityHandle.None;
        NoSpaceLeftInventory = null;
        _waiting = default;
        MultiplayerManager.Send(new PlayerBagClosedCommand { Owner = Q.Me });
    }

    protected override void OnCreated() => MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
    {
        if (IsOpen) Hide();
    });

    /// <summary>Closes the screen if the player falls or isn't at the box any more. On a slow connection, the box may open only after he has walked past it,
    /// while another player looks into it.</summary>
    protected override void OnFrame()
    {
        if (!Q.IsRunning) return;
        var isUp = Q.FP.TryGet(Q.Me, out Health health) && health.CurrentValue > 0 && !Q.FP.IsDown(Q.Me);
        if (!isUp || !OtherInventory.IsNone && !IsAtBox()) Hide();
        else if (NoSpaceLeftInventory != null) TakeWhatFits();
        else if (!OtherInventory.IsNone) TakeAllButton.Interactable = Q.FP.Ref<Inventory>(OtherInventory).GetOccupiedSlots(Q.FP) > 0;
    }

    private bool IsAtBox() => Q.FP.Has<Inventory>(OtherInventory) && Q.FP.IsLookingInto(Q.Me, OtherInventory);

    private void TakeWhatFits()
    {
        if (!Q.FP.Has<Pickable>(_waiting.Pickable)) StopWaiting();
        else if (Clock.Time > _waiting.AsksAgainAt && Q.FP.Ref<Inventory>(Q.Me).HasRoomFor(Q.FP, _waiting.Item))
        {
            MultiplayerManager.Send(new TryPickUpAndLootCommand { PickableEntity = _waiting.Pickable, PlayerEntity = Q.Me });
            _waiting.AsksAgainAt = Clock.Time + 1;
        }
    }

    /// <summary>Stops showing the item that had no room. This player or another one has taken it, or it is out of reach.</summary>
    private void StopWaiting()
    {
        NoSpaceLeftInventory = null;
        _waiting = default;
        if (IsOpen) Arrange();
    }
}
