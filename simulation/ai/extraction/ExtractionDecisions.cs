/*
 * Tests for a bot's way out of the raid; they read the frame and change nothing.
 * CheckForExtraction sets the wish to leave, CallHelicopter turns a waiting zone into a triggered
 * one, and BoardHelicopter takes the bot out once it is ready. The zone tests go by team and
 * state, mostly through ExtractionZones.
 */
namespace Draskel.Simulation;

public sealed class IsWillingToExtract : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<PlayerCharacter>(entity) && frame.Ref<PlayerCharacter>(entity).WantToExtract;
}

/// <summary>The helicopter of the bot's team can be called.</summary>
public sealed class IsThereAnyExtractionWaiting : Condition
{
    /// <summary>
    /// BoardHelicopter removes the pathfinder, so a bot that is already aboard fails here.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<NavMeshPathfinder>(entity) && ExtractionZones.HasOwn(frame, entity, ExtractionState.Waiting, Nearest.Anywhere);
}

/// <summary>The helicopter of the bot's team has landed.</summary>
public sealed class IsThereAnyExtractionReady : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<NavMeshPathfinder>(entity) && ExtractionZones.HasOwn(frame, entity, ExtractionState.Ready, Nearest.Anywhere);
}

/// <summary>The helicopter of the bot's team can be called, or that of any team has landed.</summary>
public sealed class IsThereAnyExtractionWaitingOrReady : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<NavMeshPathfinder>(entity) || !frame.TryGetPlayerTeam(entity, out var team)) return false;
        foreach (var place in frame.Each<Extraction, Transform3D>())
        {
            ref var zone = ref frame.Ref<Extraction>(place);
            // For a bot of team 2, a landed helicopter of team 1 counts, but one of team 1 that is
            // still waiting doesn't.
            if (zone.State == ExtractionState.Ready || (zone.State == ExtractionState.Waiting && zone.TeamId == team)) return true;
        }

        return false;
    }
}

/// <summary>
/// True within a reach of 1, or of 3 if the pathfinder has no room. Turns false once the helicopter
/// is called, since the zone is then Triggered.
/// </summary>
public sealed class IsNextToExtraction : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        ExtractionZones.IsBesideOwn(frame, entity, ExtractionState.Waiting);
}

/// <summary>
/// BoardHelicopter itself looks at neither state nor distance, so it relies on a test like this one
/// before it.
/// </summary>
public sealed class IsNextToHelicopter : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        ExtractionZones.IsBesideOwn(frame, entity, ExtractionState.Ready);
}
