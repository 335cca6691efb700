namespace Draskel.Client;

// Shows in the slots of the two quick items what happens to these items in the raid.
public sealed partial class PlayerControlsManager
{
    public required UiRect QuickButtonsParent { get; init; }
    public required QuickActionSlot Slot1 { get; init; }
    public required QuickActionSlot Slot2 { get; init; }
    public required AudioSource AudioSource { get; init; }
    public Clip? QuickActionFailedSoundEffect { get; init; }

    public Notice<ItemConfig> OnQuickActionItemUsedEvent { get; } = new();

    public Joystick QuickActionJoystick1 => Slot1.Stick;
    public Joystick QuickActionJoystick2 => Slot2.Stick;
    public JuicyButton QuickActionButton1 => Slot1.Button;
    public JuicyButton QuickActionButton2 => Slot2.Button;

    /// <summary>The player is about to use a quick item, or has one switched on.</summary>
    public static bool UsesItem => ItemIn(1).Data.QuickActionItem.IsInUse || ItemIn(2).Data.QuickActionItem.IsInUse;

    public void UpdateQuickActionButtons()
    {
        Refill(Q.Me, 1);
        Refill(Q.Me, 2);
    }

    private void FollowItems()
    {
        GameManager.OnLocalPlayerViewCreatedEvent.Subscribe(this, UpdateQuickActionButtons);

        // Slots are read from the frame, not from the event: one tick may empty a slot and fill it again.
        SimulationEvents.Subscribe<EventQuickActionItemEquipped>(this, e => Refill(e.Owner, e.SlotIndex));
        SimulationEvents.Subscribe<EventQuickActionItemUnequipped>(this, e => Refill(e.Owner, e.SlotIndex));
        SimulationEvents.Subscribe<EventInventoryItemDroppedFromSlot>(this, e => Refill(e.Owner, e.Slot));
        SimulationEvents.Subscribe<EventInventoryItemRemovedFromSlot>(this, e => Refill(e.Owner, e.Slot));

        SimulationEvents.SubscribeTrue<EventQuickActionItemUsed>(this, OnUsed);
        SimulationEvents.Subscribe<EventQuickActionItemActivated>(this, OnActivated);
        SimulationEvents.Subscribe<EventQuickActionFailed>(this, OnRefused);
    }

    private void UpdateItems()
    {
        // Lets go of both slots' sticks when the first finger on the screen is lifted: a stick that was hidden under it isn't notified.
        if (Fingers.TouchCount > 0 && HasFirstTouchEnded())
        {
            Slot1.LetGo();
            Slot2.LetGo();
        }
        Follow(Slot1, ItemIn(1));
        Follow(Slot2, ItemIn(2));

        // Hides the quick items while a thumb aims, to give it room. Not for a mouse: it needs no room, and the items would flicker with each shot.
        QuickButtonsParent.Active = !Fingers.IsTouch || AimJoystick.Input.LengthSquared() < 1e-10f;
    }

    private void OnUsed(EventQuickActionItemUsed used)
    {
        if (!Q.IsMe(used.Owner) || used.QuickActionItem.Config.Find(Q.FV) is not { } config) return;
        Tracking.TrackEvent($"Raid_Action{used.SlotIndex}_done", new() { ["action_name"] = config.ItemId });
        OnQuickActionItemUsedEvent.Raise(config);
    }

    private void OnActivated(EventQuickActionItemActivated activated)
    {
        if (Q.IsMe(activated.Owner) && activated.QuickActionItem.Config.Find(Q.FP) is { StopOnUse: true }) StandStill();
    }

    private void OnRefused(EventQuickActionFailed refusal)
    {
        if (!Q.IsMe(refusal.Owner) || QuickActionFailedSoundEffect is not { } clip) return;
        AudioSource.PlayOnce(clip);
        Vibrations.Failure();
    }

    private void Refill(EntityHandle owner, EquipmentSlotType type)
    {
        if (type is EquipmentSlotType.Action1 or EquipmentSlotType.Action2) Refill(owner, type == EquipmentSlotType.Action1 ? 1 : 2);
    }

    private void Refill(EntityHandle owner, int index)
    {
        if (!Q.IsRunning || Own(owner, index) is not { } slot) return;
        var item = ItemIn(index);
        if (item.Config.Find(Q.FP) is QuickActionItemConfig config) slot.Fill(config);
        else slot.Clear();
    }

    private QuickActionSlot? Own(EntityHandle owner, int index) => !Q.IsMe(owner) ? null : index == 1 ? Slot1 : Slot2;

    /// <summary>Shows the item's charges and cooldown. They are read in each frame, since a use that was only predicted or is interrupted gives its charge
    /// back.</summary>
    private static void Follow(QuickActionSlot slot, in InventoryItem item)
    {
        if (item.IsNull() || item.Config.Find(Q.FP) is not QuickActionItemConfig config) return;
        ref readonly var state = ref item.Data.QuickActionItem;
        var isOn = state.IsInUse && config.IsToggle;

        // Empties the slot of an item that is used up. A cloak stays there until its last use is over, since the player can still switch it off. An item for a
        // single use has no charges at all: it leaves the slot as soon as it is in use.
        if (state.CurrentCharges == 0 && !isOn && (config.MaxCharges > 0 || state.IsInUse))
        {
            if (slot.Item != null) slot.Clear();
            return;
        }
        if (slot.Item == null) slot.Fill(config);
        var cooldown = 1 - state.TimeSinceLastUse.ToFloat() / config.CooldownDuration.ToFloat();
        slot.Show(state.CurrentCharges, isOn, cooldown);
    }

    private static InventoryItem ItemIn(int index)
    {
        if (!Q.IsRunning) return default;
        if (index == 1) return Q.FP.TryGet(Q.Me, out QuickActionItemSlot1 first) ? first.QuickActionInventoryItem : default;
        return Q.FP.TryGet(Q.Me, out QuickActionItemSlot2 second) ? second.QuickActionInventoryItem : default;
    }

    private static bool HasFirstTouchEnded()
    {
        foreach (var finger in Fingers.All)
            if (finger.Index == 0) return !finger.Active;
        return false;
    }
}
