/*
 * Lets an agent go to a mate on the ground, help him and let go of him again. The link between the
 * two is `AssistingEntity` in the mate's `LastStand`: `StartAssistingAlly` writes it,
 * `StopAssistingAlly` searches for it to end the help, and `IsThereAnyAllyDown` reads it to leave
 * out mates whom others help. `MoveTowardDownAlly` and `IsNextToDownAlly` both take their mate
 * from `Teammates.FindDownAlly`.
 */
namespace Draskel.Simulation;

public sealed class MoveTowardDownAlly : MoveTowardGoal
{
    private protected override Miss AfterMiss => Miss.GoOn;

    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal) =>
        TryGetPlace(frame, Teammates.FindDownAlly(frame, entity), out goal);
}

/// <summary>Kneels down beside every mate in reach who needs help.</summary>
public sealed class StartAssistingAlly : LeafAction
{
    [WithoutConfig, Allowed(0, 1000)] public Param<Fixed> DistanceThreshold;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.TryGetPlayerTeam(entity, out var team) || !frame.TryGet(entity, out Transform3D here)) return;
        foreach (var mate in frame.Each<PlayerLink, LastStand, Transform3D, Executable>())
        {
            if (frame.Ref<PlayerLink>(mate).TeamId != team || !frame.IsDown(mate)) continue;
            if (frame.Ref<Executable>(mate).IsBeingExecuted) continue;
            if (!Targeting.IsWithin(frame.Ref<Transform3D>(mate).Position, here.Position, DistanceThreshold.Resolve(null))) continue;
            // Set before the event and the signal go out, so that a handler of the signal finds
            // the helper in place.
            frame.Ref<LastStand>(mate).AssistingEntity = entity;
            frame.Events.StartedAssistingCharacterInLastStand(entity, mate);
            frame.Signals.OnStartedAssistingCharacterInLastStand(entity, mate);
        }
    }
}

public sealed class StopAssistingAlly : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        // Neither team nor distance is checked: the link alone decides, so a mate who is out of
        // reach by now is released, too.
        foreach (var mate in frame.Each<PlayerLink, LastStand, Transform3D>())
        {
            ref var lastStand = ref frame.Ref<LastStand>(mate);
            if (lastStand.IsActive && lastStand.AssistingEntity == entity) LastStandSystem.EndHelp(frame, mate, ref lastStand);
        }
    }
}

/// <summary>A mate lies on the ground, and nobody else helps him.</summary>
public sealed class IsThereAnyAllyDown : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.TryGetPlayerTeam(entity, out var team)) return false;
        foreach (var mate in frame.Each<PlayerLink, LastStand, Executable>())
        {
            ref var lastStand = ref frame.Ref<LastStand>(mate);
            if (frame.Ref<PlayerLink>(mate).TeamId != team || !lastStand.IsActive) continue;
            if (frame.Ref<Executable>(mate).IsBeingExecuted) continue;
            // The agent's own help counts as well. Otherwise the condition would turn false as
            // soon as `StartAssistingAlly` has set the link, although the mate still lies there.
            if (lastStand.AssistingEntity.IsNone || lastStand.AssistingEntity == entity) return true;
        }

        return false;
    }
}

/// <summary>Whether the agent stands next to the mate to whom <c>MoveTowardDownAlly</c> leads.</summary>
public sealed class IsNextToDownAlly : Condition
{
    [WithoutConfig, Allowed(0, 1000)] public Param<Fixed> DistanceThreshold;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        var mate = Teammates.FindDownAlly(frame, entity);
        // Distance alone isn't enough: with a threshold of 2, a mate one unit away behind the wall
        // of a house is near, but on another island of the mesh, so the result is false.
        return frame.TryGet(entity, out Transform3D here) && frame.TryGet(mate, out Transform3D there)
            && Targeting.IsWithin(here.Position, there.Position, DistanceThreshold.Resolve(null)) && frame.AreOnSameGround(entity, mate);
    }
}
