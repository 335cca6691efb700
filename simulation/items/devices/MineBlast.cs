namespace Draskel.Simulation;

/// What mines and barrels leave when they go off.
internal static class MineBlast
{
    public static void Spawn(Frame frame, AssetRefEntityPrototype area, FixedVector3 position, EntityHandle emitter)
    {
        var blast = frame.SpawnAt(area.Id, position, FixedQuaternion.Identity);
        frame.Signals.OnClaimed(blast, emitter);
    }

    /// Nothing touches the wreck any more.
    public static void SwitchOff(Frame frame, EntityHandle entity)
    {
        if (frame.Has<PhysicsCollider3D>(entity)) frame.Ref<PhysicsCollider3D>(entity).Enabled = false;
    }
}
