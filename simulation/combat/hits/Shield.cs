namespace Draskel.Simulation;

/// <summary>Some weapons protect their holder from the front, while he aims or stands still.</summary>
public static class Shield
{
    /// <summary>Whether the entity's weapon blocks a hit that flies in this direction.</summary>
    public static bool Blocks(Frame frame, EntityHandle bearer, FixedVector3 incoming)
    {
        if (!frame.Has<WeaponSlot>(bearer) || !frame.Has<Transform3D>(bearer)) return false;
        var weapon = frame.Ref<WeaponSlot>(bearer).WeaponInventoryItem.Config.Find(frame);
        if (weapon is not WeaponConfig { ProtectionAngle: var angle } || angle <= 0) return false;

        var isReady = (frame.Has<PlayerCharacter>(bearer) && frame.Ref<PlayerCharacter>(bearer).IsAiming)
            || (frame.Has<CharacterController3D>(bearer) && frame.Ref<CharacterController3D>(bearer).Velocity == default);
        return isReady && FixedVector3.Angle(incoming, -frame.Ref<Transform3D>(bearer).Forward) <= angle;
    }

    /// <summary>Whether the entity's weapon blocks a hit that comes from this point.</summary>
    public static bool BlocksFrom(Frame frame, EntityHandle bearer, FixedVector3 origin) =>
        frame.Has<Transform3D>(bearer) && Blocks(frame, bearer, frame.Ref<Transform3D>(bearer).Position - origin);
}
