/*
 * Supplies the goals for agents that walk to loot. Each MoveTowardGoal class here finds the
 * nearest thing that passes a filter from Loot and hands it to TryGetPlace, whose result tells
 * whether there is a goal. The two coin actions at the end move nobody and only raise events.
 */
namespace Draskel.Simulation;

/// <summary>Walks to a container, even if another character has it open: that character may leave something.</summary>
public sealed class MoveTowardNearestContainer : MoveTowardGoal
{
    [Allowed(0, 1000)] public Param<Fixed> DetectionRange;

    /// <summary>
    /// One item that fits is enough, and a container without any such item is no goal.
    /// </summary>
    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal)
    {
        var container = Nearest.Find<Container>(frame, entity, DetectionRange.Resolve(context), Loot.IsWorthTheWay, takesLast: true);
        return TryGetPlace(frame, container, out goal);
    }
}

public sealed class MoveTowardNearestSupplyDrop : MoveTowardGoal
{
    /// <summary>
    /// Unlike the walk to a container, this one passes over a drop that another character has open,
    /// since IsSupplyDrop includes IsTempting.
    /// </summary>
    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal)
    {
        var supplyDrop = Nearest.Find<Container>(frame, entity, Nearest.Anywhere, Loot.IsSupplyDrop, takesLast: true);
        return TryGetPlace(frame, supplyDrop, out goal);
    }
}

public sealed class MoveTowardNearestPickable : MoveTowardGoal
{
    [Allowed(0, 1000)] public Param<Fixed> DetectionRange;

    private protected override Miss AfterMiss => Miss.LookAtOnce;

    /// <summary>
    /// CanBeTaken asks for room, but not whether the agent already holds a weapon, as IsWanted
    /// does.
    /// </summary>
    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal)
    {
        var pickable = Nearest.Find<Pickable>(frame, entity, DetectionRange.Resolve(context), Loot.CanBeTaken, takesLast: true);
        return TryGetPlace(frame, pickable, out goal);
    }
}

public sealed class MoveTowardNearestPickableCoin : MoveTowardGoal
{
    [Allowed(0, 1000)] public Param<Fixed> DetectionRange;

    /// <summary>
    /// The only walk here that names its Kinds; the others leave them to the base class.
    /// </summary>
    private protected override AgentKinds Kinds => AgentKinds.Bot | AgentKinds.Drone;
    private protected override Miss AfterMiss => Miss.LookAtOnce;

    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal)
    {
        var coin = Nearest.Find<Pickable>(frame, entity, DetectionRange.Resolve(context), Loot.IsCoin, takesLast: true);
        return TryGetPlace(frame, coin, out goal);
    }
}

public sealed class StartMovingTowardNearestPickableCoin : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Events.DroneStartedMovingTowardCoin(entity);
}

public sealed class StopMovingTowardNearestPickableCoin : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Events.DroneStoppedMovingTowardCoin(entity);
}
