namespace Draskel.Simulation;

/// <summary>What agents know about their targets and their weapons.</summary>
internal static class Targeting
{
    public static EntityHandle TargetOf(this Frame frame, EntityHandle entity) =>
        frame.Has<TargetProvider>(entity) ? frame.Ref<TargetProvider>(entity).TargetEntity : EntityHandle.None;

    /// <summary>The places of an agent and its target. False when either has none.</summary>
    public static bool TryGetTarget(this Frame frame, EntityHandle entity, out FixedVector3 own, out FixedVector3 target)
    {
        own = target = default;
        var other = frame.TargetOf(entity);
        if (!frame.Has<Transform3D>(entity) || !frame.Has<Transform3D>(other)) return false;
        own = frame.Ref<Transform3D>(entity).Position;
        target = frame.Ref<Transform3D>(other).Position;
        return true;
    }

    /// <summary>Whether the agent sees its target: no wall stands between them. Walls beyond the agent's range of sight don't count.</summary>
    public static bool SeesTarget(this Frame frame, EntityHandle entity)
    {
        if (!frame.TryGetTarget(entity, out var own, out var target) || !frame.Has<Target>(frame.TargetOf(entity))) return false;

        ref var provider = ref frame.Ref<TargetProvider>(entity);
        var eyes = own + provider.OriginOffset;
        var line = target + frame.Ref<Target>(provider.TargetEntity).Offset - eyes;
        var length = line.Length;
        var end = eyes + (length > provider.Distance ? line.Normalized * provider.Distance : line);
        return !frame.Physics.LineCast(eyes, end, provider.VisualObstaclesLayerMask, QueryOptions.All, out _);
    }

    /// <summary>The weapon in an agent's hands.</summary>
    public static bool TryGetWeapon(this Frame frame, EntityHandle entity, out WeaponConfig config)
    {
        var held = frame.Has<WeaponSlot>(entity) ? frame.Ref<WeaponSlot>(entity).WeaponInventoryItem.Config.Find(frame) : null;
        config = (held as WeaponConfig)!;
        return config != null;
    }

    /// <summary>The state of the weapon in an agent's hands. Only for agents that hold one.</summary>
    public static ref Weapon WeaponOf(this Frame frame, EntityHandle entity) =>
        ref frame.Ref<WeaponSlot>(entity).WeaponInventoryItem.Data.Weapon;

    public static bool IsWithin(FixedVector3 a, FixedVector3 b, Fixed distance) => FixedVector3.SqrDistance(a, b) <= distance * distance;

    /// <summary>Whether the character of a player or a bot is within <c>distance</c> of a point.</summary>
    public static bool IsAnyCharacterWithin(this Frame frame, FixedVector3 place, Fixed distance)
    {
        foreach (var character in frame.Each<PlayerCharacter, Transform3D>())
        {
            if (IsWithin(frame.Ref<Transform3D>(character).Position, place, distance)) return true;
        }

        return false;
    }
}
