/*
 * Turns a wished direction into velocity and position for a character's body, and works out how
 * fast it may go. Player input enters through `TryMove`. If `CanControlMove` allows it, `Move` has
 * `ComputeRawSteer` set the velocity within the limit from `GetFinalMaxSpeed`, then adds the step
 * to the transform. A dash calls `Move` directly, because `CanControlMove` is false while
 * `IsDashing` is set. `MovementSystem.FindGround` keeps `IsGrounded` and `FallingSpeed` up to date
 * after `TryMove`, so steering there uses the ground state of an earlier tick.
 */
namespace Draskel.Simulation;

public partial struct CustomCharacterController3D
{
    private static readonly Fixed SmallestOverlap = Fixed.FromRaw(65);
    /// <summary>
    /// Limits vertical speed both ways, up as well as down. `FallingSpeed` itself isn't limited by
    /// it.
    /// </summary>
    private static readonly Fixed FastestFall = 100;

    public void Init() => (IsInit, IsDashing) = (true, false);

    /// <summary>The character's greatest speed with its skills, but without gear and other effects. For a character that is down, this is how fast it
    /// crawls.</summary>
    public static Fixed GetTheoreticalMaxSpeed(Frame frame, EntityHandle entity)
    {
        if (!frame.Has<CharacterController3D>(entity)) return 0;
        if (frame.TryGet(entity, out LastStand lastStand) && lastStand.IsActive) return lastStand.MoveSpeed;

        var speed = frame.Ref<CharacterController3D>(entity).MaxSpeed;
        return frame.TryGet(entity, out PlayerCharacter character) ? speed.RaisedBy(character.UpgradeStatsData.SpeedModifier) : speed;
    }

    /// <summary>The character's greatest speed in this tick, with all that makes it faster or slower.</summary>
    public static Fixed GetFinalMaxSpeed(Frame frame, EntityHandle entity)
    {
        var speed = GetTheoreticalMaxSpeed(frame, entity);
        // A dash has its own speed, which gear and effects don't change. The global bonus
        // multiplies the result in each case, even a crawl: 5 with a bonus of 0.2 gives 6.
        if (frame.Has<PlayerCharacter>(entity) && !frame.IsDown(entity))
            speed = frame.IsDashing(entity) ? frame.Ref<Dash>(entity).SpeedDash : WithEffects(frame, entity, speed);
        return speed * (1 + frame.Global.SprintBonus);
    }

    /// <summary>Moves the character as its player wants. While it is stunned, thrown down or helped up, it doesn't move by itself.</summary>
    public void TryMove(Frame frame, EntityHandle entity, FixedVector3 direction)
    {
        if (!IsInit) Init();
        var top = GetTheoreticalMaxSpeed(frame, entity);
        // The velocity still comes from before this tick's move. The zero check avoids a division
        // by zero, and also keeps `Ref` from being reached for an entity without a body.
        AnimationSpeed = top == 0 ? 0 : frame.Ref<CharacterController3D>(entity).Velocity.Length / top;
        if (CanControlMove(frame, entity)) Move(frame, entity, direction);
    }

    /// <summary>
    /// A character on the ground may crawl until a mate begins to help it. From then on it has to
    /// lie still.
    /// </summary>
    public readonly bool CanControlMove(Frame frame, EntityHandle entity) =>
        !IsDashing && !IsKnockedDown && !IsStunned
        && !(frame.TryGet(entity, out LastStand lastStand) && lastStand.IsActive && !lastStand.AssistingEntity.IsNone);

    public readonly bool CanControlLookAt(Frame frame, EntityHandle entity) => !IsDashing && !IsLocked(frame, entity);

    /// <summary>Moves the body for one tick. The direction's length is a part of the full speed: half a stick is half the speed.</summary>
    public readonly void Move(Frame frame, EntityHandle entity, FixedVector3 direction)
    {
        if (!frame.Has<Transform3D>(entity)) return;

        ref var body = ref frame.Ref<CharacterController3D>(entity);
        var config = body.ConfigOf(frame);
        var movement = CharacterController3D.ComputeRawMovement(frame, entity, direction);
        ComputeRawSteer(frame, entity, movement, ref body, direction);

        var step = body.Velocity * frame.DeltaTime;
        // Small overlaps are ignored, medium ones are corrected by a part per tick, and those
        // beyond `MaxPenetration` at once. The correction is a distance, so it isn't multiplied by
        // the tick's time.
        if (movement.Penetration > SmallestOverlap)
            step += movement.Penetration > config.MaxPenetration ? movement.Correction : movement.Correction * config.PenetrationCorrection;
        frame.Ref<Transform3D>(entity).Position += step;
    }

