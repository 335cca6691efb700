namespace Draskel.Simulation;

/// Enemies that come at once, wherever players stand.
internal static class EnemyArrivals
{
    public static void Spawn(Frame frame, SpawnData<AssetGuid>[] data, Action<Frame, EntityHandle> spawned)
    {
        foreach (var kind in data)
        {
            if (frame.FindAsset<EntityPrototype>(kind.Data) == null)
            {
                frame.Context.Log.Error($"EnemyConfig with id {kind.Data} not found");
                continue;
            }

            foreach (var position in kind.Positions)
                spawned(frame, Enemy.Spawn(frame, new AssetRefEntityPrototype(kind.Data), position, []));
        }
    }
}
