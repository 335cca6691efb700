/*
 * Decides whether a target can be seen, from two lists of reasons to hide it, total and partial;
 * it is visible only while both are empty. Adding and removing change the lists on the frame's
 * heap, not the struct, and raise events about what the target then looks like. TargetSystem
 * allocates both lists when a Target is added, and these methods need them.
 */
namespace Draskel.Simulation;

public partial struct Target
{
    public readonly bool IsVisible(Frame frame) =>
        frame.Heap.List(TotalInvisibilityStacks).Count == 0 && frame.Heap.List(PartialInvisibilityStacks).Count == 0;

    /// <summary>What hides the target. Null: it can be seen. Total invisibility, as from smoke, counts before partial, as from a cloak.</summary>
    public readonly InvisibilityType? HiddenBy(Frame frame) =>
        frame.Heap.List(TotalInvisibilityStacks).Count > 0 ? InvisibilityType.Total
        : frame.Heap.List(PartialInvisibilityStacks).Count > 0 ? InvisibilityType.Partial
        : null;

    /// <summary>Hides the target for one more reason. The same reason may be added several times.</summary>
    public readonly void AddInvisibilityStack(
        Frame frame, EntityHandle source, EntityHandle targetEntity, QString64 id, InvisibilityType type)
    {
        var total = frame.Heap.List(TotalInvisibilityStacks);
        var partial = frame.Heap.List(PartialInvisibilityStacks);
        // Has to be read before the new entry is added. A cloak on a visible target raises Partial
        // and smoke on top of it Total, but a cloak under smoke or a second smoke raises nothing.
        var tells = type == InvisibilityType.Total ? total.Count == 0 : total.Count + partial.Count == 0;
        (type == InvisibilityType.Total ? total : partial).Add(new InvisibilityStack { Source = source, Id = id });
        if (tells) frame.Events.EntityTurnedInvisible(targetEntity, type);
    }

    /// <summary>
    /// Takes one entry with this id from each list, whichever source added it; an unknown id
    /// changes nothing. With smoke and a cloak, the end of the smoke raises Partial, and then the
    /// end of the cloak raises EntityTurnedVisible.
    /// </summary>
    public readonly void RemoveInvisibilityStack(Frame frame, QString64 id, EntityHandle targetEntity)
    {
        var total = frame.Heap.List(TotalInvisibilityStacks);
        var partial = frame.Heap.List(PartialInvisibilityStacks);
        var lostTotal = RemoveFirst(total, id) && total.Count == 0;
        var lostPartial = RemoveFirst(partial, id) && partial.Count == 0;
        if (!lostTotal && !lostPartial) return;

        if (total.Count > 0) frame.Events.EntityTurnedInvisible(targetEntity, InvisibilityType.Total);
        else if (partial.Count > 0) frame.Events.EntityTurnedInvisible(targetEntity, InvisibilityType.Partial);
        else frame.Events.EntityTurnedVisible(targetEntity);
    }

    private static bool RemoveFirst(FrameList<InvisibilityStack> stacks, QString64 id)
    {
        for (var i = 0; i < stacks.Count; i++)
        {
            if (stacks[i].Id != id) continue;
            stacks.RemoveAt(i);
            return true;
        }

        return false;
    }
}
