namespace Draskel.Engine;

/// <summary><c>Raise</c> calls all handlers at once, in the order of their subscriptions. If a handler adds or removes subscriptions, this counts from the next
/// <c>Raise</c> on. Handlers of destroyed owners are skipped and dropped; those of inactive and disabled owners are still called.</summary>
public class Notice
{
    readonly Handlers<Action> handlers = new();

    public void Subscribe(object? owner, Action handler) => handlers.Add(owner, handler);

    /// <summary>Removes one subscription of this handler. If the handler was subscribed twice, <c>Raise</c> still calls it once.</summary>
    public void Unsubscribe(Action handler) => handlers.Remove(handler);
    public void Clear() => handlers.Clear();

    public void Raise()
    {
        var round = handlers.Start();
        while (round.Next(out var handler))
            try { handler(); }
            catch (Exception e) { round.Blame(e); }
    }
}

public class Notice<T>
{
    readonly Handlers<Action<T>> handlers = new();

    public void Subscribe(object? owner, Action<T> handler) => handlers.Add(owner, handler);
    public void Unsubscribe(Action<T> handler) => handlers.Remove(handler);
    public void Clear() => handlers.Clear();

    public void Raise(T value)
    {
        var round = handlers.Start();
        while (round.Next(out var handler))
            try { handler(value); }
            catch (Exception e) { round.Blame(e); }
    }

    // Handlers with a lower `order` are called first.
    internal void Subscribe(object? owner, Action<T> handler, int order) => handlers.Add(owner, handler, order);
    internal void UnsubscribeAll(object owner) => handlers.RemoveAll(owner);
}

public class Notice<T1, T2>
{
    readonly Handlers<Action<T1, T2>> handlers = new();

    public void Subscribe(object? owner, Action<T1, T2> handler) => handlers.Add(owner, handler);
    public void Unsubscribe(Action<T1, T2> handler) => handlers.Remove(handler);

    public void Raise(T1 first, T2 second)
    {
        var round = handlers.Start();
        while (round.Next(out var handler))
            try { handler(first, second); }
            catch (Exception e) { round.Blame(e); }
    }
}

public class Notice<T1, T2, T3>
{
    readonly Handlers<Action<T1, T2, T3>> handlers = new();

    public void Subscribe(object? owner, Action<T1, T2, T3> handler) => handlers.Add(owner, handler);
    public void Unsubscribe(Action<T1, T2, T3> handler) => handlers.Remove(handler);

    public void Raise(T1 first, T2 second, T3 third)
    {
        var round = handlers.Start();
        while (round.Next(out var handler))
            try { handler(first, second, third); }
            catch (Exception e) { round.Blame(e); }
    }
}
