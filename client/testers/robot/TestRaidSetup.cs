namespace Draskel.Client;

// This `using` stands inside the namespace to take precedence over `Draskel.Generation`, whose frames have members of the same names.
using Draskel.Simulation;

/// <summary>Empties a running raid of one player and puts single things into it, for tests and pictures. It changes the frame between two ticks, so it can't be
/// used in a raid with other computers.</summary>
public sealed class TestRaidSetup
{
    /// <summary>A mode whose raids have neither bots nor waves.</summary>
    public const string Mode = "desert_FTUE";

    private int _nextItem = 1_000_000;

    /// <summary>Empties the raid. The player gets more health than he can lose, and stands on the widest open ground of the map.</summary>
    public TestRaidSetup()
    {
        Clear();

        // Lets players of different teams hurt each other: some raids don't allow it.
        Q.FV.Global.Friendly = false;
        Middle = OpenGround();
        Walk(0, 0);
        ref var health = ref Q.FV.Ref<Health>(Q.Me);
        health.MaxValue = health.CurrentValue = 30_000;
    }

    public Vector3 Middle { get; }

    /// <summary>The local team's exit.</summary>
    public EntityHandle Exit =>
        All<Extraction>().First(zone => GameManager.Instance!.IsInSameTeamAsLocal(Q.FV.Ref<Extraction>(zone).TeamId));

    public static List<EntityHandle> All<T>() where T : unmanaged, IComponent<T>
    {
        var found = new List<EntityHandle>();
        foreach (var entity in Q.FV.Each<T>()) found.Add(entity);
        return found;
    }

    /// <summary>Removes everything but players and exits.</summary>
    public void Clear()
    {
        var frame = Q.FV;
        foreach (var map in All<EnemySpawnerContainer>()) frame.Heap.List(frame.Ref<EnemySpawnerContainer>(map).Spawners).Clear();
        frame.Heap.List(frame.Global.EnemySpawnQueue).Clear();
        foreach (var entity in All<View>())
            if (!frame.Has<PlayerCharacter>(entity) && !frame.Has<Extraction>(entity)) frame.Destroy(entity);
    }

    /// <summary>Stops the bots: they stand where they are put, and shoot at nobody.</summary>
    public void Halt()
    {
        foreach (var bot in All<HFSMAgent>())
        {
            if (!Q.FV.Has<PlayerCharacter>(bot)) continue;
            Q.FV.Remove<HFSMAgent>(bot);
            Q.FV.Ref<NavMeshPathfinder>(bot).Stop(Q.FV, bot);
        }
    }

    /// <summary>Drops a container with this item from the air, as if the team's score had earned it.</summary>
    public EntityHandle DropPod(LootPointType type, float x, float z, string item)
    {
        var config = GameAssets.Find<ItemConfig>(item);
        var pod = new LootSpawnInfo
        {
            Position = At(x, z), IsSolo = true, LootPointType = type,
            Items = [InventoryItem.FromConfig(new() { Id = config.Id }, config.ItemType, _nextItem++, 1)],
        };
        Q.FV.MapConfigOf(All<GameMap>()[0])!.SpawnLoot(Q.FV, [pod], "25 kills reward");
        return All<Container>()[^1];
    }

    /// <summary>Spawns an entity that faces the camera, with these items in it. <c>x</c> and <c>z</c> are measured from <c>Middle</c>.</summary>
    public EntityHandle Put(string prototype, float x, float z, params string[] items)
    {
        var entity = Q.FV.SpawnAt(AssetGuid.Of(prototype), At(x, z), 180);
        if (Q.FV.Has<Enemy>(entity)) Q.FV.Ref<Enemy>(entity).SpawnPoint = At(x, z);
        foreach (var name in items)
        {
            var config = GameAssets.Find<ItemConfig>(name);
            var item = InventoryItem.FromConfig(new() { Id = config.Id }, config.ItemType, _nextItem++, 1);
            Q.FV.Ref<Inventory>(entity).AddWhole(Q.FV, ref item);
        }
        return entity;
    }

    public void Walk(float x, float z) => Move(Q.Me, x, z);
    public void Move(EntityHandle entity, float x, float z) => Q.FV.Place(entity, At(x, z), FixedQuaternion.Identity);

    /// <summary>Hurts a character or thing. <c>by</c>: the attacker. Null: the local player.</summary>
    public void Hurt(EntityHandle victim, int damage, EntityHandle? by = null) =>
        Q.FV.Signals.OnDamage(new DamageInfo { Target = victim, Source = by ?? Q.Me, Value = damage });

    public void Kill(EntityHandle victim, EntityHandle? by = null) => Hurt(victim, Q.FV.Ref<Health>(victim).CurrentValue, by);

    /// <summary>Lets a player who is down get up, as if a teammate had helped him.</summary>
    public void HelpUp(EntityHandle fallen)
    {
        ref var state = ref Q.FV.Ref<LastStand>(fallen);
        state.RecoveryTimer = state.RecoveryDuration + 1;
    }

    /// <summary>Lets the local player use a thing. He is moved beside it first: the command only works if he stands there in the next tick.</summary>
    public void Use(EntityHandle thing)
    {
        const int arm = 2;
        var (here, there) = (Q.FV.Ref<Transform3D>(Q.Me).Position, Q.FV.Ref<Transform3D>(thing).Position);
        if (FixedVector3.Distance(here, there) > arm) Q.FV.Place(Q.Me, there - FixedVector3.Forward * arm, FixedQuaternion.Identity);
        MultiplayerManager.Send(new InteractCommand { Interactable = thing });
    }

    /// <summary>Calls the helicopter, or boards it.</summary>
    public void UseExit(EntityHandle exit) => MultiplayerManager.Send(new TriggerExtractionCommand { ExtractionEntity = exit });

    public void Open(EntityHandle exit) => Q.FV.Ref<Extraction>(exit).SetState(Q.FV, exit, ExtractionState.Waiting);

    /// <summary>Moves the first item of a box into the local player's bag, by the same command as when he moves it himself.</summary>
    public void Take(EntityHandle box)
    {
        var item = Q.FV.Heap.List(Q.FV.Ref<Inventory>(box).InventoryItems)[0];
        Q.FV.Ref<Inventory>(Q.Me).CanAddItem(Q.FV, item, out var x, out var y);
        MultiplayerManager.Send(new MoveInventoryItemCommand
        {
            SourceInventory = box, TargetInventory = Q.Me, InstanceId = item.InstanceId, EndX = x, EndY = y,
        });
    }

    public FixedVector3 At(float x, float z) => (Middle + new Vector3(x, 0, z)).ToFixed();

    private static Vector3 OpenGround()
    {
        const int reach = 40, step = 2;
        var ground = Q.FV.FindAsset<NavMesh>(Q.FV.Global.CurrentNavMeshRef)!;
        var (best, widest) = (Vector3.Zero, 0f);
        for (var x = -reach; x <= reach; x += step)
            for (var z = -reach; z <= reach; z += step)
            {
                var place = new Vector3(x, 0, z);
                var free = 0f;
                while (IsWalkableAround(place, free)) free += .5f;
                if (free > widest) (best, widest) = (place, free);
            }
        return best;

        bool IsWalkableAround(Vector3 place, float radius) =>
            Enumerable.Range(0, 24).All(i => ground.Contains((place + ExtenderVector.DegreeToVector3(15 * i) * radius).ToFixed()));
    }
}
