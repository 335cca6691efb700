namespace Draskel.Engine;

/// What happened in the raid, told once a frame. Subscriptions outlive sessions.
/// Events are used again: copy their fields before a routine or tween captures them.
public static class SimulationEvents
{
    /// Lower orders hear first.
    public static void Subscribe<TEvent>(object owner, Action<TEvent> handler, int order = 0) where TEvent : class { }
    public static void Unsubscribe<TEvent>(object owner) where TEvent : class { }
    public static void UnsubscribeAll(object owner) { }

    internal static void Deliver() { }
}
