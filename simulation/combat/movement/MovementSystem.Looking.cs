namespace Draskel.Simulation;

public sealed partial class MovementSystem
{
    /// <summary>Notes whether the character aims, and returns the direction in which it should look if it has no target. Zero: it doesn't turn.</summary>
    private static FixedVector2 AimOrFace(Frame frame, EntityHandle entity, ref CustomCharacterController3D controller, in Input input)
    {
        if (!frame.Has<PlayerCharacter>(entity)) return input.MoveDirection.Normalized;

        ref var character = ref frame.Ref<PlayerCharacter>(entity);
        var hasAim = input.AimDirection.Length >= AimingStick;
        if (IsAiming(frame, entity, character, hasAim))
        {
            character.IsAiming = true;
            character.AimingTimer += frame.DeltaTime;
            character.PostAimingTimer = 0;
            controller.RunningElapsedTime = 0;
            return hasAim ? input.AimDirection.Normalized : default;
        }

        // The character keeps its direction while it is thrown to the ground, and for a moment after a shot with a weapon that has `LockRotationOnUse`.
        if (character.IsTryingToUseWeapon || IsThrown(frame, entity) || IsHeldByWeapon(frame, entity)) return default;
        character.IsAiming = false;
        character.AimingTimer = 0;
        character.PostAimingTimer += frame.DeltaTime;
        return input.MoveDirection.Normalized;
    }

    private static bool IsAiming(Frame frame, EntityHandle entity, in PlayerCharacter character, bool hasAim)
    {
        if (character.IsUsingWeapon) return true;
        return !frame.IsShaken(entity) && !frame.IsDown(entity) && (hasAim || character.IsTryingToUseWeapon);
    }

    private static bool IsThrown(Frame frame, EntityHandle entity) => frame.TryGet(entity, out KnockDown knockDown) && knockDown.IsActive;

    private static bool IsHeldByWeapon(Frame frame, EntityHandle entity) =>
        frame.TryGet(entity, out WeaponSlot slot)
        && slot.WeaponInventoryItem.Config.Find(frame) is WeaponConfig { LockRotationOnUse: true } config
        && slot.WeaponInventoryItem.Data.Weapon.FireTimer < config.DelayBetweenActions;

    private static void Turn(
        Frame frame, EntityHandle entity, ref CustomCharacterController3D controller, ref Transform3D transform, FixedVector2 look)
    {
        // A character looks at its target, if it has one. Only without a target does the player's stick count.
        if (frame.TryGet(entity, out TargetProvider provider) && !provider.TargetEntity.IsNone)
            look = frame.TryGet(provider.TargetEntity, out Transform3D target) ? (target.Position - transform.Position).XZ : default;

        if (look == default || !controller.CanControlMove(frame, entity) || !controller.CanControlLookAt(frame, entity)) return;
        if (FixedQuaternion.TryLookRotation(new FixedVector3(look.X, 0, look.Y), out var rotation)) transform.Rotation = rotation;
    }
}
