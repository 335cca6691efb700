namespace Draskel.Simulation;

/// <summary>Finds the entities that an area affects: all in its box or sphere, or only those in its cone.</summary>
internal readonly struct AreaReach(Fixed radius, FixedVector3 extents, Fixed angle, Fixed emissionPointRadius)
{
    private const int FullCircle = 360;

    public HitList Find(Frame frame, in Transform3D area, LayerMask mask) => extents == default
        ? frame.Physics.OverlapSphere(area.Position, radius, mask, QueryOptions.All)
        : frame.Physics.OverlapBox(area.Position, area.Rotation, extents, mask, QueryOptions.All);

    /// <summary>Whether the entity is in the area's cone. One in the middle of the area always is.</summary>
    public bool Includes(Frame frame, in Transform3D area, EntityHandle entity)
    {
        if (angle == FullCircle) return true;
        if (!frame.Has<Transform3D>(entity)) return false;
        var way = frame.Ref<Transform3D>(entity).Position - area.Position;
        return FixedVector3.Angle(area.Forward, way) < angle || way.Length <= emissionPointRadius;
    }
}
