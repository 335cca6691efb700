using System.Runtime.CompilerServices;

namespace Draskel.Simulation;

/// <summary>Does nothing but count the time, so that the agent looks for a goal as soon as it moves again.</summary>
public sealed class IdleAction : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        ref var clock = ref AgentNavigation.ClockOf(frame, entity, AgentKinds.All);
        if (frame.Global.Playing && !Unsafe.IsNullRef(ref clock)) clock += frame.DeltaTime;
    }
}

public sealed class MoveForward : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (frame.TryGet(entity, out Transform3D here)) frame.SendTo(entity, here.Position + (2 * here.Forward));
    }
}

/// <summary>Stops the agent. If it is a bot or an enemy, the next action that moves it looks for its goal at once.</summary>
public sealed class StopNavMeshAgent : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        frame.Halt(entity);
        ref var clock = ref AgentNavigation.ClockOf(frame, entity, AgentKinds.Bot | AgentKinds.Enemy);
        if (!Unsafe.IsNullRef(ref clock)) clock = AgentNavigation.LookAgain;
    }
}

public sealed class ResetMoveSpeed : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.IsDashing(entity)) frame.ResetSpeed(entity);
    }
}

public sealed class SetMaxSpeed : LeafAction
{
    [Allowed(0, 30)] public Param<Fixed> MaxSpeed;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (frame.Has<NavMeshSteeringAgent>(entity)) frame.Ref<NavMeshSteeringAgent>(entity).MaxSpeed = MaxSpeed.Resolve(context);
    }
}

/// <summary>Dashes in the direction in which the agent runs.</summary>
public sealed class TryDash : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (frame.Has<Dash>(entity) && frame.TryGet(entity, out NavMeshSteeringAgent agent))
            frame.Ref<Dash>(entity).TryStartDash(frame, entity, agent.Velocity.XOY);
    }
}
