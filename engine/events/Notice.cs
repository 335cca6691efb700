namespace Draskel.Engine;

/// <summary><c>Raise</c> calls all handlers at once, in the order of their subscriptions. If a handler adds or removes subscriptions, this counts from the next
/// <c>Raise</c> on. Handlers of destroyed owners are skipped and dropped; those of inactive and disabled owners are still called.</summary>
public class Notice
{
    private readonly Handlers<Action> _handlers = new();

    public void Subscribe(object? owner, Action handler) => _handlers.Add(owner, handler);

    /// <summary>Removes one subscription of this handler. If the handler was subscribed twice, <c>Raise</c> still calls it once.</summary>
    public void Unsubscribe(Action handler) => _handlers.Remove(handler);
    public void Clear() => _handlers.Clear();

    public void Raise()
    {
        var round = _handlers.Start();
        while (round.Next(out var handler))
            try { handler(); }
            catch (Exception e) { round.Blame(e); }
    }
}

public class Notice<T>
{
    private readonly Handlers<Action<T>> _handlers = new();

    public void Subscribe(object? owner, Action<T> handler) => _handlers.Add(owner, handler);
    public void Unsubscribe(Action<T> handler) => _handlers.Remove(handler);
    public void Clear() => _handlers.Clear();

    public void Raise(T value)
    {
        var round = _handlers.Start();
        while (round.Next(out var handler))
            try { handler(value); }
            catch (Exception e) { round.Blame(e); }
    }

    // Handlers with a lower `order` are called first.
    internal void Subscribe(object? owner, Action<T> handler, int order) => _handlers.Add(owner, handler, order);
    internal void UnsubscribeAll(object owner) => _handlers.RemoveAll(owner);
}

public class Notice<T1, T2>
{
    private readonly Handlers<Action<T1, T2>> _handlers = new();

    public void Subscribe(object? owner, Action<T1, T2> handler) => _handlers.Add(owner, handler);
    public void Unsubscribe(Action<T1, T2> handler) => _handlers.Remove(handler);

    public void Raise(T1 first, T2 second)
    {
        var round = _handlers.Start();
        while (round.Next(out var handler))
            try { handler(first, second); }
            catch (Exception e) { round.Blame(e); }
    }
}

public class Notice<T1, T2, T3>
{
    private readonly Handlers<Action<T1, T2, T3>> _handlers = new();

    public void Subscribe(object? owner, Action<T1, T2, T3> handler) => _handlers.Add(owner, handler);
    public void Unsubscribe(Action<T1, T2, T3> handler) => _handlers.Remove(handler);

    public void Raise(T1 first, T2 second, T3 third)
    {
        var round = _handlers.Start();
        while (round.Next(out var handler))
            try { handler(first, second, third); }
            catch (Exception e) { round.Blame(e); }
    }
}
