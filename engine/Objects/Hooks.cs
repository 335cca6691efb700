namespace Draskel.Engine;

/// <summary>Calls the hooks of everything that is on, in the order of creation.</summary>
static class Hooks
{
    static readonly HookList<Component>
        frames = new(nameof(Component.OnFrame), component => component.OnFrame()),
        lateFrames = new(nameof(Component.OnLateFrame), component => component.OnLateFrame()),
        fixedSteps = new(nameof(Component.OnFixedStep), component => component.OnFixedStep()),
        focus = new(nameof(Component.OnFocus), component => component.OnFocus(isFocused));

    static readonly List<Component> toStart = [], starting = [];
    static long created;
    static bool isFocused;

    public static long Enlist(Component component)
    {
        frames.Add(component);
        lateFrames.Add(component);
        fixedSteps.Add(component);
        focus.Add(component);
        return ++created;
    }

    public static void StartLater(Component component) => toStart.Add(component);

    /// <summary>Runs OnStarted of all components that wait for it, and of those that are created while this runs: nothing must be drawn before it has
    /// started.</summary>
    public static void StartPending()
    {
        while (toStart.Count > 0)
        {
            starting.AddRange(toStart);
            toStart.Clear();
            starting.Sort(static (one, other) => one.Order.CompareTo(other.Order));
            foreach (var component in starting) component.StartOnce();
            starting.Clear();
        }
    }

    public static void RunFixedSteps() => fixedSteps.Run();
    public static void RunFrames() => frames.Run();
    public static void RunLateFrames() => lateFrames.Run();

    public static void TellFocus(bool gained)
    {
        isFocused = gained;
        focus.Run();
    }

    public static void DropDead()
    {
        frames.DropDead();
        lateFrames.DropDead();
        fixedSteps.DropDead();
        focus.DropDead();
        SessionCallbacks.DropDead();
    }

    public static void Reset()
    {
        DropDead();
        toStart.Clear();
    }
}
