namespace Draskel.Simulation;

internal static class Nearest
{
    /// <summary>A reach that covers every map.</summary>
    public static readonly Fixed Anywhere = 10_000;

    /// <summary>Decides whether <c>searcher</c> wants <c>thing</c>, such as an item on the ground. <c>Find</c> skips all things that it doesn't want.</summary>
    public delegate bool Choice(Frame frame, EntityHandle thing, EntityHandle searcher);

    /// <summary>The nearest entity with a <c>T</c> that the searcher wants, or <c>None</c>. Of several at the same distance: the first, or with <c>takesLast</c> the
    /// last.</summary>
    public static EntityHandle Find<T>(Frame frame, EntityHandle searcher, Fixed reach, Choice willDo, bool takesLast = false)
        where T : unmanaged, IComponent<T>
    {
        if (!frame.Has<Transform3D>(searcher)) return EntityHandle.None;

        var nearest = EntityHandle.None;
        var least = reach * reach;
        var place = frame.Ref<Transform3D>(searcher).Position;
        foreach (var entity in frame.Each<T, Transform3D>())
        {
            var distance = FixedVector3.SqrDistance(frame.Ref<Transform3D>(entity).Position, place);
            if (distance > least) continue;
            if (distance == least && !nearest.IsNone && !takesLast) continue;
            if (!willDo(frame, entity, searcher)) continue;
            nearest = entity;
            least = distance;
        }

        return nearest;
    }
}
