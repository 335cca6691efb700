namespace Draskel.Lockstep;

/// The places of all shown entities at the tick before the newest one.
public sealed class TransformHistory
{
    private readonly EntityHandle[] _entities = new EntityHandle[Frame.MaxEntities];
    private readonly Transform3D[] _transforms = new Transform3D[Frame.MaxEntities];

    /// False for an entity that the tick before didn't know.
    public bool TryGet(EntityHandle entity, out Transform3D transform)
    {
        var known = !entity.IsNone && _entities[entity.Index] == entity;
        transform = known ? _transforms[entity.Index] : default;
        return known;
    }

    internal void Remember(Frame frame)
    {
        foreach (var entity in frame.Each<View, Transform3D>())
        {
            _entities[entity.Index] = entity;
            _transforms[entity.Index] = frame.Ref<Transform3D>(entity);
        }
    }
}
