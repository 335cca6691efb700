namespace Draskel.Simulation;

public sealed class MoveTowardTeamLeader : MoveTowardGoal
{
    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal)
    {
        goal = default;
        if (!frame.Has<PlayerLink>(entity)) return false;
        var id = Teammates.LeaderOf(frame, entity);
        return frame.Ref<PlayerLink>(entity).UserId != id && TryGetPlace(frame, Teammates.Find(frame, id), out goal);
    }
}

/// <summary>Whether the agent is near its leader, with no wall of a house between them. Always true for the leader, and for the whole team once the leader's
/// character is removed. A leader who is dead or aboard the helicopter still counts.</summary>
public sealed class IsNearTeamLeader : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> MaxDistance;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<PlayerLink>(entity) || !frame.TryGet(entity, out Transform3D here)) return false;
        var leader = Teammates.Find(frame, Teammates.LeaderOf(frame, entity));
        return leader == entity || !frame.TryGet(leader, out Transform3D there)
            || (Targeting.IsWithin(here.Position, there.Position, MaxDistance.Resolve(context)) && frame.AreOnSameGround(entity, leader));
    }
}

/// <summary>Whether the leader of the agent's team is alive and doesn't lie on the ground. Always true for the leader itself.</summary>
public sealed class IsTeamLeaderAlive : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<PlayerLink>(entity)) return false;
        var leader = Teammates.Find(frame, Teammates.LeaderOf(frame, entity));
        return leader == entity || IsTargetAlive.IsAlive(frame, leader);
    }
}

/// <summary>The agent is a bot and a living player leads it.</summary>
public sealed class IsLedByPlayer : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        !Teammates.FindPlayerInLead(frame, entity).IsNone;
}

/// <summary>Gives the agent's target to other agents of its kind nearby.</summary>
public sealed class WarnCloseAllies : LeafAction
{
    [WithoutConfig, Allowed(0, 1000)] public Param<Fixed> WarnDistance;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.TryGet(entity, out Transform3D here) || !frame.Has<TargetProvider>(entity) || !frame.Has<HFSMAgent>(entity)) return;
        var kind = frame.Ref<HFSMAgent>(entity).State.Config;
        var target = frame.TargetOf(entity);
        foreach (var other in frame.Each<HFSMAgent, Transform3D, TargetProvider>())
        {
            if (other == entity || frame.Ref<HFSMAgent>(other).State.Config != kind) continue;
            if (FixedVector3.Distance(frame.Ref<Transform3D>(other).Position, here.Position) > WarnDistance.Resolve(null)) continue;
            frame.Ref<TargetProvider>(other).TargetEntity = target;
            Behaviour.Raise(frame, other, "Warned");
        }
    }
}
