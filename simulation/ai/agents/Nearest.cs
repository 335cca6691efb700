namespace Draskel.Simulation;

internal static class Nearest
{
    /// Farther than any map goes.
    public static readonly Fixed Anywhere = 10_000;

    /// The nearest entity of a kind that will do for a searcher. The first one of several at the same distance; none without any.
    public static EntityHandle Find<T>(
        Frame frame, EntityHandle searcher, Fixed reach, Func<Frame, EntityHandle, EntityHandle, bool> willDo) where T : unmanaged, IComponent<T>
    {
        if (!frame.Has<Transform3D>(searcher)) return EntityHandle.None;
        var (nearest, least, place) = (EntityHandle.None, reach * reach, frame.Ref<Transform3D>(searcher).Position);
        foreach (var entity in frame.Each<T, Transform3D>())
        {
            var distance = FixedVector3.SqrDistance(frame.Ref<Transform3D>(entity).Position, place);
            if (distance > least || (distance == least && !nearest.IsNone) || !willDo(frame, entity, searcher)) continue;
            (nearest, least) = (entity, distance);
        }

        return nearest;
    }
}
