namespace Draskel.Engine;

/// <summary>Calls the hooks of everything that is on, in the order of creation.</summary>
internal static class Hooks
{
    private static readonly HookList<Component>
        Frames = new(nameof(Component.OnFrame), component => component.OnFrame()),
        LateFrames = new(nameof(Component.OnLateFrame), component => component.OnLateFrame()),
        FixedSteps = new(nameof(Component.OnFixedStep), component => component.OnFixedStep()),
        Focus = new(nameof(Component.OnFocus), component => component.OnFocus(_isFocused));

    private static readonly List<Component> ToStart = [], Starting = [];
    private static long _created;
    private static bool _isFocused;

    public static long Enlist(Component component)
    {
        Frames.Add(component);
        LateFrames.Add(component);
        FixedSteps.Add(component);
        Focus.Add(component);
        return ++_created;
    }

    public static void StartLater(Component component) => ToStart.Add(component);

    /// <summary>Runs OnStarted of all components that wait for it, and of those that are created while this runs: nothing must be drawn before it has
    /// started.</summary>
    public static void StartPending()
    {
        while (ToStart.Count > 0)
        {
            Starting.AddRange(ToStart);
            ToStart.Clear();
            Starting.Sort(static (one, other) => one.Order.CompareTo(other.Order));
            foreach (var component in Starting) component.StartOnce();
            Starting.Clear();
        }
    }

    public static void RunFixedSteps() => FixedSteps.Run();
    public static void RunFrames() => Frames.Run();
    public static void RunLateFrames() => LateFrames.Run();

    public static void TellFocus(bool gained)
    {
        _isFocused = gained;
        Focus.Run();
    }

    public static void DropDead()
    {
        Frames.DropDead();
        LateFrames.DropDead();
        FixedSteps.DropDead();
        Focus.DropDead();
        SessionCallbacks.DropDead();
    }

    public static void Reset()
    {
        DropDead();
        ToStart.Clear();
    }
}
