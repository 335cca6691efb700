namespace Draskel.Engine;

/// What happened in the raid, told once a frame. Subscriptions outlive sessions.
/// Events are used again: copy their fields before a routine or tween captures them.
public static class SimulationEvents
{
    static readonly Dictionary<Type, Channel> channels = [];

    /// Lower orders hear first.
    public static void Subscribe<TEvent>(object owner, Action<TEvent> handler, int order = 0) where TEvent : class =>
        Of<TEvent>().Notice.Subscribe(owner, handler, order);

    public static void Unsubscribe<TEvent>(object owner) where TEvent : class => Of<TEvent>().UnsubscribeAll(owner);

    public static void UnsubscribeAll(object owner)
    {
        foreach (var channel in channels.Values) channel.UnsubscribeAll(owner);
    }

    /// The session calls it for everything that has happened; previews and tests may too.
    public static void Raise(object happened)
    {
        if (channels.TryGetValue(happened.GetType(), out var channel)) channel.Raise(happened);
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
        public abstract void Raise(object happened);
        public abstract void UnsubscribeAll(object owner);
    }

    sealed class Channel<TEvent> : Channel where TEvent : class
    {
        public readonly Notice<TEvent> Notice = new();

        public override void Raise(object happened) => Notice.Raise((TEvent)happened);
        public override void UnsubscribeAll(object owner) => Notice.UnsubscribeAll(owner);
    }
}
