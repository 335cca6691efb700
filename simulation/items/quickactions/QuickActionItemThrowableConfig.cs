/*
 * Aims a throw at a target and spawns the configured prototype for it. On a press, CanBeUsed looks
 * for a target first, then TryAim stores the destination in the item and turns the thrower.
 * QuickAction spawns the thing after the wind-up, or within the same press if there is none. Both
 * searches go through FindTarget, but with different layer masks. The components of the spawned
 * entity decide which settings it receives.
 */
namespace Draskel.Simulation;

/// <summary>Throws or places something. The prototype decides what: a grenade, a cloud, a turret, a healing field.</summary>
[AssetFolder("quick-actions/throwables")]
public sealed class QuickActionItemThrowableConfig : QuickActionItemConfig
{
    private const int AllAround = 360;

    /// <summary>True: always thrown over the whole range, in the target's direction.</summary>
    public bool FixedRange { get; init; }
    public AssetRefEntityPrototype ProjectilePrefab { get; init; }
    public FixedVector3 DestinationOffset { get; init; }

    /// <summary>Seconds until a thrown wall ends by itself. Players can't shoot down the walls of their own team, and might be shut in. 0: it doesn't end by
    /// itself.</summary>
    [Allowed(0, 600)] public Fixed Lifetime { get; init; }

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (ProjectilePrefab.Id.IsNone)
            report.Problem(nameof(ProjectilePrefab), "is missing: nothing would be thrown. Name a prototype of content/entities.");
    }

    /// <summary>
    /// The search is skipped when MaxRange is 0 or the owner lacks a provider or a transform; then
    /// the base alone decides. A use that passes here can still fail in TryAim, which searches with
    /// the item's own mask.
    /// </summary>
    public override bool CanBeUsed(Frame frame, in QuickActionItem item)
    {
        if (MaxRange > 0 && frame.TryGet(item.Owner, out TargetProvider provider) && frame.Has<Transform3D>(item.Owner)
            && FindTarget(frame, item.Owner, provider, provider.TargetsLayerMask).IsNone)
        {
            frame.Events.QuickActionFailed(item.Owner, "No target found");
            base.CanBeUsed(frame, item);
            return false;
        }

        return base.CanBeUsed(frame, item);
    }

    /// <summary>Chooses where the throw goes and turns the thrower there. False: there is no target in range, and the player is told so.</summary>
    public bool TryAim(Frame frame, EntityHandle owner, ref QuickActionItem item)
    {
        // An owner that can't aim may still throw; TargetDestination then keeps its value.
        if (!frame.Has<TargetProvider>(owner) || !frame.Has<Transform3D>(owner)) return true;

        ref var transform = ref frame.Ref<Transform3D>(owner);
        if (MaxRange <= 0)
        {
            item.TargetDestination = transform.Position;
            return true;
        }

        var target = FindTarget(frame, owner, frame.Ref<TargetProvider>(owner), TargetsLayerMask);
        if (target.IsNone)
        {
            frame.Events.QuickActionFailed(owner, "No target in range");
            return false;
        }

        var way = frame.Ref<Transform3D>(target).Position - transform.Position;
        // With MaxRange 8 and a target 3 away, FixedRange puts the destination 8 away, beyond the
        // target. Otherwise it is the target's own position.
        item.TargetDestination = transform.Position + (FixedRange ? way.Normalized * MaxRange : way);
        // Height is left out so that the thrower doesn't tilt. If no direction remains, as with a
        // target right overhead, the rotation is kept.
        if (FixedQuaternion.TryLookRotation(way.XOZ, out var rotation)) transform.Rotation = rotation;
        return true;
    }

    public override void QuickAction(Frame frame, EntityHandle owner, ref QuickActionItem item, FixedVector3 position, int slotIndex)
    {
        base.QuickAction(frame, owner, ref item, position, slotIndex);
        if (!frame.TryGet(owner, out Transform3D transform)) return;

        var way = transform.Rotation * Offset;
        var reach = Clearance.Towards(frame, transform.Position, way.XOZ.Normalized, way.XOZ.Length);
        // Only the horizontal part is limited by the reach: with an offset of 2 ahead and 1 up and
        // a reach of 0.5, the thing starts 0.5 ahead and still 1 up.
        var start = transform.Position + (way.XOZ.Normalized * reach) + new FixedVector3(0, way.Y, 0);
        var thrown = frame.SpawnAt(ProjectilePrefab.Id, start, FixedQuaternion.LookRotation(transform.Forward));
        frame.Events.ProjectileSpawned(thrown, owner);
        if (frame.Has<Projectile>(thrown))
        {
            ref var projectile = ref frame.Ref<Projectile>(thrown);
            projectile.InitialPosition = start;
            projectile.Emitter = owner;
            projectile.Destination = position + DestinationOffset;
            projectile.Element = Element.Neutral;
            projectile.Heaviness = Heaviness.Medium;
            projectile.UpwardFactor = UpwardFactor;
            projectile.TargetsLayerMask = TargetsLayerMask;
            projectile.ObstaclesLayerMask = ObstaclesLayerMask;
        }
        else if (frame.Has<HealingArea>(thrown))
        {
            // An area gets only its masks here; the destination in position is not used for it.
            ref var area = ref frame.Ref<HealingArea>(thrown);
            area.TargetsLayerMask = TargetsLayerMask;
            area.ObstaclesLayerMask = ObstaclesLayerMask;
        }

        // Raised after the fields above are filled, so that handlers find them set.
        frame.Signals.OnClaimed(thrown, owner);
        if (Lifetime <= 0) return;
        frame.Set(thrown, default(Timer));
        frame.Ref<Timer>(thrown).SetFromTime(frame, Lifetime, scaled: false);
    }

    /// <summary>
    /// Reads the transform without a check, so callers must first make sure that the owner has one.
    /// </summary>
    private EntityHandle FindTarget(Frame frame, EntityHandle owner, in TargetProvider provider, LayerMask targets)
    {
        var transform = frame.Ref<Transform3D>(owner);
        return provider.GetTarget(frame, owner, new()
        {
            Origin = transform.Position, Direction = transform.Forward, Distance = MaxRange, ToleranceAngle = AllAround,
            Targets = targets, VisualObstacles = provider.VisualObstaclesLayerMask,
        });
    }
}
