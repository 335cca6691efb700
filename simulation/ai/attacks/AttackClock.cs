namespace Draskel.Simulation;

/// <summary>Counts the seconds of an attack's phases. Each state with a <c>TimedAttack</c> needs this action, too, with the same three durations.</summary>
public sealed class UpdateAttackTimer : LeafAction
{
    [SameInState, Allowed(0, 30)] public Param<Fixed> AnticipationDuration, Duration, RemissionDuration;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!AttackPhases.TryGet(frame, entity, out var phases)) return;
        if (phases.Anticipation < AnticipationDuration.Resolve(context)) phases.Anticipation += frame.DeltaTime;
        else if (phases.Attack < Duration.Resolve(context)) phases.Attack += frame.DeltaTime;
        else if (phases.Remission < RemissionDuration.Resolve(context)) phases.Remission += frame.DeltaTime;
    }
}

/// <summary>Resets the phases of the attack, so that the next one can begin.</summary>
public sealed class ResetAttackTimer : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!AttackPhases.TryGet(frame, entity, out var phases)) return;
        phases.Anticipation = phases.Attack = phases.Remission = 0;
        phases.IsAnnounced = phases.HasBegun = phases.IsOver = false;
    }
}

public sealed class UpdateAttackCooldown : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (AttackPhases.TryGet(frame, entity, out var phases)) phases.SinceLastAttack += frame.DeltaTime;
    }
}

public sealed class ResetAttackCooldown : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (AttackPhases.TryGet(frame, entity, out var phases)) phases.SinceLastAttack = 0;
    }
}

/// <summary>Draws at random which attack comes next. Attacks come in rounds: each attack is used once before a new round begins.</summary>
public sealed class PickRandomAttackIndex : LeafAction
{
    [WithoutConfig, Allowed(0, 1000)] public Param<int> Min, Max;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        var (min, max) = (Min.Resolve(null), Max.Resolve(null));
        if (!frame.Has<Enemy>(entity) || min > max) return;

        ref var enemy = ref frame.Ref<Enemy>(entity);
        var done = frame.Heap.List(enemy.DoneAttacksIndices);
        var left = Count(done, min, max);
        if (left == 0)
        {
            done.Clear();
            left = max - min + 1;
        }

        var skip = frame.RNG.Next(0, left);
        var chosen = min;
        while (done.Contains(chosen) || skip-- > 0) chosen++;
        enemy.CurrentAttackIndex = chosen;
        done.Add(chosen);
    }

    private static int Count(FrameList<int> done, int min, int max)
    {
        var left = 0;
        for (var index = min; index <= max; index++) left += done.Contains(index) ? 0 : 1;
        return left;
    }
}
