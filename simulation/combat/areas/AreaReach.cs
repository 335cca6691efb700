namespace Draskel.Simulation;

/// Whom a tick of an area finds: those in a box or a sphere, and in a cone if it is one.
internal readonly struct AreaReach(Fixed radius, FixedVector3 extents, Fixed angle, Fixed emissionPointRadius)
{
    private const int FullCircle = 360;

    public HitList Find(Frame frame, in Transform3D area, LayerMask mask) => extents == default
        ? frame.Physics.OverlapSphere(area.Position, radius, mask, QueryOptions.All)
        : frame.Physics.OverlapBox(area.Position, area.Rotation, extents, mask, QueryOptions.All);

    /// Whoever stands in the middle is in every cone.
    public bool Includes(Frame frame, in Transform3D area, EntityHandle entity)
    {
        if (angle == FullCircle) return true;
        if (!frame.Has<Transform3D>(entity)) return false;
        var way = frame.Ref<Transform3D>(entity).Position - area.Position;
        return FixedVector3.Angle(area.Forward, way) < angle || way.Length <= emissionPointRadius;
    }
}
