namespace Draskel.Simulation;

/// <summary>Gives every agent its turn.</summary>
public sealed class AISystem : FreeSystem, IAdded<HFSMAgent>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref HFSMAgent agent) => Guard(frame, entity, Behaviour.Start);

    public override void Update(Frame frame)
    {
        if (frame.DeltaTime == 0) return;
        foreach (var entity in frame.Each<HFSMAgent>()) Guard(frame, entity, Behaviour.Update);
    }

    /// <summary>An agent that fails loses its own turn, and nobody else's.</summary>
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
