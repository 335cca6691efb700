namespace Draskel.Engine;

/// <summary>A part of what a node does. The hooks of each frame, such as OnFrame, run in the order in which the components were created.</summary>
public abstract partial class Component
{
    /// <summary>The node that this component belongs to, even after the component is destroyed. The getters of a destroyed node return defaults.</summary>
    public Node Node { get; internal set; } = null!;

    /// <summary>Whether the component is switched on. On an active node, changing this runs OnEnabled or OnDisabled at once. Routines, delayed calls and tweens
    /// go on while it is false.</summary>
    public bool Enabled
    {
        get => _enabled && !IsDead;
        set
        {
            if (IsDead || value == _enabled) return;
            _enabled = value;
            if (value) TurnOn();
            else TurnOff();
        }
    }

    /// <summary>Called once, when the node is active for the first time. When a template or scene is added, all components on its active nodes are created
    /// before any of them is enabled.</summary>
    protected internal virtual void OnCreated() { }
    protected internal virtual void OnEnabled() { }

    /// <summary>Called once, before the component's first frame is drawn.</summary>
    protected internal virtual void OnStarted() { }
    protected internal virtual void OnFrame() { }

    /// <summary>Called once a frame, after routines, tweens and animation.</summary>
    protected internal virtual void OnLateFrame() { }

    /// <summary>Called once a frame, just before OnTriggerLeft and OnTriggerEntered.</summary>
    protected internal virtual void OnFixedStep() { }
    protected internal virtual void OnDisabled() { }
    protected internal virtual void OnDestroyed() { }

    /// <summary>Called when the player has left the game, and when he is back. On desktops he only leaves it when the window is about to close.</summary>
    protected internal virtual void OnFocus(bool gained) { }
    protected internal virtual void OnTriggerEntered(Collider other) { }
    protected internal virtual void OnTriggerLeft(Collider other) { }
    protected internal virtual void OnChildrenChanged() { }

    /// <summary>Takes over what a copy should share with the original.</summary>
    protected internal virtual void CopyFrom(Component original) { }

    /// <summary>Starts a routine, which runs at once up to its first wait. It ends when the node is deactivated or destroyed. On an inactive node it doesn't
    /// start.</summary>
    public Coroutine Run(IEnumerator<Wait> steps) => CoroutineRunner.Start(this, steps);
    public void Stop(Coroutine? routine) => routine?.End();
    public void StopAll() => CoroutineRunner.StopAll(this);

    /// <summary>Calls a method after some seconds. <c>every</c>: after how many seconds it is called again, and again. 0: it is called once. The calls go on
    /// while the node is inactive, and end when it is destroyed.</summary>
    public void Invoke(Action method, float seconds, float every = 0) => DelayedCalls.Add(this, method, seconds, every);

    /// <summary>Cancels all calls of this method that are still to come.</summary>
    public void CancelInvoke(Action method) => DelayedCalls.Cancel(method);
}
