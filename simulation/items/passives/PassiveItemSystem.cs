/*
 * Decides when the items in a wearer's two passive slots take effect. Update looks for items that
 * are due and for delayed ones whose wait is over, while dashes and kills arrive as signals and go
 * through Trigger. An item that may start goes to Fire, which runs the effect at once or marks the
 * item, so that a later Update runs it.
 */
namespace Draskel.Simulation;

/// <summary>Lets worn passive items do their work.</summary>
public sealed class PassiveItemSystem : EntitySystem<PassiveItemSlot1, PassiveItemSlot2>, ISignalOnDashStarted, ISignalOnKilled
{
    public override void Update(Frame frame, EntityHandle entity, ref PassiveItemSlot1 first, ref PassiveItemSlot2 second)
    {
        for (var slot = 1; slot <= 2; slot++)
        {
            ref var item = ref ItemIn(frame, entity, slot);
            if (item.Config.Find(frame) is not PassiveItemConfig config) continue;

            ref var passive = ref item.Data.PassiveItem;
            if (passive.HasBeenTriggered)
            {
                // CanBeTriggered isn't asked again after the wait: it gave its answer when the
                // delay began.
                if (!config.IsDelayOver(frame, passive.LastTriggerFrameNumber)) continue;
                passive.HasBeenTriggered = false;
                config.TriggerPassiveEffect(frame, entity, ref passive, slot);
            }
            else if (config.IsDue(frame, entity, passive.EffectLastOccurrenceFrameNumber) && config.CanBeTriggered(frame, entity, passive))
            {
                Fire(frame, entity, config, ref passive, slot);
            }
        }
    }

    public void OnDashStarted(Frame frame, EntityHandle source) =>
        Trigger(frame, source, EffectItemConfig.EffectTriggerType.OnDash, needsCooldown: true);

    public void OnKilled(Frame frame, EntityHandle character, EntityHandle killer)
    {
        // Neither call asks for a finished cooldown. An item that needs one checks it in
        // CanBeTriggered, as the defibrillator does.
        Trigger(frame, character, EffectItemConfig.EffectTriggerType.OnDeath, needsCooldown: false);
        Trigger(frame, killer, EffectItemConfig.EffectTriggerType.OnKill, needsCooldown: false);
    }

    /// <summary>The item in slot 1 or 2.</summary>
    internal static ref InventoryItem ItemIn(Frame frame, EntityHandle wearer, int slotIndex)
    {
        // Returned by reference, so that callers change the slot itself, for instance to empty it.
        // Any index but 1 means slot 2.
        if (slotIndex == 1) return ref frame.Ref<PassiveItemSlot1>(wearer).PassiveInventoryItem;
        return ref frame.Ref<PassiveItemSlot2>(wearer).PassiveInventoryItem;
    }

    private static void Trigger(Frame frame, EntityHandle wearer, EffectItemConfig.EffectTriggerType trigger, bool needsCooldown)
    {
        if (!frame.Has<PassiveItemSlot1>(wearer) || !frame.Has<PassiveItemSlot2>(wearer)) return;
        for (var slot = 1; slot <= 2; slot++)
        {
            ref var item = ref ItemIn(frame, wearer, slot);
            if (item.Config.Find(frame) is not PassiveItemConfig config || (config.TriggerType & trigger) == 0) continue;

            ref var passive = ref item.Data.PassiveItem;
            if (needsCooldown && !config.IsReady(frame, passive.EffectLastOccurrenceFrameNumber)) continue;
            if (config.CanBeTriggered(frame, wearer, passive)) Fire(frame, wearer, config, ref passive, slot);
        }
    }

    private static void Fire(Frame frame, EntityHandle wearer, PassiveItemConfig config, ref PassiveItem passive, int slot)
    {
        if (config.EffectDelay <= 0)
        {
            config.TriggerPassiveEffect(frame, wearer, ref passive, slot);
            return;
        }

        // The cooldown doesn't start yet, since the effect stamps its time when it runs. Another
        // trigger during the wait starts the delay anew.
        passive.HasBeenTriggered = true;
        passive.LastTriggerFrameNumber = frame.Clock;
    }
}
