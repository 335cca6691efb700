namespace Draskel.Simulation;

public sealed partial class QuickActionItemSystem
{
    /// <summary>For how many seconds after its start another press doesn't switch an item off. Whoever presses twice in a fight wants the item, not its
    /// end.</summary>
    private static readonly Fixed HurriedPress = Fixed.Half;

    private static void Press(Frame frame, EntityHandle entity, in Input input)
    {
        if (frame.IsDead(entity) || frame.IsAboard(entity)) return;
        if (input.QuickActionButton1.WasPressed && TryGetConfig(frame, entity, 1, out var first)) TryUse(frame, entity, 1, first);
        else if (input.QuickActionButton2.WasPressed && TryGetConfig(frame, entity, 2, out var second)) TryUse(frame, entity, 2, second);
    }

    /// <summary>Starts to use the item, or switches it off if it is on.</summary>
    private static void TryUse(Frame frame, EntityHandle entity, int slot, QuickActionItemConfig config)
    {
        ref var item = ref ItemIn(frame, entity, slot);
        if (config.IsToggle && item.IsInUse)
        {
            // `TimeSinceLastUse` grows no further than the cooldown.
            if (item.TimeSinceLastUse >= Fixed.Min(HurriedPress, config.CooldownDuration)) Cancel(frame, entity, slot, config);
            return;
        }

        if (item.IsInUse || item.TimeSinceLastUse < config.CooldownDuration)
        {
            frame.Events.QuickActionFailed(entity, "Not ready yet");
            return;
        }

        if (config.Behaviour == QuickActionItemBehaviour.DragAndRelease || !config.CanBeUsed(frame, item)) return;

        Interrupt(frame, entity, cause: null);
        if (config is QuickActionItemThrowableConfig throwable && !throwable.TryAim(frame, entity, ref item)) return;

        if (config.AnticipationDuration > 0) config.QuickActionAnticipation(frame, entity, ref item, slot);
        else if (config.IsToggle) config.Activate(frame, entity, ref item, slot);
        else config.QuickAction(frame, entity, ref item, frame.TryGet(entity, out Transform3D here) ? here.Position : default, slot);
    }
}
