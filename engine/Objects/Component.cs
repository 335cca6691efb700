namespace Draskel.Engine;

/// What a node does. Hooks run in the order in which components were created.
public abstract class Component
{
    bool enabled = true;

    public Node Node { get; internal set; } = null!;

    public bool Enabled
    {
        get => enabled;
        set => enabled = value;
    }

    /// Once, when the node is first active. All of a template or scene are created before any is enabled.
    protected internal virtual void OnCreated() { }
    protected internal virtual void OnEnabled() { }

    /// Once, before its first frame is drawn.
    protected internal virtual void OnStarted() { }
    protected internal virtual void OnFrame() { }

    /// After routines, tweens and animation.
    protected internal virtual void OnLateFrame() { }

    /// Once a frame, for what touches triggers.
    protected internal virtual void OnFixedStep() { }
    protected internal virtual void OnDisabled() { }
    protected internal virtual void OnDestroyed() { }

    /// The window was minimised, is about to close, or is back.
    protected internal virtual void OnFocus(bool gained) { }
    protected internal virtual void OnTriggerEntered(Collider other) { }
    protected internal virtual void OnTriggerLeft(Collider other) { }
    protected internal virtual void OnChildrenChanged() { }

    /// Takes over what a copy of a live node should share with it.
    protected internal virtual void CopyFrom(Component original) { }

    // For the engine's own components, so that a game's override needs no call to its base.
    // On: enabled on an active node. Off comes before OnDisabled, and inside the call that destroys.
    internal virtual void SwitchedOn() { }
    internal virtual void SwitchedOff() { }

    /// Runs at once up to the first wait; on an inactive node not at all.
    public Routine Run(IEnumerator<Wait> steps) => new();
    public void Stop(Routine? routine) { }
    public void StopAll() { }

    /// Goes on while the node is inactive.
    public void Invoke(Action method, float seconds, float every = 0) { }
    public void CancelInvoke(Action method) { }
}
