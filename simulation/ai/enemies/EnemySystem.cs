namespace Draskel.Simulation;

/// <summary>Keeps enemies from their spawning to the end: they sleep while no character is near, aim at their attackers, and are removed some seconds after
/// their death.</summary>
public sealed partial class EnemySystem : EntitySystem<Enemy, Transform3D>, IAdded<Enemy>, IRemoved<Enemy>,
    ISignalOnDamage, ISignalOnKilled, ISignalOnSpeedModifierApplied, ISignalOnSpeedModifierRemoved
{
    private const int SecondsOnTheGround = 5;

    public override void OnInit(Frame frame) =>
        frame.Global.SleepingEnemies = frame.Heap.AllocateDictionary<EntityHandle, SleepingEnemy>();

    public void OnAdded(Frame frame, EntityHandle entity, ref Enemy enemy)
    {
        enemy.SpawnFrame = frame.Clock;
        enemy.DoneAttacksIndices = frame.Heap.Allocate<int>();
        enemy.Init(frame, entity);
        frame.Events.EnemySpawned(entity);
    }

    public void OnRemoved(Frame frame, EntityHandle entity, ref Enemy enemy)
    {
        frame.Heap.Free(ref enemy.DoneAttacksIndices);
        frame.Heap.Dictionary(frame.Global.SleepingEnemies).Remove(entity);
    }

    public override void BeforeEntities(Frame frame)
    {
        if (!frame.IsVerified) return;
        var dying = frame.Heap.List(frame.Global.ListEnemyDestroy);
        for (var i = dying.Count - 1; i >= 0; i--)
        {
            dying[i].DelayDestroy -= frame.DeltaTime;
            if (dying[i].DelayDestroy > 0) continue;

            var enemy = dying[i].EntityRef;
            dying.RemoveAt(i);
            frame.Heap.List(frame.Global.ListKeyEnemyDestroy).Remove(enemy);
            frame.Destroy(enemy);
        }
    }

    public override void Update(Frame frame, EntityHandle entity, ref Enemy enemy, ref Transform3D transform)
    {
        if (frame.IsVerified) CheckSleep(frame, entity, ref enemy, transform.Position);
    }

    public void OnDamage(Frame frame, DamageInfo damageInfo)
    {
        var entity = damageInfo.Target;
        var source = damageInfo.Source;
        if (!frame.Has<Enemy>(entity)) return;
        var canAim = frame.Has<TargetProvider>(entity) && frame.Ref<TargetProvider>(entity).IsActive;
        var canBeAimedAt = frame.Has<Target>(source) && frame.Ref<Target>(source).IsActive;
        if (canAim && canBeAimedAt) frame.Ref<TargetProvider>(entity).TargetEntity = source;

        // A hit changes the pace of some enemies for a while: the big one gets faster.
        ref var enemy = ref frame.Ref<Enemy>(entity);
        HitEffects.ChangePace(frame, entity, entity, default, enemy.OnDamageSpeedModifierValue, enemy.OnDamageSpeedModifierDuration);
    }

    public void OnKilled(Frame frame, EntityHandle character, EntityHandle killer)
    {
        if (!frame.Has<Enemy>(character)) return;
        frame.Events.EnemyKilled(character);
        frame.Heap.Dictionary(frame.Global.SleepingEnemies).Remove(character);

        var dead = frame.Heap.List(frame.Global.ListKeyEnemyDestroy);
        if (!dead.Contains(character))
        {
            dead.Add(character);
            frame.Heap.List(frame.Global.ListEnemyDestroy).Add(new EnemyDeath { EntityRef = character, DelayDestroy = SecondsOnTheGround });
        }

        // Keeps a swarm drone from exploding when it is shot down.
        frame.Remove<Projectile>(character);
    }

    public void OnSpeedModifierApplied(Frame frame, SpeedModifierInfo speedModifierInfo) => ChangeSpeed(frame, speedModifierInfo, 1);

    public void OnSpeedModifierRemoved(Frame frame, SpeedModifierInfo speedModifierInfo) => ChangeSpeed(frame, speedModifierInfo, -1);

    /// <summary>Adds a modifier to the enemy's speed bonus, or takes it away. The bonus is kept apart from the speed that a state machine sets, so that neither
    /// overwrites the other.</summary>
    private static void ChangeSpeed(Frame frame, in SpeedModifierInfo change, int sign)
    {
        if (frame.Has<Enemy>(change.Target) && frame.Has<NavMeshSteeringAgent>(change.Target))
            frame.Ref<NavMeshSteeringAgent>(change.Target).SpeedBonus += BonusOf(frame.Ref<Enemy>(change.Target), change) * sign;
    }

    private static Fixed BonusOf(in Enemy enemy, in SpeedModifierInfo change) =>
        change.FlatValueModifier != 0 ? change.FlatValueModifier : change.PercentValueModifier * enemy.InitialSpeed / 100;
}
