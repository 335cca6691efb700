namespace Draskel.Lockstep;

/// <summary>One step of a tick. A system remembers nothing: predicted and verified frames share it, so all state lives in the frame.</summary>
public abstract class SystemBase
{
    /// <summary>Its place in the list: handlers and updates run in this order.</summary>
    public int Index { get; internal set; }

    /// <summary>Called at the session's start, in list order.</summary>
    public virtual void OnInit(Frame frame) { }

    /// <summary>Called after all systems were initialised, and whenever the system is switched on.</summary>
    public virtual void OnEnabled(Frame frame) { }

    /// <summary>Runs the system's turn in a tick. A delegate, because a virtual method isn't precompiled for each system's component types: .NET would compile
    /// it during the first tick.</summary>
    internal Action<Frame> Run { get; private protected init; } = static _ => { };
}

/// <summary>Runs once a tick, also in a pause: commands count at any time.</summary>
public abstract class FreeSystem : SystemBase
{
    protected FreeSystem() => Run = Update;

    public abstract void Update(Frame frame);
}

/// <summary>Only answers signals.</summary>
public abstract class SignalSystem : SystemBase;

/// <summary>Runs for every entity that has the component, lowest index first. Entities stand while the raid is paused.</summary>
public abstract class EntitySystem<T> : SystemBase where T : unmanaged, IComponent<T>
{
    protected EntitySystem() => Run = Visit;

    /// <summary>Once a tick, before the first entity, also when there is none, and also in a pause.</summary>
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

    /// <summary>Once a tick, before the first entity, also when there is none, and also in a pause.</summary>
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

    /// <summary>Once a tick, before the first entity, also when there is none, and also in a pause.</summary>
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
