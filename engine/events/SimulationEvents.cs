namespace Draskel.Engine;

/// <summary>The raid's events. Each frame raises those that have happened since the last one. Subscriptions outlive sessions.
/// <para>Most events are predictions at first: good enough for sparks and sounds, which are never taken back. For what stays (a count, a reward, a message that
/// a player died) subscribe with <c>SubscribeTrue</c>. A state needs no events: views read it from the frame. Event objects are reused: copy their fields
/// before a routine or tween captures them.</para></summary>
public static class SimulationEvents
{
    private static readonly Dictionary<Type, Channel> Channels = [];

    /// <summary>Handlers with a lower order are called first.</summary>
    public static void Subscribe<TEvent>(object owner, Action<TEvent> handler, int order = 0) where TEvent : class =>
        Of<TEvent>().Shown.Subscribe(owner, handler, order);

    /// <summary>The handler is called once for each event, as soon as the tick in which it happened is confirmed.</summary>
    public static void SubscribeTrue<TEvent>(object owner, Action<TEvent> handler) where TEvent : class =>
        Of<TEvent>().True.Subscribe(owner, handler);

    public static void Unsubscribe<TEvent>(object owner) where TEvent : class => Of<TEvent>().UnsubscribeAll(owner);

    public static void UnsubscribeAll(object owner)
    {
        foreach (var channel in Channels.Values) channel.UnsubscribeAll(owner);
    }

    /// <summary>Raises an event as if its tick were confirmed already, for previews and tests.</summary>
    public static void Raise(object happened)
    {
        Show(happened);
        Prove(happened);
    }

    /// <summary>Raises an event as a prediction. If a test calls only this, the event is never confirmed: the prediction was wrong.</summary>
    public static void Show(object happened)
    {
        if (Channels.TryGetValue(happened.GetType(), out var channel)) channel.Show(happened);
    }

    internal static void Prove(object happened)
    {
        if (Channels.TryGetValue(happened.GetType(), out var channel)) channel.Prove(happened);
    }

    internal static void Reset() => Channels.Clear();

    private static Channel<TEvent> Of<TEvent>() where TEvent : class
    {
        if (Channels.TryGetValue(typeof(TEvent), out var known)) return (Channel<TEvent>)known;
        var channel = new Channel<TEvent>();
        Channels[typeof(TEvent)] = channel;
        return channel;
    }

    private abstract class Channel
    {
        public abstract void Show(object happened);
        public abstract void Prove(object happened);
        public abstract void UnsubscribeAll(object owner);
    }

    private sealed class Channel<TEvent> : Channel where TEvent : class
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
