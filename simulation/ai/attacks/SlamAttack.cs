/*
 * Holds two enemy attacks that do their work in one tick, when the anticipation ends: one spawns a
 * damage area, the other a group of enemies. Both announce, begin and end through `AttackPhases`,
 * whose flags make each step happen once per attack. `ResetAttackTimer` must clear them before the
 * next one.
 */
namespace Draskel.Simulation;

/// <summary>Beats the ground and hurts everybody around the attacker.</summary>
public sealed class SlamAttack : TimedAttack
{
    [Names(typeof(EntityPrototype))] public Param<AssetGuid> DamageArea;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Enemy>(entity) || !AttackPhases.TryGet(frame, entity, out var phases)) return;
        phases.Announce(frame, entity, AttackType.SlamAttack);
        // `Begin` is true for a single tick, so one area is spawned per attack. It comes first in
        // the condition and marks the attack as begun even if the attacker has no transform.
        if (phases.Begin(AnticipationDuration.Resolve(context)) && frame.TryGet(entity, out Transform3D here))
            frame.SpawnFor(entity, DamageArea.Resolve(context), here.Position, here.Rotation);
        phases.End(Duration.Resolve(context));
        if (phases.IsOver) TurnWhileResting(frame, entity);
    }
}

/// <summary>Spawns other enemies around the attacker.</summary>
public sealed class SummonAddsAttack : TimedAttack
{
    [Names(typeof(EntityPrototype))] public Param<AssetGuid> EnemyPatternAssetRef, EnemyAssetRef;
    [Allowed(1, 100)] public Param<int> EnemyCount;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Enemy>(entity) || !AttackPhases.TryGet(frame, entity, out var phases)) return;
        phases.Announce(frame, entity, AttackType.SummonAdds);
        if (phases.Begin(AnticipationDuration.Resolve(context)) && frame.TryGet(entity, out Transform3D here))
            Summon(frame, here.Position, context);
        phases.End(Duration.Resolve(context));
    }

    /// <summary>
    /// Spawns a group entity, fills its spawner with `EnemyCount` entries of the same enemy, and
    /// leaves the spawning to whoever handles `OnPatternSpawn`. A count of 3 gives a list of three
    /// equal entries.
    /// </summary>
    private void Summon(Frame frame, FixedVector3 position, in AgentContext context)
    {
        var enemy = EnemyAssetRef.Resolve(context);
        var count = EnemyCount.Resolve(context);
        var group = frame.SpawnAt(EnemyPatternAssetRef.Resolve(context), position, FixedQuaternion.Identity);
        if (!frame.Has<PatternEnemySpawner>(group)) return;

        ref var spawner = ref frame.Ref<PatternEnemySpawner>(group);
        // The spawner's old list is freed before its reference is overwritten; otherwise nothing
        // here could release it any more.
        frame.Heap.Free(ref spawner.Prototypes);
        spawner.Prototypes = frame.Heap.Allocate<AssetRefEntityPrototype>();
        for (var i = 0; i < count; i++) frame.Heap.List(spawner.Prototypes).Add(new AssetRefEntityPrototype(enemy));
        // Each summon passes the next number of the counter. The `using` lasts until the method
        // returns, so it also covers the signal below and has to stay above it.
        using var random = frame.DrawApart(RandomStream.Summons, frame.Global.Arrivals.Summons++);
        frame.Signals.OnPatternSpawn(group, ref spawner);
    }
}
