namespace Draskel.Simulation;

/// <summary>Spawns enemies at once, even if no player or bot is near.</summary>
internal static class EnemyArrivals
{
    /// <summary>How many enemies can come at once. No wave has as many, and a frame that is full of enemies has no room for a single bullet.</summary>
    private const int Most = 100;

    public static void Spawn(Frame frame, SpawnData<AssetGuid>[] data, Action<Frame, EntityHandle> spawned)
    {
        var left = Most;
        foreach (var kind in data)
        {
            if (frame.FindAsset<EntityPrototype>(kind.Data) == null)
            {
                frame.Context.Log.Error($"EnemyConfig with id {kind.Data} not found");
                continue;
            }

            foreach (var position in kind.Positions)
            {
                if (left-- <= 0) return;
                spawned(frame, Enemy.Spawn(frame, new AssetRefEntityPrototype(kind.Data), position, []));
            }
        }
    }
}
