/*
 * Runs a character's tick in a fixed order: input, sprint, move, look, ground. The sprint is
 * settled before the move so that its bonus counts at once, and the ground comes last because it
 * needs the new position. `RunningElapsedTime` links the steps: a full stick fills it, while
 * aiming or damage to a sprinting character empties it. The signal handlers stop characters
 * between these updates.
 */
namespace Draskel.Simulation;

/// <summary>Moves players' characters by their input, turns them toward what they aim at, and keeps their feet on the ground.</summary>
public sealed partial class MovementSystem : EntitySystem<CharacterController3D, CustomCharacterController3D, Transform3D>,
    ISignalOnDamage, ISignalOnStartedAssistingCharacterInLastStand, ISignalOnQuickActionItemActivated
{
    private static readonly Fixed RunningStick = Fixed.FromRaw(58978);
    private static readonly Fixed AimingStick = Fixed.FromRaw(6553);

    public override void Update(
        Frame frame, EntityHandle entity,
        ref CharacterController3D body, ref CustomCharacterController3D controller, ref Transform3D transform)
    {
        Input input = default;
        var isPlayer = frame.TryGetPlayer(entity, out var player);
        var isAlive = !frame.IsDead(entity);
        // A dead player's character keeps the empty input. It still goes through `TryMove`, so on
        // the ground it halts instead of sliding on.
        if (isPlayer && isAlive) input = frame.GetPlayerInput(player);

        var move = new FixedVector3(input.MoveDirection.X, 0, input.MoveDirection.Y);
        controller.RunningElapsedTime = move.Length >= RunningStick ? controller.RunningElapsedTime + frame.DeltaTime : 0;
        UpdateSprint(frame, entity, ref controller);
        if (isPlayer) controller.TryMove(frame, entity, move);

        var look = AimOrFace(frame, entity, ref controller, input);
        if (isAlive) Turn(frame, entity, ref controller, ref transform, look);
        FindGround(frame, entity, ref body, ref controller, ref transform);
    }

    public void OnDamage(Frame frame, DamageInfo damageInfo)
    {
        var target = damageInfo.Target;
        if (!frame.TryGet(target, out Sprint sprint) || !sprint.IsActive || !frame.Has<CustomCharacterController3D>(target)) return;
        Sprint.End(frame, target);
        // Without this, the timer would still be past `Delay`, and the next `UpdateSprint` would
        // start the sprint again.
        frame.Ref<CustomCharacterController3D>(target).RunningElapsedTime = 0;
    }

    public void OnStartedAssistingCharacterInLastStand(Frame frame, EntityHandle source, EntityHandle target)
    {
        // While a character on the ground is helped, `TryMove` doesn't call `Move`, so an old
        // crawl velocity would stay and keep feeding `AnimationSpeed`.
        if (frame.Has<LastStand>(target)) Stop(frame, target);
    }

    public void OnQuickActionItemActivated(
        Frame frame, EntityHandle owner, AssetGuid config, QuickActionItem quickActionItem, int slotIndex)
    {
        if (frame.FindAsset<QuickActionItemConfig>(config) is not { StopOnUse: true }) return;
        if (!Stop(frame, owner) || !frame.TryGetPlayer(owner, out var player)) return;

        // The input is cleared through the reference, or a held stick could set the character
        // moving again right after the stop.
        ref var input = ref frame.GetPlayerInput(player);
        input.MoveDirection = default;
        input.AimDirection = default;
    }

    private static bool Stop(Frame frame, EntityHandle entity)
    {
        if (!frame.Has<CustomCharacterController3D>(entity) || !frame.Has<CharacterController3D>(entity)) return false;
        frame.Ref<CustomCharacterController3D>(entity).Stop(ref frame.Ref<CharacterController3D>(entity));
        return true;
    }

    private static void UpdateSprint(Frame frame, EntityHandle entity, ref CustomCharacterController3D controller)
    {
        if (!frame.Has<Sprint>(entity) || (frame.TryGet(entity, out Health health) && health.CurrentValue < 1)) return;

        ref var sprint = ref frame.Ref<Sprint>(entity);
        var isFast = controller.RunningElapsedTime >= sprint.Delay;
        // Only a change goes further, so the start event and signal are raised once per sprint,
        // not in each tick.
        if (isFast == sprint.IsActive) return;
        if (!isFast)
        {
            Sprint.End(frame, entity);
            return;
        }

        sprint.IsActive = true;
        controller.IsSprinting = true;
        frame.Events.SprintStarted(entity);
        frame.Signals.OnSprintStarted(entity);
    }
}
