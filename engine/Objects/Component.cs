namespace Draskel.Engine;

/// <summary>What a node does. Hooks run in the order in which components were created.</summary>
public abstract partial class Component
{
    /// <summary>It stays set when the component is destroyed. The getters of a destroyed node return defaults.</summary>
    public Node Node { get; internal set; } = null!;

    /// <summary>Setting it runs OnEnabled or OnDisabled before it returns. Routines, delayed calls and tweens go on while it is false.</summary>
    public bool Enabled
    {
        get => enabled && !IsDead;
        set
        {
            if (IsDead || value == enabled) return;
            enabled = value;
            if (value) TurnOn();
            else TurnOff();
        }
    }

    /// <summary>Once, when the node is first active. All of a template or scene are created before any is enabled.</summary>
    protected internal virtual void OnCreated() { }
    protected internal virtual void OnEnabled() { }

    /// <summary>Once, before its first frame is drawn.</summary>
    protected internal virtual void OnStarted() { }
    protected internal virtual void OnFrame() { }

    /// <summary>After routines, tweens and animation.</summary>
    protected internal virtual void OnLateFrame() { }

    /// <summary>Once a frame, just before OnTriggerLeft and OnTriggerEntered.</summary>
    protected internal virtual void OnFixedStep() { }
    protected internal virtual void OnDisabled() { }
    protected internal virtual void OnDestroyed() { }

    /// <summary>The window was minimised, is about to close, or is back.</summary>
    protected internal virtual void OnFocus(bool gained) { }
    protected internal virtual void OnTriggerEntered(Collider other) { }
    protected internal virtual void OnTriggerLeft(Collider other) { }
    protected internal virtual void OnChildrenChanged() { }

    /// <summary>Takes over what a copy should share with the original.</summary>
    protected internal virtual void CopyFrom(Component original) { }

    /// <summary>Runs at once up to the first wait; on an inactive node not at all. Ends when the node is deactivated or destroyed.</summary>
    public Routine Run(IEnumerator<Wait> steps) => Routines.Start(this, steps);
    public void Stop(Routine? routine) => routine?.End();
    public void StopAll() => Routines.StopAll(this);

    /// <summary>Calls a method after some seconds. <c>every</c>: and then again each time so many have passed; 0 for a single call.
    /// Goes on while the node is inactive, and ends when it is destroyed.</summary>
    public void Invoke(Action method, float seconds, float every = 0) => Invocations.Add(this, method, seconds, every);

    /// <summary>All calls of this method that are still to come.</summary>
    public void CancelInvoke(Action method) => Invocations.Cancel(method);
}
