namespace Draskel.Simulation;

public partial struct Enemy
{
    private const int SecondsAfterBurst = 2;

    public void Init(Frame frame, EntityHandle entity)
    {
        SpawnPoint = frame.Ref<Transform3D>(entity).Position;
        StrafeSide = frame.RNG.Next(-1, 1);
        InitialSpeed = frame.Ref<NavMeshSteeringAgent>(entity).MaxSpeed;
    }

    /// <summary>Spawns an enemy that looks in a random direction. It carries the given items, its gold and perhaps an item from the raid's loot.</summary>
    public static EntityHandle Spawn(
        Frame frame, AssetRefEntityPrototype prototype, FixedVector3 position, ReadOnlySpan<InventoryItem> items)
    {
        var entity = frame.SpawnAt(prototype.Id, position, frame.RNG.Next(0, 360));
        if (!frame.Has<Enemy>(entity)) return entity;

        // `EnemySystem` has already called this, but before the enemy stood at its place.
        frame.Ref<Enemy>(entity).Init(frame, entity);
        if (!frame.Has<Inventory>(entity)) return entity;

        foreach (var item in items) Give(frame, entity, item);
        if (frame.Ref<Enemy>(entity).Config.Find(frame) is not { } config) return entity;
        if (config.GoldValue > 0 && frame.GameplaySettings is { } settings)
            Give(frame, entity, InventoryItem.FromConfig(settings.CoinConfig, ItemType.Coin, 0, config.GoldValue));
        if (frame.RNG.Next() <= config.LootRate && frame.TryDrawLoot(out var loot)) Give(frame, entity, loot);
        return entity;
    }

    /// <summary>Takes an enemy that has exploded on its target out of play. Nobody sees or meets it any more, but it stays for a while as the
    /// killer of everybody who dies in its blast.</summary>
    public static void Burst(Frame frame, EntityHandle entity)
    {
        frame.Remove<View>(entity);
        frame.Remove<Projectile>(entity);
        frame.Remove<HFSMAgent>(entity);
        frame.Remove<NavMeshPathfinder>(entity);
        frame.Remove<PhysicsCollider3D>(entity);
        if (frame.Has<Health>(entity))
        {
            ref var health = ref frame.Ref<Health>(entity);
            health.CurrentValue = 0;
            health.IsDead = true;
        }

        frame.Heap.List(frame.Global.ListEnemyDestroy).Add(new EnemyDeath { EntityRef = entity, DelayDestroy = SecondsAfterBurst });
    }

    private static void Give(Frame frame, EntityHandle entity, InventoryItem item)
    {
        item.InstanceId = frame.NextItemId();
        frame.Ref<Inventory>(entity).TryAddItem(frame, ref item, out _, ignoreStackSize: true);
    }
}
