/*
 * Starts and stops the items in an agent's quick slots 1 and 2 and tells whether it has or uses
 * one. `HealingItems.TryGet` decides what counts as healing, both for starting an item and for
 * `HasHealingItemEquipped`. `StopTryingToHeal` and `IsUsingItem` ask `QuickActionItemSystem`
 * directly and so take in other items. `ItemIn` is called only after a config was found for the
 * slot.
 */
namespace Draskel.Simulation;

/// <summary>Begins to use the first healing item that can be used.</summary>
public sealed class TryUseHealItem : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        // Slot 2 gets its turn if slot 1 holds no healing item or one that `CanBeUsed` refuses. At
        // most one item is started in a run.
        for (var slot = 1; slot <= 2; slot++)
        {
            if (HealingItems.TryGet(frame, entity, slot, out var config) && TryUse(frame, entity, slot, config)) return;
        }
    }

    private static bool TryUse(Frame frame, EntityHandle entity, int slot, QuickActionItemConfig config)
    {
        ref var item = ref QuickActionItemSystem.ItemIn(frame, entity, slot);
        if (!config.CanBeUsed(frame, item)) return false;
        // Pills bypass `Activate`: with an `AnticipationDuration` of 0.5 they begin with
        // `QuickActionAnticipation`, with 0 `QuickAction` is called at once.
        if (config is not QuickActionItemHealingPillsConfig) config.Activate(frame, entity, ref item, slot);
        else if (config.AnticipationDuration > 0) config.QuickActionAnticipation(frame, entity, ref item, slot);
        else config.QuickAction(frame, entity, ref item, item.TargetDestination, slot);
        return true;
    }
}

/// <summary>Switches off all quick items that are on. Items that aren't used up can be used again at once.</summary>
public sealed class StopTryingToHeal : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        for (var slot = 1; slot <= 2; slot++)
        {
            // An item in use that isn't a toggle is left alone, so `IsUsingItem` can still be true
            // afterward.
            if (QuickActionItemSystem.TryGetConfig(frame, entity, slot, out var config) && config.IsToggle
                && QuickActionItemSystem.ItemIn(frame, entity, slot).IsInUse)
            {
                QuickActionItemSystem.Cancel(frame, entity, slot, config);
            }
        }
    }
}

/// <summary>
/// Doesn't ask `CanBeUsed`, so it can be true while `TryUseHealItem` starts nothing.
/// </summary>
public sealed class HasHealingItemEquipped : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        HealingItems.TryGet(frame, entity, 1, out _) || HealingItems.TryGet(frame, entity, 2, out _);
}

/// <summary>Whether the agent uses a quick item of any kind, not only one that heals.</summary>
public sealed class IsUsingItem : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        IsInUse(frame, entity, 1) || IsInUse(frame, entity, 2);

    private static bool IsInUse(Frame frame, EntityHandle entity, int slot) =>
        QuickActionItemSystem.TryGetConfig(frame, entity, slot, out _) && QuickActionItemSystem.ItemIn(frame, entity, slot).IsInUse;
}

internal static class HealingItems
{
    /// <summary>
    /// When the result is false, `config` may still hold an item of another kind.
    /// </summary>
    public static bool TryGet(Frame frame, EntityHandle entity, int slot, out QuickActionItemConfig config) =>
        QuickActionItemSystem.TryGetConfig(frame, entity, slot, out config)
        && config is QuickActionItemHealingBandageConfig or QuickActionItemHealingKitConfig or QuickActionItemHealingPillsConfig;
}
