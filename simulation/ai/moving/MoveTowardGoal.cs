using System.Runtime.CompilerServices;

namespace Draskel.Simulation;

/// <summary>Goes after something that may move: looks twice a second where it is.</summary>
public abstract class MoveTowardGoal : LeafAction
{
    private protected virtual AgentKinds Kinds => AgentKinds.Bot;

    /// <summary>When the agent looks again if it has found no goal. <c>LookAtOnce</c>: in the next tick. <c>WaitAgain</c>: half a second later. <c>GoOn</c>:
    /// one tick sooner than with <c>WaitAgain</c>.</summary>
    private protected virtual Miss AfterMiss => Miss.WaitAgain;

    /// <summary>Whether the agent may go through doors. False for agents that flee: inside a house they stay inside, and outside they stay outside.</summary>
    private protected virtual bool UsesDoors => true;

    private protected enum Miss { WaitAgain, LookAtOnce, GoOn }

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        ref var clock = ref AgentNavigation.ClockOf(frame, entity, Kinds);
        if (Unsafe.IsNullRef(ref clock)) return;
        if (clock >= AgentNavigation.LookAgain)
        {
            var found = TryFindGoal(frame, entity, context, out var goal);
            if (found || AfterMiss != Miss.LookAtOnce) clock = 0;
            if (found && UsesDoors) frame.SendThroughDoors(entity, goal);
            else if (found) frame.SendTo(entity, goal);
            else if (AfterMiss != Miss.GoOn) return;
        }

        clock += frame.DeltaTime;
    }

    protected abstract bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal);

    protected static bool TryGetPlace(Frame frame, EntityHandle entity, out FixedVector3 place)
    {
        var has = frame.Has<Transform3D>(entity);
        place = has ? frame.Ref<Transform3D>(entity).Position : default;
        return has;
    }

    /// <summary>The point that is one unit from the agent, straight away from the danger.</summary>
    protected static FixedVector3 AwayFrom(FixedVector3 own, FixedVector3 danger) => own + (own - danger).Normalized;
}

public sealed class ChaseTarget : MoveTowardGoal
{
    /// <summary>An enemy touches its target if the distance between them is at most the sum of their colliders' radii, multiplied by this factor. It is more
    /// than 1, since heads and arms stick out of the colliders. Weapons such as claws need a longer reach than that.</summary>
    private static readonly Fixed ArmsLength = Fixed.Ratio(13, 10);

    private protected override AgentKinds Kinds => AgentKinds.Enemy | AgentKinds.Dog | AgentKinds.Bot;

    /// <summary>Stops an enemy that touches its target. Otherwise, players couldn't see their own characters among the enemies. An enemy that doesn't see its
    /// target goes on: a giant can touch it around a corner, but not strike it there.</summary>
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Enemy>(entity) || !IsTouchingTarget(frame, entity) || !frame.SeesTarget(entity))
        {
            base.Run(frame, entity, ref context);
            return;
        }

        frame.Halt(entity);
        AgentNavigation.ClockOf(frame, entity, Kinds) = AgentNavigation.LookAgain;
    }

    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal) =>
        TryGetPlace(frame, frame.TargetOf(entity), out goal);

    private static bool IsTouchingTarget(Frame frame, EntityHandle entity) =>
        frame.TryGetTarget(entity, out var own, out var target)
        && Targeting.IsWithin(own.XOZ, target.XOZ, ArmsLength * (RadiusOf(frame, entity) + RadiusOf(frame, frame.TargetOf(entity))));

    private static Fixed RadiusOf(Frame frame, EntityHandle entity) =>
        frame.TryGet(entity, out PhysicsCollider3D body) ? body.Shape.Radius : 0;
}

/// <summary>Runs away from the target. The agent stands still while its weapon winds up, if that weapon can't be used while walking.</summary>
public sealed class FleeFromTarget : MoveTowardGoal
{
    private protected override AgentKinds Kinds => AgentKinds.Enemy | AgentKinds.Bot;
    private protected override bool UsesDoors => false;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (frame.TryGetWeapon(entity, out var weapon) && weapon.StopMovementOnUse && frame.WeaponOf(entity).AnticipationTimer > 0)
            frame.Halt(entity);
        else if (frame.TryGetTarget(entity, out _, out _)) base.Run(frame, entity, ref context);
    }

    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal)
    {
        var has = frame.TryGetTarget(entity, out var own, out var target);
        goal = AwayFrom(own, target);
        return has;
    }
}

public sealed class MoveAwayFromNearestBarrel : MoveTowardGoal
{
    [WithoutConfig, Allowed(0, 1000)] public Param<Fixed> AvoidanceRange;

    private protected override AgentKinds Kinds => AgentKinds.Enemy | AgentKinds.Bot;
    private protected override bool UsesDoors => false;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!NearestBarrel(frame, entity).IsNone) base.Run(frame, entity, ref context);
    }

    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal)
    {
        var has = TryGetPlace(frame, NearestBarrel(frame, entity), out var barrel);
        goal = has ? AwayFrom(frame.Ref<Transform3D>(entity).Position, barrel) : default;
        return has;
    }

    private EntityHandle NearestBarrel(Frame frame, EntityHandle entity) =>
        Nearest.Find<ExplosiveBarrel>(frame, entity, AvoidanceRange.Resolve(null), static (_, _, _) => true, takesLast: true);
}

public sealed class FallBackToSpawnPoint : MoveTowardGoal
{
    private protected override AgentKinds Kinds => AgentKinds.Enemy;

    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal)
    {
        goal = frame.Ref<Enemy>(entity).SpawnPoint;
        return true;
    }
}
