namespace Draskel.Simulation;

/// Gives every agent its turn.
public sealed class AISystem : FreeSystem, IAdded<HFSMAgent>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref HFSMAgent agent) => Behaviour.Start(frame, entity);

    public override void Update(Frame frame)
    {
        if (frame.DeltaTime == 0) return;
        foreach (var entity in frame.Each<HFSMAgent>()) Behaviour.Update(frame, entity);
    }
}
