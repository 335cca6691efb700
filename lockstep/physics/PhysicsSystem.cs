namespace Draskel.Lockstep;

/// <summary>The physics step: signals what enters and leaves triggers, before any system of the game runs.</summary>
public sealed class PhysicsSystem : TickSystem, IEntityDestroying, IAdded<CharacterController3D>
{
    public override void Update(Frame frame)
    {
        if (frame.DeltaTime != 0) frame.Triggers.Step();
    }

    public void OnDestroying(Frame frame, EntityHandle entity) => frame.Triggers.End(entity);

    public void OnAdded(Frame frame, EntityHandle entity, ref CharacterController3D component) =>
        component.MaxSpeed = component.ConfigOf(frame).MaxSpeed;
}
