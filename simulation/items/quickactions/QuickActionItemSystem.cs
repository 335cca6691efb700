namespace Draskel.Simulation;

/// <summary>Runs the items of both quick-action slots: wind-up, action, recovery and pause.</summary>
public sealed partial class QuickActionItemSystem : EntitySystem<QuickActionItemSlot1, QuickActionItemSlot2>
{
    /// <summary>For how many seconds after its start a use can't be interrupted by moving or aiming: the player's hand may still have been moving.</summary>
    private static readonly Fixed CalmStart = Fixed.Ratio(1, 4);

    public override void Update(Frame frame, EntityHandle entity, ref QuickActionItemSlot1 first, ref QuickActionItemSlot2 second)
    {
        for (var slot = 1; slot <= 2; slot++)
        {
            if (!TryGetConfig(frame, entity, slot, out var config)) continue;
            if (ItemIn(frame, entity, slot).IsInUse) GoOn(frame, entity, slot, config);

            // If the item was used up, the slot now holds the next one, or none.
            if (!TryGetConfig(frame, entity, slot, out var now) || now != config) continue;
            ref var item = ref ItemIn(frame, entity, slot);
            if (config.MaxCharges >= 2 && item.CurrentCharges < 1 && !item.IsInUse)
            {
                Consume(frame, entity, slot, config);
                continue;
            }

            if (item.IsInUse && config.ActionDuration > 0)
            {
                if (item.ActionTimer < config.ActionDuration) item.ActionTimer += frame.DeltaTime;
                else config.Deactivate(frame, entity, ref item, slot, consumeCooldown: false);
            }

            config.Reload(frame, ref item, frame.DeltaTime);
        }

        if (frame.TryGetPlayer(entity, out var player)) Press(frame, entity, frame.GetPlayerInput(player));
    }

    internal static bool TryGetConfig(Frame frame, EntityHandle entity, int slot, out QuickActionItemConfig config)
    {
        var hasSlot = slot == 1 ? frame.Has<QuickActionItemSlot1>(entity) : frame.Has<QuickActionItemSlot2>(entity);
        config = (hasSlot ? StackIn(frame, entity, slot).Config.Find(frame) as QuickActionItemConfig : null)!;
        return config != null;
    }

    /// <summary>The state of the item in a slot. Only for slots that hold one.</summary>
    internal static ref QuickActionItem ItemIn(Frame frame, EntityHandle entity, int slot) =>
        ref StackIn(frame, entity, slot).Data.QuickActionItem;

    private static ref InventoryItem StackIn(Frame frame, EntityHandle entity, int slot)
    {
        if (slot == 1) return ref frame.Ref<QuickActionItemSlot1>(entity).QuickActionInventoryItem;
        return ref frame.Ref<QuickActionItemSlot2>(entity).QuickActionInventoryItem;
    }

    private static void GoOn(Frame frame, EntityHandle entity, int slot, QuickActionItemConfig config)
    {
        // An interrupted wind-up throws nothing. A cloak that is on stays on when its wearer goes down.
        ref var item = ref ItemIn(frame, entity, slot);
        var isWindingUp = item.AnticipationTimer < config.AnticipationDuration;
        if (frame.IsOutOfRaid(entity) || (isWindingUp && !frame.CanUseHands(entity)))
        {
            Cancel(frame, entity, slot, config);
            return;
        }

        if (IsDisturbedByHands(frame, entity, config, item))
        {
            if (config.IsToggle)
            {
                Cancel(frame, entity, slot, config);
                return;
            }
        }
        else if (item.CurrentCharges < 1 && config.IsDone(frame, item))
        {
            if (config.IsToggle) config.Deactivate(frame, entity, ref item, slot, consumeCooldown: true);
            Consume(frame, entity, slot, config);
            return;
        }

        if (config.TickRate > 0 && !ActOverTime(frame, entity, slot, config)) return;
        GoThroughPhases(frame, entity, slot, config);
    }

