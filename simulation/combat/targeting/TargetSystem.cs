/*
 * Keeps the TargetEntity of each provider up to date and switches targets on and off.
 * BeforeEntities lets waiting targets become active; Update then takes one provider, waits for its
 * start, drops a lost target, waits for the next check and searches through
 * TargetProvider.GetTarget. Players search along their aim stick, all others along the way they
 * face, and a changed result is stored and announced by Change. Death and revival set
 * Target.IsActive, which both the search and IsLost read.
 */
namespace Draskel.Simulation;

/// <summary>Chooses the targets of all characters, agents and devices. Runs on verified frames only.</summary>
public sealed class TargetSystem : EntitySystem<TargetProvider, Transform3D>,
    IAdded<Target>, IRemoved<Target>, ISignalOnKilled, ISignalOnRecoveredFromRevive
{
    /// <summary>
    /// A stick that is pushed less far than this counts as let go.
    /// </summary>
    private static readonly Fixed AimingStick = Fixed.FromRaw(6553);

    /// <summary>
    /// The methods of Target read both lists without a check, so the lists have to exist as long as
    /// the component does.
    /// </summary>
    public void OnAdded(Frame frame, EntityHandle entity, ref Target target)
    {
        target.PartialInvisibilityStacks = frame.Heap.Allocate<InvisibilityStack>();
        target.TotalInvisibilityStacks = frame.Heap.Allocate<InvisibilityStack>();
    }

    public void OnRemoved(Frame frame, EntityHandle entity, ref Target target)
    {
        frame.Heap.Free(ref target.PartialInvisibilityStacks);
        frame.Heap.Free(ref target.TotalInvisibilityStacks);
    }

    public void OnKilled(Frame frame, EntityHandle character, EntityHandle killer) => SetActive(frame, character, false);

    public void OnRecoveredFromRevive(Frame frame, EntityHandle character) => SetActive(frame, character, true);

    public override void BeforeEntities(Frame frame)
    {
        if (!frame.IsVerified) return;
        // These include targets without a TargetProvider, which Update doesn't visit.
        foreach (var entity in frame.Each<Target>())
        {
            ref var target = ref frame.Ref<Target>(entity);
            // With TimeUntilActive at 0 nothing happens here, so a target that was killed with no
            // time running stays inactive until it is revived.
            if (!target.IsActive) target.IsActive = IsTimeUp(frame, ref target.TimeUntilActive);
        }
    }

    public override void Update(Frame frame, EntityHandle entity, ref TargetProvider provider, ref Transform3D transform)
    {
        if (!frame.IsVerified) return;
        if (!provider.IsActive)
        {
            // Update returns even in the tick in which the time runs out, so the first search
            // comes a tick later at the earliest.
            provider.IsActive = IsTimeUp(frame, ref provider.TimeUntilActive);
            return;
        }

        // Comes before the delay, so a target that died or hid is dropped at once and not only at
        // the next check.
        if (!provider.TargetEntity.IsNone && IsLost(frame, provider.TargetEntity)) Change(frame, entity, ref provider, EntityHandle.None);
        // With a delay of 0.5 and a DeltaTime of 0.25, two ticks count and the third searches.
        if (provider.TimeSinceLastTargetCheck < provider.DelayBetweenTargetChecks)
        {
            provider.TimeSinceLastTargetCheck += frame.DeltaTime;
            return;
        }

        // The timer isn't reset here, so the search follows in the first tick in which the weapon
        // is no longer in use.
        if (IsUsingWeapon(frame, entity)) return;
        provider.TimeSinceLastTargetCheck = 0;
        var found = frame.TryGetPlayer(entity, out var player)
            ? SearchForPlayer(frame, entity, provider, transform, frame.GetPlayerInput(player).AimDirection)
            : SearchForOthers(frame, entity, ref provider, transform);
        if (found != provider.TargetEntity) Change(frame, entity, ref provider, found);
    }

    /// <summary>Looks for a target in the direction of a player's aim stick. <c>None</c>: there is no target, or the player has let go of the stick.</summary>
    private static EntityHandle SearchForPlayer(
        Frame frame, EntityHandle entity, in TargetProvider provider, in Transform3D transform, FixedVector2 aim) =>
        aim.Length < AimingStick
            ? EntityHandle.None
            : Search(frame, entity, provider, transform, aim.XOY.Normalized, provider.Distance, provider.Distance);

    /// <summary>
    /// Searches ahead and, if nobody is found, decides whether the old target is kept. IsSent holds
    /// on to it at any distance until a search finds somebody.
    /// </summary>
    private static EntityHandle SearchForOthers(Frame frame, EntityHandle entity, ref TargetProvider provider, in Transform3D transform)
    {
        var (horizontal, vertical) = provider.SplitHorizontalAndVerticalDistance
            ? (provider.SplitDistance.X, provider.SplitDistance.Y)
            : (provider.Distance, provider.Distance);
        var found = Search(frame, entity, provider, transform, transform.Rotation * FixedVector3.Forward, horizontal, vertical);
        if (!found.IsNone) provider.IsSent = false;
        if (!found.IsNone || provider.TargetEntity.IsNone) return found;

        // With a LoseTargetDistance of 12, a target at 10 is kept though the search missed it, and
        // one at 13 is dropped, unless IsSent is true or CanLoseTarget false.
        var isKept = provider.IsSent || !provider.CanLoseTarget
            || (frame.TryGet(provider.TargetEntity, out Transform3D old)
                && FixedVector3.Distance(old.Position, transform.Position) <= provider.LoseTargetDistance);
        return isKept ? provider.TargetEntity : EntityHandle.None;
    }

    private static EntityHandle Search(
        Frame frame, EntityHandle entity, in TargetProvider provider, in Transform3D transform,
        FixedVector3 direction, Fixed horizontal, Fixed vertical) =>
        provider.GetTarget(frame, entity, new()
        {
            Origin = transform.Position + provider.OriginOffset, Direction = direction,
            HorizontalDistance = horizontal, VerticalDistance = vertical, ToleranceAngle = provider.ToleranceAngle,
            Targets = provider.TargetsLayerMask, VisualObstacles = provider.VisualObstaclesLayerMask,
            IgnoreLineOfSight = provider.IgnoreLineOfSight, OnlyConsiderHostileTargets = provider.OnlyConsiderHostileTargets,
        });

    /// <summary>
    /// TargetEntity is written first, so it already holds the new target when the event and the
    /// signal go out.
    /// </summary>
    private static void Change(Frame frame, EntityHandle entity, ref TargetProvider provider, EntityHandle target)
    {
        provider.TargetEntity = target;
        frame.Events.TargetChanged(entity, target);
        frame.Signals.OnTargetChanged(entity, target);
    }

    /// <summary>
    /// Checks less than a search does: a target behind a wall or outside the angle isn't lost here,
    /// but an entity that no longer has a Target is.
    /// </summary>
    private static bool IsLost(Frame frame, EntityHandle entity) =>
        !frame.TryGet(entity, out Target target) || !target.IsActive || !target.IsVisible(frame) || frame.IsDead(entity);

    /// <summary>
    /// Anything that is neither a player's character nor an enemy counts as not using a weapon, so
    /// its searches are never held up.
    /// </summary>
    private static bool IsUsingWeapon(Frame frame, EntityHandle entity) =>
        frame.TryGet(entity, out PlayerCharacter character)
            ? character.IsUsingWeapon
            : frame.TryGet(entity, out Enemy enemy) && enemy.IsUsingWeapon;

    /// <summary>Counts <c>left</c> down. True only in the tick in which it reaches 0. False also if it was 0 before, since no time is running then.</summary>
    private static bool IsTimeUp(Frame frame, ref Fixed left)
    {
        if (left <= 0) return false;
        left = Fixed.Max(0, left - frame.DeltaTime);
        return left == 0;
    }

    internal static void SetActive(Frame frame, EntityHandle character, bool active)
    {
        if (frame.Has<Target>(character)) frame.Ref<Target>(character).IsActive = active;
    }
}
