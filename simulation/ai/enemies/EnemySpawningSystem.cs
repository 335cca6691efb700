namespace Draskel.Simulation;

/// <summary>Spawns a map's enemies one after the other, as characters of players or bots come near. The enemies of a group spawn all at once.</summary>
public sealed class EnemySpawningSystem : TickSystem, ISignalOnPatternSpawn
{
    private const int TicksBetweenSpawns = 15;

    /// <summary>The squared distance from a player to the corner of his screen.</summary>
    private const int SqrPicture = 144;

    private static readonly Fixed SecondsOfGrace = Fixed.Ratio(12, 10);

    public override void OnInit(Frame frame) => frame.Global.EnemySpawnQueue = frame.Heap.Allocate<EnemySpawningData>();

    public override void Update(Frame frame)
    {
        if (frame.DeltaTime == 0 || frame.Clock % TicksBetweenSpawns != 0 || !frame.Global.Playing) return;
        Span<FixedVector3> players = stackalloc FixedVector3[frame.Count<PlayerLink>()];
        FindPlayers(frame, ref players);
        foreach (var container in frame.Each<EnemySpawnerContainer>())
        {
            foreach (ref var waiting in frame.Heap.List(frame.Ref<EnemySpawnerContainer>(container).Spawners))
            {
                if (waiting.Spawned || !IsAnyNear(players, waiting.Position.XOY, frame.RuntimeConfig.MinEnemySpawnDistance)) continue;
                waiting.Spawned = true;
                frame.Heap.List(frame.Global.EnemySpawnQueue).Add(waiting);
            }
        }

        SpawnNext(frame, players);
    }

    public void OnPatternSpawn(Frame frame, EntityHandle pattern, ref PatternEnemySpawner spawner)
    {
        if (!frame.TryGet(pattern, out Transform3D centre) || frame.FindAsset<NavMesh>(frame.Global.CurrentNavMeshRef) is not { } mesh)
            return;

        var positions = frame.Heap.List(spawner.Positions);
        var prototypes = frame.Heap.List(spawner.Prototypes);
        for (var i = 0; i < positions.Count && i < prototypes.Count; i++)
        {
            using var random = frame.DrawApart();
            var position = centre.Position + positions[i];
            if (!mesh.Contains(position)) continue;

            var enemy = Enemy.Spawn(frame, prototypes[i], position, []);
            if (frame.Has<TargetProvider>(enemy))
            {
                ref var provider = ref frame.Ref<TargetProvider>(enemy);
                provider.IsActive = false;
                provider.TimeUntilActive = SecondsOfGrace;
            }

            frame.Events.OnPatternSpawned(enemy);
        }
    }

    private static void SpawnNext(Frame frame, ReadOnlySpan<FixedVector3> players)
    {
        var queue = frame.Heap.List(frame.Global.EnemySpawnQueue);
        if (queue.Count > 0 && frame.Global.LastFrameAnEnemyWasSpawned < frame.Clock) Spawn(frame, queue, 0);

        // Enemies that a player would see on his screen spawn at once. At a raid's start dozens are waiting, and the last ones would appear before his eyes.
        for (var i = 0; i < queue.Count;)
        {
            if (IsAnyNear(players, queue[i].Position.XOY, SqrPicture)) Spawn(frame, queue, i);
            else i++;
        }
    }

    private static void Spawn(Frame frame, FrameList<EnemySpawningData> queue, int place)
    {
        var next = queue[place];
        queue.RemoveAt(place);
        frame.Global.LastFrameAnEnemyWasSpawned = (uint)frame.Clock;
        using var random = frame.DrawApart(RandomStream.Enemy, next.Position.XOY.Number());
        var enemy = Enemy.Spawn(frame, next.EnemyPrototype, next.Position.XOY, []);
        if (next.Animated) frame.Events.OnPatternSpawned(enemy);
    }

    /// <summary>Collects the positions of players and bots once, since hundreds of waiting enemies are compared with them.</summary>
    private static void FindPlayers(Frame frame, ref Span<FixedVector3> players)
    {
        var count = 0;
        foreach (var player in frame.Each<PlayerLink, Transform3D>()) players[count++] = frame.Ref<Transform3D>(player).Position;
        players = players[..count];
    }

    private static bool IsAnyNear(ReadOnlySpan<FixedVector3> players, FixedVector3 place, Fixed sqrDistance)
    {
        foreach (var player in players)
        {
            if (FixedVector3.SqrDistance(player, place) < sqrDistance) return true;
        }

        return false;
    }
}