    /// <summary>Lets an item that works over time act again, if it is time for that. False: the item was used up or switched off when it acted.</summary>
    private static bool ActOverTime(Frame frame, EntityHandle entity, int slot, QuickActionItemConfig config)
    {
        ref var item = ref ItemIn(frame, entity, slot);
        item.ActionTimer += frame.DeltaTime;
        if (item.ActionTimer <= (1 / config.TickRate) + frame.DeltaTime) return true;

        config.QuickActionOverTime(frame, entity, ref item, item.TargetDestination, slot);
        if (!IsStillInUse(frame, entity, slot, config)) return false;
        if (config.DeactivateAfterOneTick) config.Deactivate(frame, entity, ref item, slot, consumeCooldown: true);
        item.ActionTimer = 0;
        return item.IsInUse;
    }

    private static void GoThroughPhases(Frame frame, EntityHandle entity, int slot, QuickActionItemConfig config)
    {
        ref var item = ref ItemIn(frame, entity, slot);
        if (item.AnticipationTimer < config.AnticipationDuration)
        {
            item.AnticipationTimer += frame.DeltaTime;
            return;
        }

        if (item.RecoveryTimer == 0)
        {
            if (config.IsToggle && config.AnticipationDuration > 0) config.Activate(frame, entity, ref item, slot);
            else config.QuickAction(frame, entity, ref item, item.TargetDestination, slot);
            if (!IsStillInUse(frame, entity, slot, config)) return;
        }

        // The timer is raised twice in each tick, here and below. So the recovery takes only half of `RecoveryDuration`.
        item.RecoveryTimer += frame.DeltaTime;
        if (config.IsToggle || item.RecoveryTimer < config.RecoveryDuration)
        {
            item.RecoveryTimer += frame.DeltaTime;
            return;
        }

        item.IsInUse = false;
        item.AnticipationTimer = 0;
        item.RecoveryTimer = 0;
        frame.Events.QuickActionItemRecovery(entity, config.Id, slot);
        if (item.CurrentCharges < 1) Consume(frame, entity, slot, config);
    }

    private static bool IsStillInUse(Frame frame, EntityHandle entity, int slot, QuickActionItemConfig config) =>
        frame.Exists(entity) && TryGetConfig(frame, entity, slot, out var now) && now == config && ItemIn(frame, entity, slot).IsInUse;

    private static bool IsDisturbedByHands(Frame frame, EntityHandle entity, QuickActionItemConfig config, in QuickActionItem item)
    {
        if (item.TimeSinceLastUse <= CalmStart || !frame.TryGetPlayer(entity, out var player)) return false;
        ref var input = ref frame.GetPlayerInput(player);
        return ((config.CancelCauses & CancelCauses.OnMove) != 0 && input.MoveDirection != default)
            || ((config.CancelCauses & CancelCauses.OnAim) != 0 && input.AimDirection != default);
    }

    /// <summary>Interrupts a use. What was thrown before is spent all the same.</summary>
    internal static void Cancel(Frame frame, EntityHandle entity, int slot, QuickActionItemConfig config)
    {
        ref var item = ref ItemIn(frame, entity, slot);
        var isSpent = config.IsSpent(item);
        config.Deactivate(frame, entity, ref item, slot, consumeCooldown: false);
        frame.Events.QuickActionItemCancelled(entity, config.Id, item, slot);
        if (isSpent) Consume(frame, entity, slot, config);
    }

    /// <summary>Removes a used-up item. The slot is empty before the signal is raised, so that the next item can go into it.</summary>
    private static void Consume(Frame frame, EntityHandle entity, int slot, QuickActionItemConfig config)
    {
        ref var stack = ref StackIn(frame, entity, slot);
        var used = stack.Data.QuickActionItem;
        stack = default;
        frame.Events.QuickActionItemUnequipped(entity, slot, used);
        frame.Signals.OnQuickActionItemConsumed(entity, config, used, slot);
    }
}
