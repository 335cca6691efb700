namespace Draskel.Simulation;

public partial struct Enemy
{
    /// An enemy at a place, turned at random, with the given items, its gold and perhaps a piece of the raid's loot.
    public static EntityHandle Spawn(Frame frame, AssetRefEntityPrototype prototype, FixedVector3 position, ReadOnlySpan<InventoryItem> items)
    {
        var entity = frame.SpawnAt(prototype.Id, position, frame.RNG.Next(0, 360));
        return entity;
    }
}
