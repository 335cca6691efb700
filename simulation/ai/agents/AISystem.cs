namespace Draskel.Simulation;

/// <summary>Runs the state machines of all agents in each tick, unless the raid is paused.</summary>
public sealed class AISystem : TickSystem, IAdded<HFSMAgent>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref HFSMAgent agent) => Guard(frame, entity, Behaviour.Start);

    public override void Update(Frame frame)
    {
        if (frame.DeltaTime == 0) return;
        foreach (var entity in frame.Each<HFSMAgent>()) Guard(frame, entity, Behaviour.Update);
    }

    /// <summary>Runs <c>turn</c> for one agent. If it fails, the error is logged, and all other agents still get their turn.</summary>
    private static void Guard(Frame frame, EntityHandle entity, Action<Frame, EntityHandle> turn)
    {
        try
        {
            turn(frame, entity);
        }
        catch (Exception error)
        {
            var kind = frame.TryGet(entity, out HFSMAgent agent) ? frame.FindAsset<AgentConfig>(agent.State.Config)?.Name : null;
            frame.Context.Log.ErrorOnce($"{kind ?? "Agent"} {entity} in state \"{Behaviour.StateName(frame, entity)}\"", error);
        }
    }
}
