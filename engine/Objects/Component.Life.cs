namespace Draskel.Engine;

public abstract partial class Component
{
    bool enabled = true, isListed, diedInCreation;

    internal bool IsDead { get; private set; }
    internal bool IsCreated { get; private set; }
    internal bool IsStarted { get; private set; }

    /// Enabled on an active node.
    internal bool IsOn { get; private set; }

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

    internal void Wake()
    {
        Create();
        TurnOn();
    }

    internal void Create()
    {
        if (IsCreated || IsDead || !Node.IsOn) return;
        IsCreated = true;
        Order = Hooks.Enlist(this);
        SceneEvent.Adopt(this);
        Call(Hook.Created);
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
        Call(Hook.Enabled);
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
        Call(Hook.Started);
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
        Call(Hook.Disabled);
    }

    internal void Bury()
    {
        if (IsCreated) Call(Hook.Destroyed);
    }

    internal void Call(Hook hook)
    {
        try
        {
            switch (hook)
            {
                case Hook.Created: OnCreated(); break;
                case Hook.Enabled: OnEnabled(); break;
                case Hook.Started: OnStarted(); break;
                case Hook.Frame: OnFrame(); break;
                case Hook.LateFrame: OnLateFrame(); break;
                case Hook.FixedStep: OnFixedStep(); break;
                case Hook.Disabled: OnDisabled(); break;
                case Hook.Destroyed: OnDestroyed(); break;
                case Hook.FocusGained: OnFocus(true); break;
                case Hook.FocusLost: OnFocus(false); break;
                case Hook.ChildrenChanged: OnChildrenChanged(); break;
            }
        }
        catch (Exception e)
        {
            Log.Exception(e, Node);
        }
    }

    void TurnOff()
    {
        if (!Leave()) return;
        Contacts.TellLeft();
        Call(Hook.Disabled);
    }

    void Unlist()
    {
        if (!isListed) return;
        isListed = false;
        SwitchedOff();
    }
}

enum Hook { Created, Enabled, Started, Frame, LateFrame, FixedStep, Disabled, Destroyed, FocusGained, FocusLost, ChildrenChanged }
