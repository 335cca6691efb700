namespace Draskel.Simulation;

/// <summary>Lets characters finish off opponents on the ground: moves the aggressor to his place, kills the victim with the last hit, and sets the aggressor
/// free again.</summary>
public sealed class ExecutionSystem : EntitySystem<Executable, Transform3D>, ISignalOnExecutionStarted, IRemoved<Executable>
{
    private const int LongestStep = 2;

    private static readonly Fixed SecondsToGetInPlace = Fixed.Ratio(375, 1000);

    public void OnExecutionStarted(Frame frame, EntityHandle aggressor, EntityHandle victim, ExecutionConfig executionConfig)
    {
        if (!frame.Has<Executable>(victim)) return;
        if (frame.Has<PlayerCharacter>(aggressor)) frame.Ref<PlayerCharacter>(aggressor).IsExecuting = true;

        ref var execution = ref frame.Ref<Executable>(victim);
        execution.Aggressor = aggressor;
        execution.ExecutionConfig = executionConfig;
        execution.IsBeingExecuted = true;
        if (frame.TryGet(aggressor, out Transform3D from) && frame.TryGet(victim, out Transform3D to))
            execution.PlanPlaces(frame, from, to, executionConfig);

        TargetSystem.SetActive(frame, aggressor, false);
        TargetSystem.SetActive(frame, victim, false);
        frame.Events.ExecutionStarted(aggressor, victim, executionConfig);
    }

    /// <summary>A victim who leaves the raid sets the aggressor free.</summary>
    public void OnRemoved(Frame frame, EntityHandle entity, ref Executable execution)
    {
        if (execution.IsBeingExecuted) End(frame, entity, ref execution);
    }

    public override void Update(Frame frame, EntityHandle entity, ref Executable execution, ref Transform3D transform)
    {
        if (!execution.IsBeingExecuted) return;
        if (execution.ExecutionAnticipationElapsedTime < SecondsToGetInPlace)
        {
            execution.Approach(frame, ref transform, execution.ExecutionAnticipationElapsedTime / SecondsToGetInPlace);
            execution.ExecutionAnticipationElapsedTime += frame.DeltaTime;
            return;
        }

        var config = execution.ExecutionConfig.Find(frame);
        var length = config?.GetAggressorAnimationClipLength() ?? 0;
        if (execution.ExecutionElapsedTime >= length)
        {
            End(frame, entity, ref execution);
            return;
        }

        var blow = config!.ImpactAnimationEvents is [.., var last] ? last.TriggerTimePercentage * length : 0;
        if (execution.ExecutionElapsedTime >= blow && frame.Has<Health>(entity) && !frame.Ref<Health>(entity).IsDead)
            HealthSystem.Kill(frame, entity, execution.Aggressor);
        execution.ExecutionElapsedTime += frame.DeltaTime;
    }

    /// <summary>Moves the aggressor to where the animation has carried him, which his game reports. This is never more than a little away from his place,
    /// however often his game reports it.</summary>
    internal static void StepBack(Frame frame, EntityHandle aggressor, FixedVector3 position)
    {
        foreach (var victim in frame.Each<Executable>())
        {
            var execution = frame.Ref<Executable>(victim);
            if (!execution.IsBeingExecuted || execution.Aggressor != aggressor || !frame.Has<Transform3D>(aggressor)) continue;
            var place = execution.AggressorTargetPosition;

            // The reported height isn't used. Otherwise, the aggressor could be lifted over low obstacles.
            position.Y = place.Y;
            if (!IsStep(position.X - place.X) || !IsStep(position.Z - place.Z)) continue;
            if (!Clearance.IsBlocked(frame, place, position, Layers.Scenery, out _)) frame.Ref<Transform3D>(aggressor).Position = position;
        }
    }

    /// <summary>Whether a distance along one axis is short enough. The axes are checked one by one: the square of a faked distance could overflow.</summary>
    private static bool IsStep(Fixed way) => way >= -LongestStep && way <= LongestStep;

    private static void End(Frame frame, EntityHandle victim, ref Executable execution)
    {
        var aggressor = execution.Aggressor;
        var config = execution.ExecutionConfig.Find(frame);
        execution = new Executable
        {
            AggressorInitialRotation = FixedQuaternion.Identity, AggressorTargetRotation = FixedQuaternion.Identity,
            VictimInitialRotation = FixedQuaternion.Identity, VictimTargetRotation = FixedQuaternion.Identity,
        };
        if (frame.Has<PlayerCharacter>(aggressor)) frame.Ref<PlayerCharacter>(aggressor).IsExecuting = false;
        TargetSystem.SetActive(frame, aggressor, true);
        Behaviour.Raise(frame, aggressor, "StopExecuting");
        if (config != null) frame.Events.ExecutionEnded(aggressor, victim, config);
    }
}

public partial struct Executable
{
    /// <summary>The aggressor steps over his victim. Where that would take him through a wall he stays on his side.</summary>
    internal void PlanPlaces(Frame frame, in Transform3D aggressor, in Transform3D victim, ExecutionConfig config)
    {
        AggressorInitialPosition = aggressor.Position;
        AggressorInitialRotation = aggressor.Rotation;
        VictimInitialRotation = victim.Rotation;
        var away = (aggressor.Position - victim.Position).XOZ;
        Place(aggressor, victim, config, away);
        if (IsBlocked(frame, victim.Position)) Place(aggressor, victim, config, -away);
        if (IsBlocked(frame, victim.Position)) AggressorTargetPosition = aggressor.Position;
    }

    private readonly bool IsBlocked(Frame frame, FixedVector3 victim) =>
        Clearance.IsBlocked(frame, victim, AggressorTargetPosition, Layers.Scenery, out _)
        || Clearance.IsBlocked(frame, AggressorInitialPosition, AggressorTargetPosition, Layers.Scenery, out _);

    private void Place(in Transform3D aggressor, in Transform3D victim, ExecutionConfig config, FixedVector3 away)
    {
        AggressorTargetRotation = FixedQuaternion.TryLookRotation(away, out var look) ? look : aggressor.Rotation;
        VictimTargetRotation = FixedQuaternion.AngleAxis(config.AngleBetweenActors, FixedVector3.Up) * AggressorTargetRotation;
        AggressorTargetPosition = victim.Position + (VictimTargetRotation * config.AggressorInitialOffset.XOZ);
    }

    internal readonly void Approach(Frame frame, ref Transform3D victim, Fixed t)
    {
        if (frame.Has<Transform3D>(Aggressor))
        {
            ref var aggressor = ref frame.Ref<Transform3D>(Aggressor);
            aggressor.Position = FixedVector3.Lerp(AggressorInitialPosition, AggressorTargetPosition, t);
            aggressor.Rotation = FixedQuaternion.Slerp(AggressorInitialRotation, AggressorTargetRotation, t);
        }

        victim.Rotation = FixedQuaternion.Slerp(VictimInitialRotation, VictimTargetRotation, t);
    }
}
