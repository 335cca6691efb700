/*
 * Answers the questions about loot on which an agent's next move depends. Many of the conditions
 * pass a filter to Nearest.Find and check whether it found something; the filter, usually from
 * Loot, decides what counts. The filters differ in whether the backpack needs room and whether a
 * container in use counts, so two conditions can disagree about the same thing.
 */
namespace Draskel.Simulation;

public sealed class IsNearPickable : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> DetectionRange;

    /// <summary>
    /// IsWanted doesn't ask for room, so a useful item counts even when the backpack is full.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<NavMeshPathfinder>(entity)
        && !Nearest.Find<Pickable>(frame, entity, DetectionRange.Resolve(context), Loot.IsWanted).IsNone;
}

public sealed class IsNearPickableCoin : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> DetectionRange;

    /// <summary>
    /// IsCoin checks neither room nor use, only that the item is a coin on open ground.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<NavMeshPathfinder>(entity)
        && !Nearest.Find<Pickable>(frame, entity, DetectionRange.Resolve(context), Loot.IsCoin).IsNone;
}

/// <summary>An item that fits into the backpack lies nearer than any container with something in it.</summary>
public sealed class IsNearestLootAPickable : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> DetectionRange;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<NavMeshPathfinder>(entity)) return false;
        var range = DetectionRange.Resolve(context);
        var pickable = Nearest.Find<Pickable>(frame, entity, range, IsLoot);
        if (pickable.IsNone) return false;
        var container = Nearest.Find<Container>(frame, entity, range, static (frame, box, _) => Loot.HasItems(frame, box));
        // On a tie the container wins: distances of 3 and 4 compare as 9 < 16 and give true, 3 and
        // 3 as 9 < 9 and give false.
        return container.IsNone || Distance(frame, entity, pickable) < Distance(frame, entity, container);
    }

    /// <summary>
    /// Each check lacks a rule of the other: IsWanted refuses a second weapon, CanBeTaken refuses
    /// what doesn't fit.
    /// </summary>
    private static bool IsLoot(Frame frame, EntityHandle pickable, EntityHandle bot) =>
        Loot.IsWanted(frame, pickable, bot) && Loot.CanBeTaken(frame, pickable, bot);

    /// <summary>
    /// Squared, which keeps the order of two distances but can't be compared with a range.
    /// </summary>
    private static Fixed Distance(Frame frame, EntityHandle a, EntityHandle b) =>
        FixedVector3.SqrDistance(frame.Ref<Transform3D>(a).Position, frame.Ref<Transform3D>(b).Position);
}

public sealed class IsNearContainer : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> DetectionRange;

    /// <summary>
    /// Turns false once the agent itself opens the container, since IsTempting refuses one with a
    /// User and a solo one that was opened.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        !Nearest.Find<Container>(frame, entity, DetectionRange.Resolve(context), Loot.IsTempting).IsNone;
}

public sealed class IsNextToContainer : Condition
{
    /// <summary>
    /// A plain value, not a Param, so it isn't resolved from the agent's context.
    /// </summary>
    [Allowed(0, 1000)] public Fixed LootRange;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        !Nearest.Find<Container>(frame, entity, LootRange, Loot.IsTempting).IsNone;
}

public sealed class IsThereAnySupplyDrop : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        !Nearest.Find<Container>(frame, entity, Nearest.Anywhere, Loot.IsSupplyDrop).IsNone;
}

/// <summary>Whether a barrel is near. A barrel that has exploded counts, too.</summary>
public sealed class IsNextToBarrel : Condition
{
    public Fixed AvoidanceRange;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        !Nearest.Find<ExplosiveBarrel>(frame, entity, AvoidanceRange, static (_, _, _) => true).IsNone;
}

/// <summary>A member of the agent's team has something in its backpack.</summary>
public sealed class HasLoot : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.TryGetPlayerTeam(entity, out var team)) return false;
        foreach (var mate in frame.Each<PlayerLink>())
        {
            // HasItems is false for a mate without an Inventory. The agent's own backpack counts
            // too if the agent has a PlayerLink.
            if (frame.Ref<PlayerLink>(mate).TeamId == team && Loot.HasItems(frame, mate)) return true;
        }

        return false;
    }
}

/// <summary>The backpack has a free cell.</summary>
public sealed class HasSpaceInInventory : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Inventory>(entity)) return false;
        ref var bag = ref frame.Ref<Inventory>(entity);
        // Counts cells only. Whether a certain item fits is a question for Loot.CanBeTaken.
        return bag.GetOccupiedSlots(frame) < bag.TotalSlots;
    }
}

/// <summary>Whether a weapon lies near. Only the first weapon in the frame is checked, even if another one lies nearer.</summary>
public sealed class IsNextToPickableWeapon : Condition
{
    /// <summary>
    /// Resolved with null in place of a context, so it can't depend on the agent's configuration.
    /// </summary>
    [WithoutConfig, Allowed(0, 1000)] public Param<Fixed> DistanceThreshold;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.TryGet(entity, out Transform3D here)) return false;
        foreach (var pickable in frame.Each<Pickable, Transform3D>())
        {
            if (Loot.IsWeapon(frame, pickable))
                return Targeting.IsWithin(frame.Ref<Transform3D>(pickable).Position, here.Position, DistanceThreshold.Resolve(null));
        }

        return false;
    }
}
