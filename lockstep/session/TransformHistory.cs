namespace Draskel.Lockstep;

/// <summary>Remembers where all visible entities were one tick before the newest one, and how wrong the last picture's prediction was.</summary>
public sealed class TransformHistory
{
    private readonly EntityHandle[] _entities = new EntityHandle[Frame.MaxEntities];
    private readonly Transform3D[] _transforms = new Transform3D[Frame.MaxEntities];

    // Where the last picture showed each entity. Only used in sessions that predict.
    private (EntityHandle Entity, FixedVector3 Place)[] _shown = [];
    private FixedVector3[] _errors = [];
    private int _shownTick = -1;
    private bool _anyErrors;

    /// <summary>Where the entity was one tick before the newest one. False: it didn't exist yet, or wasn't visible.</summary>
    public bool TryGet(EntityHandle entity, out Transform3D transform)
    {
        var known = !entity.IsNone && _entities[entity.Index] == entity;
        transform = known ? _transforms[entity.Index] : default;
        return known;
    }

    /// <summary>How far the last picture showed the entity from its right place, which was predicted wrongly then: the way from the right place to the shown
    /// one. Zero: no error is known.</summary>
    public FixedVector3 Error(EntityHandle entity) =>
        _anyErrors && !entity.IsNone && _shown[entity.Index].Entity == entity ? _errors[entity.Index] : default;

    internal void Remember(Frame frame)
    {
        foreach (var entity in frame.Each<View, Transform3D>())
        {
            _entities[entity.Index] = entity;
            _transforms[entity.Index] = frame.Read<Transform3D>(entity);
        }
    }

    /// <summary>Called before ticks are run that may correct what was shown.</summary>
    internal void ForgetErrors() => _anyErrors = false;

    /// <summary>Compares the frame with the last picture, if both show the same tick. The frame has just run that tick again, now with the real inputs or with
    /// a better prediction.</summary>
    internal void Compare(Frame frame)
    {
        if (frame.Number != _shownTick) return;
        _anyErrors = true;
        Array.Clear(_errors);
        foreach (var entity in frame.Each<View, Transform3D>())
        {
            if (_shown[entity.Index].Entity == entity)
                _errors[entity.Index] = _shown[entity.Index].Place - frame.Read<Transform3D>(entity).Position;
        }
    }

    /// <summary>Remembers where the picture, which is drawn from this frame, shows all entities.</summary>
    internal void Show(Frame frame)
    {
        if (_shownTick < 0)
        {
            _shown = new (EntityHandle, FixedVector3)[Frame.MaxEntities];
            _errors = new FixedVector3[Frame.MaxEntities];
        }
        _shownTick = frame.Number;
        foreach (var entity in frame.Each<View, Transform3D>())
            _shown[entity.Index] = (entity, frame.Read<Transform3D>(entity).Position);
    }
}
