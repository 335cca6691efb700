using System.Reflection;

namespace Draskel.Engine;

/// Calls the hooks of everything that is on, in the order of creation.
static class Hooks
{
    static readonly HookList frames = new(nameof(Component.OnFrame)), lateFrames = new(nameof(Component.OnLateFrame)),
        fixedSteps = new(nameof(Component.OnFixedStep)), focus = new(nameof(Component.OnFocus));
    static readonly List<Component> toStart = [], starting = [];
    static long created;

    public static long Enlist(Component component)
    {
        frames.Add(component);
        lateFrames.Add(component);
        fixedSteps.Add(component);
        focus.Add(component);
        return ++created;
    }

    public static void StartLater(Component component) => toStart.Add(component);

    /// Goes on until nothing is left: what a start hook creates must not be drawn unstarted either.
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

    public static void RunFixedSteps() => fixedSteps.Run(Hook.FixedStep);
    public static void RunFrames() => frames.Run(Hook.Frame);
    public static void RunLateFrames() => lateFrames.Run(Hook.LateFrame);
    public static void TellFocus(bool gained) => focus.Run(gained ? Hook.FocusGained : Hook.FocusLost);

    public static void DropDead()
    {
        frames.DropDead();
        lateFrames.DropDead();
        fixedSteps.DropDead();
        focus.DropDead();
    }

    public static void Reset()
    {
        DropDead();
        toStart.Clear();
    }
}

/// The components that have written a hook of their own; the others cost nothing.
sealed class HookList(string method)
{
    readonly List<Component> components = [];
    readonly Dictionary<Type, bool> isWritten = [];

    public void Add(Component component)
    {
        if (IsWritten(component.GetType())) components.Add(component);
    }

    /// Those that come meanwhile wait for the next frame.
    public void Run(Hook hook)
    {
        for (int i = 0, count = components.Count; i < count; i++)
            if (components[i] is { IsOn: true, IsStarted: true, IsDead: false } component) component.Call(hook);
    }

    public void DropDead() => components.RemoveAll(static component => component.IsDead);

    bool IsWritten(Type type)
    {
        if (isWritten.TryGetValue(type, out var answer)) return answer;
        var hook = type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .First(each => each.Name == method && each.GetBaseDefinition().DeclaringType == typeof(Component));
        return isWritten[type] = hook.DeclaringType != typeof(Component);
    }
}