    public readonly void ComputeRawSteer(
        Frame frame, EntityHandle entity, in CharacterMovement movement, ref CharacterController3D body, FixedVector3 direction)
    {
        var config = body.ConfigOf(frame);
        var top = GetFinalMaxSpeed(frame, entity);
        var speed = direction.Length * top;
        // Normalizing leaves only the heading, so the length comes from `speed` alone: half a
        // stick with a limit of 6 gives 3.
        var wished = movement.Tangent.XOZ.Normalized * speed;
        body.Grounded = movement.Grounded;
        body.Jumped = false;
        // This is the controller's own flag from `FindGround`, not `body.Grounded`, which was just
        // taken from the movement.
        if (IsGrounded)
        {
            // On the ground the speed changes at once: a player who lets go of the stick stands still.
            body.Velocity = wished;
            return;
        }

        var fall = body.Velocity.Y;
        // Without air control or a heading, the horizontal speed fades: with `Braking` 2 and a
        // tick of 0.05, a tenth is lost per tick.
        var ahead = config.AirControl && movement.Tangent != default
            ? wished
            : FixedVector3.Lerp(body.Velocity.XOZ, default, frame.DeltaTime * config.Braking);
        if (ahead.SqrLength > top * top) ahead = ahead.Normalized * top;
        // `FallingSpeed` is a factor on gravity that grows in the air. With gravity 10, factor 2
        // and a tick of 0.05, `fall` drops by 1.
        fall -= config.Gravity * FallingSpeed * frame.DeltaTime;
        body.Velocity = ahead + new FixedVector3(0, Fixed.Clamp(fall, -FastestFall, FastestFall), 0);
    }

    public void Stop(ref CharacterController3D body)
    {
        AnimationSpeed = 0;
        body.Velocity = default;
    }

    private static Fixed WithEffects(Frame frame, EntityHandle entity, Fixed speed)
    {
        // The order matters: the sprint is added first, so the weapon's weight slows it too. Speed
        // 5 with a sprint bonus of 2 and a weight of 0.8 gives 5.6, not 6. Timed modifiers come
        // last and work on the speed with all gear.
        if (frame.TryGet(entity, out Sprint sprint) && sprint.IsActive) speed += sprint.GetBonusSpeed(frame, entity);
        if (frame.TryGet(entity, out WeaponSlot weapon) && weapon.WeaponInventoryItem.Config.Find(frame) is WeaponConfig held)
            speed *= WeightOf(frame, entity, held);

        var (first, second) = Passives(frame, entity);
        speed = speed.RaisedBy(first?.BonusMoveSpeedPercentage ?? 0).RaisedBy(second?.BonusMoveSpeedPercentage ?? 0);
        if (frame.TryGet(entity, out ArmorSlot armor) && armor.ArmorInventoryItem.Config.Find(frame) is ArmorConfig worn)
            speed = speed.RaisedBy(worn.BonusMoveSpeedPercentage);

        return frame.TryGet(entity, out SpeedModifier modifier) ? modifier.Apply(frame, speed) : speed;
    }

    /// <summary>
    /// Firing counts before aiming, and aiming before merely holding the weapon. The entity must
    /// have a `PlayerCharacter`, which `GetFinalMaxSpeed` checks.
    /// </summary>
    private static Fixed WeightOf(Frame frame, EntityHandle entity, WeaponConfig held)
    {
        ref var character = ref frame.Ref<PlayerCharacter>(entity);
        var isFiring = character.IsTryingToUseWeapon
            || (frame.TryGetPlayer(entity, out var player) && frame.GetPlayerInput(player).FireButton.IsDown);
        return isFiring ? held.FiringMoveSpeedMultiplier
            : character.IsAiming ? held.AimingMoveSpeedMultiplier
            : held.BaseMoveSpeedMultiplier;
    }

    /// <summary>What a character wears in its two slots for passive items. Null: the slot is empty.</summary>
    internal static (PassiveItemConfig? First, PassiveItemConfig? Second) Passives(Frame frame, EntityHandle entity) => (
        frame.TryGet(entity, out PassiveItemSlot1 first) ? first.PassiveInventoryItem.Config.Find(frame) as PassiveItemConfig : null,
        frame.TryGet(entity, out PassiveItemSlot2 second) ? second.PassiveInventoryItem.Config.Find(frame) as PassiveItemConfig : null);

    private static bool IsLocked(Frame frame, EntityHandle entity) =>
        (frame.TryGet(entity, out QuickActionItemSlot1 first) && Locks(frame, first.QuickActionInventoryItem))
        || (frame.TryGet(entity, out QuickActionItemSlot2 second) && Locks(frame, second.QuickActionInventoryItem));

    private static bool Locks(Frame frame, InventoryItem item) =>
        item.Config.Find(frame) is QuickActionItemConfig { LockRotationOnUse: true } && item.Data.QuickActionItem.IsInUse;
}
