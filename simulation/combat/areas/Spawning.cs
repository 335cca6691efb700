namespace Draskel.Simulation;

internal static class Spawning
{
    /// Something that counts as its owner's from the first moment. What a dog leaves is its master's.
    public static EntityHandle SpawnFor(
        this Frame frame, EntityHandle owner, AssetGuid prototype, FixedVector3 position, FixedQuaternion rotation)
    {
        var entity = frame.SpawnAt(prototype, position, rotation);
        frame.Signals.OnClaimed(entity, frame.TryGet(owner, out Dog dog) ? dog.Owner : owner);
        return entity;
    }
}
