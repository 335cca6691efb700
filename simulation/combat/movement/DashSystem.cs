namespace Draskel.Simulation;

/// Gives charges back on every frame; the leaps themselves happen on verified ones alone.
public sealed class DashSystem : EntitySystem<Dash, Transform3D>, IAdded<Dash>,
    ISignalOnInventoryItemAddedToSlot, ISignalOnInventoryItemRemovedFromSlot, ISignalOnItemDroppedFromInventorySlot
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Dash dash) => dash.Init(frame, entity);

    public override void Update(Frame frame, EntityHandle entity, ref Dash dash, ref Transform3D transform)
    {
        // What an armour added goes with it, in whichever way it was taken off.
        if (dash.CurrentCharges > dash.MaxCharges)
            dash.CurrentCharges = Math.Min(dash.CurrentCharges, dash.GetCurrentMaxCharges(frame, entity));

        if (dash.GetCurrentCooldownDash(frame, entity) > 0) dash.UpdateDashCooldown(frame, entity);
        if (!frame.IsVerified) return;

        if (dash.IsDashing) dash.DashAction(frame, entity);
        if (!frame.TryGetPlayer(entity, out var player)) return;

        ref var hands = ref frame.GetPlayerInput(player);
        if (!hands.DashButton.IsDown || !hands.DashButton.WasPressed) return;
        var direction = hands.DashDirection != default ? hands.DashDirection : hands.MoveDirection;
        dash.TryStartDash(frame, entity, new FixedVector3(direction.X, 0, direction.Y));
    }

    public void OnInventoryItemAddedToSlot(Frame frame, EntityHandle owner, InventoryItem inventoryItem, EquipmentSlotType slot) =>
        Refill(frame, owner);

    public void OnInventoryItemRemovedFromSlot(Frame frame, EntityHandle owner, InventoryItem inventoryItem, EquipmentSlotType slot) =>
        Refill(frame, owner);

    public void OnItemDroppedFromInventorySlot(Frame frame, EntityHandle source, ref InventoryItem inventoryItem, EquipmentSlotType slot) =>
        Refill(frame, source);

    /// The armour may have changed how many there are.
    private static void Refill(Frame frame, EntityHandle owner)
    {
        if (!frame.Has<Dash>(owner)) return;
        ref var dash = ref frame.Ref<Dash>(owner);
        dash.CurrentCharges = dash.GetCurrentMaxCharges(frame, owner);
    }
}
