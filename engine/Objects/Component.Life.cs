namespace Draskel.Engine;

public abstract partial class Component
{
    bool enabled = true, isListed, diedInCreation;
    Stay? stay;

    internal bool IsDead { get; private set; }
    internal bool IsCreated { get; private set; }
    internal bool IsStarted { get; private set; }

    /// Enabled on an active node.
    internal bool IsOn { get; private set => (field, stay) = (value, null); }

    /// Owns what the component hears only until it is disabled.
    protected object UntilDisabled => stay ??= new(this);

    /// Counts up with every component that is created.
    internal long Order { get; private set; }

    /// False: there are surely none.
    internal bool HasRoutines { get; set; }

    // For the engine's own components, so that a game's hooks need no call to their base.
    // Off comes before OnDisabled, and inside the call that destroys.
    internal virtual void SwitchedOn() { }
    internal virtual void SwitchedOff() { }

    /// What ResetPose brings back besides the node's own pose.
    internal virtual void RememberPose() { }
    internal virtual void RestorePose() { }

    /// Puts it on the lists of its hooks, and answers its number.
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
        diedInCreation = IsDead;
    }

    internal void TurnOn()
    {
        if (!IsCreated || IsOn || !enabled || !Node.IsOn) return;

        // One that destroyed itself in OnCreated is enabled all the same: its OnDisabled undoes what both have set up.
        if (IsDead && !diedInCreation) return;
        IsOn = true;
        if (!IsDead)
        {
            isListed = true;
            SwitchedOn();
            if (!IsStarted) Hooks.StartLater(this);
        }
        Call(static component => component.OnEnabled());
    }

    /// Stops counting, and answers whether OnDisabled is due.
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
        Routines.StopAll(this);
    }

    /// The hooks of a dead one: all of a tree are disabled before any is destroyed.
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

    /// An error in one hook stops nothing else.
    internal void Call(Action<Component> hook)
    {
        try { hook(this); }
        catch (Exception e) { Log.Exception(e, Node); }
    }

    void TurnOff()
    {
        if (!Leave()) return;
        Contacts.TellLeft();
        Call(static component => component.OnDisabled());
    }

    void Unlist()
    {
        if (!isListed) return;
        isListed = false;
        SwitchedOff();
    }

    /// From OnEnabled to OnDisabled.
    internal sealed class Stay(Component component)
    {
        public Node Node => component.Node;
        public bool IsOver => component.IsDead || component.stay != this;
    }
}
