namespace Draskel.Engine;

public abstract partial class Component
{
    private bool _enabled = true, _isListed, _diedInCreation;
    private EnabledSubscriptions? _stay;

    internal bool IsDead { get; private set; }
    internal bool IsCreated { get; private set; }
    internal bool IsStarted { get; private set; }

    /// <summary>Whether it is enabled, on an active node.</summary>
    internal bool IsOn
    {
        get;
        private set
        {
            field = value;
            _stay = null;
        }
    }

    /// <summary>The owner for subscriptions that end when the component is disabled.</summary>
    protected object UntilDisabled => _stay ??= new(this);

    /// <summary>Its place in the order in which components are created.</summary>
    internal long Order { get; private set; }

    /// <summary>False: the component surely has no routines.</summary>
    internal bool HasRoutines { get; set; }

    // Hooks for the engine's own components. Most of these don't use `OnEnabled` and `OnDisabled`, so a game's class can override those without calling its
    // base. `SwitchedOff` runs before `OnDisabled`. When a component is destroyed, `SwitchedOff` runs at once, and `OnDisabled` only later.
    internal virtual void SwitchedOn() { }
    internal virtual void SwitchedOff() { }

    /// <summary>Remembers values of the component that belong to the pose in which the node was built, such as a group's alpha. <c>Node.ResetPose</c> restores
    /// them through <c>RestorePose</c>.</summary>
    internal virtual void RememberPose() { }
    internal virtual void RestorePose() { }

    /// <summary>Adds the component to the engine's lists, one for each hook (such as <c>OnFrame</c>) that its class overrides. Returns the component's
    /// <c>Order</c>.</summary>
    internal virtual long Enlist() => Hooks.Enlist(this);

    internal void Wake()
    {
        Create();
        TurnOn();
    }

    internal void Create()
    {
        if (IsCreated || IsDead || !Node.IsOn) return;
        IsCreated = true;
        Order = Enlist();
        Call(static component => component.OnCreated());
        _diedInCreation = IsDead;
    }

    internal void TurnOn()
    {
        if (!IsCreated || IsOn || !_enabled || !Node.IsOn) return;

        // A component that destroyed itself in OnCreated is enabled all the same: its OnDisabled undoes what OnCreated and OnEnabled have set up.
        if (IsDead && !_diedInCreation) return;
        IsOn = true;
        if (!IsDead)
        {
            _isListed = true;
            SwitchedOn();
            if (!IsStarted) Hooks.StartLater(this);
        }
        Call(static component => component.OnEnabled());
    }

    /// <summary>Takes it off the engine's lists, and returns whether OnDisabled is due.</summary>
    internal bool Leave()
    {
        if (!IsOn) return false;
        IsOn = false;
        Unlist();
        return true;
    }

    internal void StartOnce()
    {
        if (IsStarted || !IsOn || IsDead) return;
        IsStarted = true;
        Call(static component => component.OnStarted());
    }

    internal void Die()
    {
        IsDead = true;
        Unlist();
        CoroutineRunner.StopAll(this);
    }

    /// <summary>Runs OnDisabled of a destroyed component. In a tree, all of these run before the first OnDestroyed.</summary>
    internal void CallWhenLeft()
    {
        if (!IsOn) return;
        IsOn = false;
        Call(static component => component.OnDisabled());
    }

    internal void Bury()
    {
        if (IsCreated) Call(static component => component.OnDestroyed());
    }

    /// <summary>Calls a hook. If it throws, the error is logged and everything else goes on.</summary>
    internal void Call(Action<Component> hook)
    {
        try { hook(this); }
        catch (Exception e) { Log.Exception(e, Node); }
    }

    private void TurnOff()
    {
        if (!Leave()) return;
        Contacts.TellLeft();
        Call(static component => component.OnDisabled());
    }

    private void Unlist()
    {
        if (!_isListed) return;
        _isListed = false;
        SwitchedOff();
    }

    /// <summary>What <c>UntilDisabled</c> returns: the owner of subscriptions that end when the component is disabled or destroyed.</summary>
    internal sealed class EnabledSubscriptions(Component component)
    {
        public Node Node => component.Node;
        public bool IsOver => component.IsDead || component._stay != this;
    }
}
