namespace Draskel.Simulation;

/// <summary>Runs ahead, faster and faster, and hurts what is in its way. A wall stops it; a target that vanishes doesn't.</summary>
public sealed class ChargeAttack : TimedAttack
{
    private const int TopSpeed = 10;
    private const int QuarterTurn = 90;
    private static readonly Fixed WallTestHeight = Fixed.FromRaw(6553);
    private static readonly FixedVector3 AreaOffset = new(0, 1, Fixed.Ratio(25, 100));

    /// <summary><c>RotationSpeed</c>: degrees a second while it aims.</summary>
    [Allowed(0, 10000)] public Param<Fixed> RotationSpeed;
    [Names(typeof(EntityPrototype))] public Param<AssetGuid> DamageArea;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Enemy>(entity) || !frame.Has<Transform3D>(entity) || !AttackPhases.TryGet(frame, entity, out var phases)) return;

        var duration = Duration.Resolve(context);
        var turnSpeed = RotationSpeed.Resolve(context) * frame.DeltaTime;
        ref var transform = ref frame.Ref<Transform3D>(entity);
        var toTarget = frame.TryGetTarget(entity, out var own, out var target) ? target - own : default;
        phases.Announce(frame, entity, AttackType.ChargeAttack);
        if (phases.IsAiming) transform.TurnToward(toTarget, turnSpeed);
        if (phases.Begin(AnticipationDuration.Resolve(context))) StartRunning(frame, entity, transform, DamageArea.Resolve(context));
        if (phases.IsUnderWay)
        {
            Rush(frame, entity, ref transform, phases.Attack, toTarget.XOZ, turnSpeed / 10);
            if (IsWallAhead(frame, entity, transform)) Crash(frame, entity, phases, duration);
        }

        if (phases.End(duration)) frame.Events.EnemyStartedAttackRemission(entity, AttackType.ChargeAttack);
        if (!phases.IsOver) return;

        SetSpeed(frame, entity, Fixed.Lerp(TopSpeed, 0, phases.Remission));
        frame.SendTo(entity, transform.Position + (2 * transform.Forward));
        transform.TurnToward(toTarget.XOZ, turnSpeed / 6);
    }

    private static void StartRunning(Frame frame, EntityHandle entity, in Transform3D transform, AssetGuid damageArea)
    {
        frame.Events.EnemyStartedAttack(entity, AttackType.ChargeAttack);
        var area = frame.SpawnFor(entity, damageArea, transform.Position + transform.Forward + transform.Up, FixedQuaternion.Identity);
        frame.Set(area, new EntityMotionReplicator { LinkedEntity = entity, LocalOffset = true, Offset = AreaOffset });
    }

    /// <summary>The attacker turns a little toward a target ahead of it, and goes straight on once it has passed the target.</summary>
    private static void Rush(Frame frame, EntityHandle entity, ref Transform3D transform, Fixed seconds, FixedVector3 direction, Fixed turn)
    {
        if (Fixed.Abs(FixedVector3.SignedAngle(transform.Forward, direction, FixedVector3.Up)) <= QuarterTurn)
            transform.TurnToward(direction, turn);
        SetSpeed(frame, entity, Fixed.Lerp(1, TopSpeed, seconds));
        frame.SendTo(entity, transform.Position + (2 * transform.Forward));
    }

    private static bool IsWallAhead(Frame frame, EntityHandle entity, in Transform3D transform)
    {
        var knee = transform.Position + (FixedVector3.Up * WallTestHeight);
        return frame.TryGet(entity, out TargetProvider eyes)
            && frame.Physics.LineCast(knee, knee + transform.Forward, eyes.VisualObstaclesLayerMask, QueryOptions.Solid, out _);
    }

    /// <summary>Stops an attacker that has run into a wall. It rests at once, without the second in which it would otherwise slide to a stop.</summary>
    private static void Crash(Frame frame, EntityHandle entity, in AttackPhases phases, Fixed duration)
    {
        phases.Attack = duration;
        phases.Remission = 1;
        frame.Halt(entity);
    }

    private static void SetSpeed(Frame frame, EntityHandle entity, Fixed speed)
    {
        if (frame.Has<NavMeshSteeringAgent>(entity)) frame.Ref<NavMeshSteeringAgent>(entity).MaxSpeed = speed;
    }
}

/// <summary>Removes the damage area that a charging attacker carries, however its charge ends. Otherwise, an attacker that was killed, stunned or thrown down
/// would still hurt everybody who touches it.</summary>
public sealed class StopCharge : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        var carried = EntityHandle.None;
        foreach (var area in frame.Each<DamageArea>())
        {
            if (frame.Ref<DamageArea>(area).Emitter != entity) continue;
            if (frame.TryGet(area, out EntityMotionReplicator motion) && motion.LinkedEntity == entity) carried = area;
        }

        if (!carried.IsNone) frame.Ref<DamageArea>(carried).End(frame, carried);
    }
}
