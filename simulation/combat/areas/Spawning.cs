namespace Draskel.Simulation;

internal static class Spawning
{
    /// <summary>Spawns something that belongs to its owner from the first moment. What a dog spawns belongs to the dog's owner.</summary>
    public static EntityHandle SpawnFor(
        this Frame frame, EntityHandle owner, AssetGuid prototype, FixedVector3 position, FixedQuaternion rotation)
    {
        var entity = frame.SpawnAt(prototype, position, rotation);
        frame.Signals.OnClaimed(entity, frame.TryGet(owner, out Dog dog) ? dog.Owner : owner);
        return entity;
    }
}
