namespace Draskel.Simulation;

// Enemies sleep while no character is near them: the components that make them act are removed until a character comes near. So they cost almost no time.
public sealed partial class EnemySystem
{
    private const int SleepDistance = 15;

    /// <summary>How many ticks pass between two checks of an enemy. A running character comes only a step or two nearer in that time, so no player meets an
    /// enemy that still sleeps.</summary>
    private const int TicksBetweenChecks = 15;

    /// <summary>Wakes the enemy or puts it to sleep, if it is due for a check. Enemies are checked in different ticks, so that all ticks cost the
    /// same.</summary>
    private static void CheckSleep(Frame frame, EntityHandle entity, ref Enemy enemy, FixedVector3 position)
    {
        if ((frame.Clock + entity.Index) % TicksBetweenChecks != 0) return;
        var isNear = frame.IsAnyCharacterWithin(position, SleepDistance);
        if (isNear && enemy.IsAsleep) Wake(frame, entity, ref enemy);
        else if (!isNear && !enemy.IsAsleep && IsIdle(frame, entity)) PutToSleep(frame, entity, ref enemy);
    }

    /// <summary>Whether the enemy has nothing to do. An enemy that was just sent after a character isn't idle: it has a target, though its state machine is
    /// still in the first state.</summary>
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

        // The agent is added last: its state machine starts at once, and uses the components above.
        frame.Set(entity, new HFSMAgent { State = new AgentState { Root = sleeper.Machine, Config = sleeper.AgentConfig } });
        frame.Events.EnemyWokeUp(entity);
    }

    /// <summary>The speed bonus with which an enemy wakes: the sum of all speed modifiers that it still has. Others may have ended while it slept.</summary>
    private static Fixed RunningBonus(Frame frame, EntityHandle entity, in Enemy enemy)
    {
        Fixed bonus = 0;
        if (!frame.Has<SpeedModifier>(entity)) return bonus;
        foreach (ref var running in frame.Heap.List(frame.Ref<SpeedModifier>(entity).Modifiers)) bonus += BonusOf(enemy, running);
        return bonus;
    }
}
