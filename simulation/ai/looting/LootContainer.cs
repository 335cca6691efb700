/*
 * Lets a bot loot a container over several runs, with TimeSinceStartedLooting as the state: 0
 * means that nothing is open yet. LootContainer opens the nearest container, counts up to
 * LootDuration, then releases it, moves the items and raises StopLooting. It doesn't set the time
 * back to 0; StopLootingContainer does that, and has to run before the next looting can start
 * afresh.
 */
namespace Draskel.Simulation;

/// <summary>Opens the nearest container, rummages in it for a while and takes what fits.</summary>
public sealed class LootContainer : LeafAction
{
    [Allowed(0, 1000)] public Param<Fixed> LootDuration, LootMaxRange;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<PlayerCharacter>(entity) || !frame.Has<Inventory>(entity)) return;

        var reach = LootMaxRange.Resolve(context);
        // Searched anew in each run, so the result may change or vanish while the time runs. At
        // the end, None only skips the taking of items.
        var container = Nearest.Find<Container>(frame, entity, reach, IsCandidate, takesLast: true);
        ref var time = ref frame.Ref<PlayerCharacter>(entity).TimeSinceStartedLooting;
        if (time == 0)
        {
            // Leaves the time at 0, so the next run tries again to open one.
            if (container.IsNone) return;
            Open(frame, entity, container);
        }

        time += frame.DeltaTime;
        if (time < LootDuration.Resolve(context)) return;
        LetGo(frame, entity);
        if (!container.IsNone) Empty(frame, entity, container);
        Behaviour.Raise(frame, entity, "StopLooting");
    }

    /// <summary>
    /// Loot.IsTempting would be too strict here: it refuses a container that has a User and a solo
    /// one already opened, and so the very one this bot has just opened.
    /// </summary>
    private static bool IsCandidate(Frame frame, EntityHandle container, EntityHandle bot) =>
        frame.Has<Interactable>(container) && Loot.HasItems(frame, container);

    private static void Open(Frame frame, EntityHandle entity, EntityHandle container)
    {
        ref var interactable = ref frame.Ref<Interactable>(container);
        if (frame.Ref<Container>(container).IsSolo)
        {
            interactable.Config.Find(frame)?.InteractionAnticipation(frame, entity, container);
            frame.Events.InteractionAnticipationStarted(entity, container);
            interactable.IsInteractionOccurring = true;
        }
        else
        {
            frame.Events.PlayerBagOpened(entity);
            // Loot.IsTempting turns other agents away as long as this User exists.
            interactable.User = entity;
        }

        frame.Ref<Container>(container).AlreadyOpen = true;
        frame.Events.ContainerOpened(container);
    }

    /// <summary>Closes all containers that the bot has open. The nearest container may be another one than the bot has opened, so all are searched.</summary>
    internal static void LetGo(Frame frame, EntityHandle entity)
    {
        foreach (var box in frame.Each<Container, Interactable>())
        {
            ref var user = ref frame.Ref<Interactable>(box).User;
            if (user == entity) user = EntityHandle.None;
        }
    }

    private static void Empty(Frame frame, EntityHandle entity, EntityHandle container)
    {
        var box = frame.Ref<Inventory>(container);
        var bag = frame.Ref<Inventory>(entity);
        // Goes backwards, so that removing an item doesn't move those still to come.
        for (var i = frame.Heap.List(box.InventoryItems).Count - 1; i >= 0; i--)
        {
            var item = frame.Heap.List(box.InventoryItems)[i];
            // AddWhole may change this copy, while RemoveItem gets the item as it lies in the box.
            // If 6 of a stack of 10 are left over, the box keeps 6.
            var taken = item;
            if (bag.AddWhole(frame, ref taken)) box.RemoveItem(frame, item);
            else frame.Heap.List(box.InventoryItems)[i].StackSize = taken.StackSize;
        }

        if (frame.Heap.List(box.InventoryItems).Count == 0) frame.Events.ContainerEmpty(container);
    }
}

/// <summary>Ends the looting, also if the bot is interrupted, so that other characters can open the container.</summary>
public sealed class StopLootingContainer : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<PlayerCharacter>(entity)) return;
        frame.Events.PlayerBagClosed(entity);
        frame.Ref<PlayerCharacter>(entity).TimeSinceStartedLooting = 0;
        LootContainer.LetGo(frame, entity);
    }
}
