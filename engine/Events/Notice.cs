namespace Draskel.Engine;

/// Tells its subscribers at once, in the order in which they came. Dead owners are skipped and dropped.
public class Notice
{
    public void Subscribe(object? owner, Action handler) { }
    public void Unsubscribe(Action handler) { }
    public void Clear() { }
    public void Raise() { }
}

public class Notice<T>
{
    public void Subscribe(object? owner, Action<T> handler) { }
    public void Unsubscribe(Action<T> handler) { }
    public void Clear() { }
    public void Raise(T value) { }
}

public class Notice<T1, T2>
{
    public void Subscribe(object? owner, Action<T1, T2> handler) { }
    public void Unsubscribe(Action<T1, T2> handler) { }
    public void Clear() { }
    public void Raise(T1 first, T2 second) { }
}

public class Notice<T1, T2, T3>
{
    public void Subscribe(object? owner, Action<T1, T2, T3> handler) { }
    public void Unsubscribe(Action<T1, T2, T3> handler) { }
    public void Clear() { }
    public void Raise(T1 first, T2 second, T3 third) { }
}
