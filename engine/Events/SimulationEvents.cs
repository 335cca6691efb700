namespace Draskel.Engine;

/// The raid's events, raised once a frame. Subscriptions outlive sessions.
///
/// Most events are predictions at first: good enough for sparks and sounds, which are never taken back. For what stays (a count, a reward,
/// a message that a player died) subscribe with `SubscribeTrue`. A state needs no events: views read it from the frame.
/// Event objects are reused: copy their fields before a routine or tween captures them.
public static class SimulationEvents
{
    static readonly Dictionary<Type, Channel> channels = [];

    /// Handlers with a lower order are called first.
    public static void Subscribe<TEvent>(object owner, Action<TEvent> handler, int order = 0) where TEvent : class =>
        Of<TEvent>().Shown.Subscribe(owner, handler, order);

    /// The handler is called once for each event, as soon as all peers agree that it has happened.
    public static void SubscribeTrue<TEvent>(object owner, Action<TEvent> handler) where TEvent : class =>
        Of<TEvent>().True.Subscribe(owner, handler);

    public static void Unsubscribe<TEvent>(object owner) where TEvent : class => Of<TEvent>().UnsubscribeAll(owner);

    public static void UnsubscribeAll(object owner)
    {
        foreach (var channel in channels.Values) channel.UnsubscribeAll(owner);
    }

    /// For previews and tests: raises an event that has truly happened.
    public static void Raise(object happened)
    {
        Show(happened);
        Prove(happened);
    }

    /// Raises an event as a prediction. Tests that call only this have an event that never comes true.
    public static void Show(object happened)
    {
        if (channels.TryGetValue(happened.GetType(), out var channel)) channel.Show(happened);
    }

    internal static void Prove(object happened)
    {
        if (channels.TryGetValue(happened.GetType(), out var channel)) channel.Prove(happened);
    }

    internal static void Reset() => channels.Clear();

    static Channel<TEvent> Of<TEvent>() where TEvent : class
    {
        if (channels.TryGetValue(typeof(TEvent), out var known)) return (Channel<TEvent>)known;
        var channel = new Channel<TEvent>();
        channels[typeof(TEvent)] = channel;
        return channel;
    }

    abstract class Channel
    {
        public abstract void Show(object happened);
        public abstract void Prove(object happened);
        public abstract void UnsubscribeAll(object owner);
    }

    sealed class Channel<TEvent> : Channel where TEvent : class
    {
        public readonly Notice<TEvent> Shown = new(), True = new();

        public override void Show(object happened) => Shown.Raise((TEvent)happened);
        public override void Prove(object happened) => True.Raise((TEvent)happened);

        public override void UnsubscribeAll(object owner)
        {
            Shown.UnsubscribeAll(owner);
            True.UnsubscribeAll(owner);
        }
    }
}
