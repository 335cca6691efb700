namespace Draskel.Simulation;

// Enemies sleep, and cost nothing, while no character is near them: the components that make them act are removed until one comes.
public sealed partial class EnemySystem
{
    private const int SleepDistance = 15;

    /// <summary>Short, so that nobody meets an enemy that still sleeps: between two checks a runner comes only a step or two nearer.</summary>
    private const int TicksBetweenChecks = 15;

    /// <summary>Enemies take turns, so that all ticks cost the same.</summary>
    private static void CheckSleep(Frame frame, EntityHandle entity, ref Enemy enemy, FixedVector3 position)
    {
        if ((frame.Clock + entity.Index) % TicksBetweenChecks != 0) return;
        var isNear = frame.IsAnyCharacterWithin(position, SleepDistance);
        if (isNear && enemy.IsAsleep) Wake(frame, entity, ref enemy);
        else if (!isNear && !enemy.IsAsleep && IsIdle(frame, entity)) PutToSleep(frame, entity, ref enemy);
    }

    /// <summary>An enemy that was just sent after somebody isn't idle: it has a target while its state machine is still in the first state.</summary>
    private static bool IsIdle(Frame frame, EntityHandle entity) =>
        frame.TargetOf(entity).IsNone && Behaviour.IsInInitialState(frame, entity) && !frame.IsDead(entity);

    private static void PutToSleep(Frame frame, EntityHandle entity, ref Enemy enemy)
    {
        ref var agent = ref frame.Ref<HFSMAgent>(entity).State;
        var sleeper = new SleepingEnemy { Machine = agent.Root, AgentConfig = agent.Config };
        if (frame.TryGet(entity, out NavMeshPathfinder path)) sleeper.NavAgentConfig = path.Config;
        if (frame.TryGet(entity, out PhysicsCollider3D body))
        {
            sleeper.Shape = body.Shape;
            sleeper.Layer = body.Layer;
        }

        if (!frame.Heap.Dictionary(frame.Global.SleepingEnemies).TryAdd(entity, sleeper)) return;

        frame.Remove<HFSMAgent>(entity);
        frame.Remove<NavMeshPathfinder>(entity);
        frame.Remove<NavMeshSteeringAgent>(entity);
        frame.Remove<PhysicsCollider3D>(entity);
        if (frame.Has<TargetProvider>(entity)) frame.Ref<TargetProvider>(entity).IsActive = false;
        enemy.IsAsleep = true;
        frame.Events.EnemyAsleep(entity);
    }

    private static void Wake(Frame frame, EntityHandle entity, ref Enemy enemy)
    {
        var sleepers = frame.Heap.Dictionary(frame.Global.SleepingEnemies);
        if (!sleepers.TryGetValue(entity, out var sleeper)) return;
        sleepers.Remove(entity);

        enemy.IsAsleep = false;
        frame.Set(entity, new PhysicsCollider3D { Shape = sleeper.Shape, Layer = sleeper.Layer });
        frame.Set(entity, new NavMeshPathfinder { Config = sleeper.NavAgentConfig });
        frame.Set(entity, new NavMeshSteeringAgent { SpeedBonus = RunningBonus(frame, entity, enemy) });
        if (frame.Has<TargetProvider>(entity)) frame.Ref<TargetProvider>(entity).IsActive = true;

        // Last, because adding the agent starts its state machine, which uses all of the above.
        frame.Set(entity, new HFSMAgent { State = new AgentState { Root = sleeper.Machine, Config = sleeper.AgentConfig } });
        frame.Events.EnemyWokeUp(entity);
    }

    /// <summary>The speed bonus from the modifiers that last now. Those from before the enemy's sleep may have ended.</summary>
    private static Fixed RunningBonus(Frame frame, EntityHandle entity, in Enemy enemy)
    {
        Fixed bonus = 0;
        if (!frame.Has<SpeedModifier>(entity)) return bonus;
        foreach (ref var running in frame.Heap.List(frame.Ref<SpeedModifier>(entity).Modifiers)) bonus += BonusOf(enemy, running);
        return bonus;
    }
}
