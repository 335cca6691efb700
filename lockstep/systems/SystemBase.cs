namespace Draskel.Lockstep;

/// <summary>A part of the game's rules. A system has no state of its own: predicted and verified frames share it, so all state belongs in the frame.</summary>
public abstract class SystemBase
{
    /// <summary>The system's index in the list of systems. Updates and signal handlers run in the order of this list.</summary>
    public int Index { get; internal set; }

    /// <summary>Called at the session's start, in list order.</summary>
    public virtual void OnInit(Frame frame) { }

    /// <summary>Called after all systems were initialised, and whenever the system is switched on.</summary>
    public virtual void OnEnabled(Frame frame) { }

    /// <summary>Runs the system in a tick. This is a delegate, because a virtual method isn't precompiled for each system's component types. .NET would have to
    /// compile it during the first tick.</summary>
    internal Action<Frame> Run { get; private protected init; } = static _ => { };
}

/// <summary>A system that runs once in every tick. It also runs while the raid is paused, since commands count at any time.</summary>
public abstract class TickSystem : SystemBase
{
    protected TickSystem() => Run = Update;

    public abstract void Update(Frame frame);
}

/// <summary>A system that does nothing in a tick by itself: it only handles signals that other systems raise.</summary>
public abstract class SignalSystem : SystemBase;

/// <summary>A system that runs for every entity with a certain component, the lowest index first. While the raid is paused, it doesn't run for
/// entities.</summary>
public abstract class EntitySystem<T> : SystemBase where T : unmanaged, IComponent<T>
{
    protected EntitySystem() => Run = Visit;

    /// <summary>Called once in every tick, before the first entity. It is called even if there are no entities, and while the raid is paused.</summary>
    public virtual void BeforeEntities(Frame frame) { }

    public abstract void Update(Frame frame, EntityHandle entity, ref T component);

    private void Visit(Frame frame)
    {
        BeforeEntities(frame);
        if (frame.DeltaTime == 0) return;
        foreach (var entity in frame.Each<T>()) Update(frame, entity, ref frame.RefUnchecked<T>(entity));
    }
}

public abstract class EntitySystem<T1, T2> : SystemBase where T1 : unmanaged, IComponent<T1> where T2 : unmanaged, IComponent<T2>
{
    protected EntitySystem() => Run = Visit;

    /// <summary>Called once in every tick, before the first entity. It is called even if there are no entities, and while the raid is paused.</summary>
    public virtual void BeforeEntities(Frame frame) { }

    public abstract void Update(Frame frame, EntityHandle entity, ref T1 first, ref T2 second);

    private void Visit(Frame frame)
    {
        BeforeEntities(frame);
        if (frame.DeltaTime == 0) return;
        foreach (var entity in frame.Each<T1, T2>()) Update(frame, entity, ref frame.RefUnchecked<T1>(entity), ref frame.RefUnchecked<T2>(entity));
    }
}

public abstract class EntitySystem<T1, T2, T3> : SystemBase
    where T1 : unmanaged, IComponent<T1> where T2 : unmanaged, IComponent<T2> where T3 : unmanaged, IComponent<T3>
{
    protected EntitySystem() => Run = Visit;

    /// <summary>Called once in every tick, before the first entity. It is called even if there are no entities, and while the raid is paused.</summary>
    public virtual void BeforeEntities(Frame frame) { }

    public abstract void Update(Frame frame, EntityHandle entity, ref T1 first, ref T2 second, ref T3 third);

    private void Visit(Frame frame)
    {
        BeforeEntities(frame);
        if (frame.DeltaTime == 0) return;
        foreach (var entity in frame.Each<T1, T2, T3>())
            Update(frame, entity, ref frame.RefUnchecked<T1>(entity), ref frame.RefUnchecked<T2>(entity), ref frame.RefUnchecked<T3>(entity));
    }
}
