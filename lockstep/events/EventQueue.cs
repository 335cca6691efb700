namespace Draskel.Lockstep;

/// Delivers the raid's events to the client, each once, although predicted ticks are run again when the true inputs are known.
public sealed class EventQueue(SessionContext context)
{
    /// Room for 60 predicted ticks with 50 events each. With more, the records grow.
    private const int ExpectedKeys = 60 * 50;

    private readonly List<EventBase> _pending = new(256);
    private readonly Dictionary<Key, bool> _delivered = new(ExpectedKeys);
    private readonly Queue<Key> _unsettled = new(ExpectedKeys);
    private object?[] _pools = new object?[256];

    /// Takes every event that is delivered. The object is used again afterwards.
    public Action<EventBase>? Published { get; set; }

    /// Takes every event that has truly happened, once, after `Published`: also those that were delivered before as a prediction.
    public Action<EventBase>? Proven { get; set; }

    /// Takes the tick and id of each delivered event that turned out to be true. Synced ones always are, and are left out.
    public Action<int, int>? Confirmed { get; set; }

    /// Takes the tick and id of each delivered event that didn't happen after all. What the client showed stays.
    public Action<int, int>? Canceled { get; set; }

    /// What was raised and isn't delivered yet.
    public IReadOnlyList<EventBase> Pending => _pending;

    /// Gives an event object with the values of its last use: the caller writes every field.
    public T Take<T>() where T : EventBase, new()
    {
        var slot = TypeSlot<T>.Index;
        if (slot >= _pools.Length) Array.Resize(ref _pools, slot * 2);
        var pool = (Stack<EventBase>)(_pools[slot] ??= new Stack<EventBase>());
        return pool.TryPop(out var used) ? (T)used : new T { Pool = pool };
    }

    public void Post(Frame frame, EventBase raised)
    {
        raised.Tick = frame.Number;
        _pending.Add(raised);
    }

    /// Hands out what was raised. Ticks up to `verifiedTick` are true.
    public void Deliver(Game game, int verifiedTick)
    {
        // Handlers may end the session, which empties the list.
        for (var i = 0; i < _pending.Count; i++)
        {
            var next = _pending[i];
            var isTrue = next.Tick <= verifiedTick;
            if (IsNew(next, isTrue)) Publish(Published, next, game);
            if (isTrue) Publish(Proven, next, game);
            next.Pool?.Push(next);
        }

        _pending.Clear();
        while (_unsettled.TryPeek(out var key) && key.Tick <= verifiedTick)
        {
            _unsettled.Dequeue();
            _delivered.Remove(key, out var wasTrue);
            (wasTrue ? Confirmed : Canceled)?.Invoke(key.Tick, key.Id);
        }
    }

    /// Forgets all delivered events, once the session goes on with another machine's frame.
    public void Resynchronise()
    {
        while (_unsettled.TryDequeue(out var key)) Canceled?.Invoke(key.Tick, key.Id);
        _delivered.Clear();
        _pending.Clear();
    }

    /// Drops the pending events from this place on, without delivering them.
    public void Drop(int first = 0) => _pending.RemoveRange(first, _pending.Count - first);

    private bool IsNew(EventBase raised, bool isTrue)
    {
        if ((raised.Flags & EventFlags.Synced) != 0) return isTrue;

        var key = new Key(raised.Tick, raised.Id, raised.GetHashCode());
        if (_delivered.TryGetValue(key, out var wasTrue))
        {
            if (isTrue && !wasTrue) _delivered[key] = true;
            return false;
        }

        _delivered.Add(key, isTrue);
        _unsettled.Enqueue(key);
        return true;
    }

    private void Publish(Action<EventBase>? listener, EventBase raised, Game game)
    {
        raised.Game = game;
        try
        {
            listener?.Invoke(raised);
        }
        catch (Exception error)
        {
            context.Log.Error($"## Event Callback Threw Exception ##{Environment.NewLine}{error}");
        }
    }

    private readonly record struct Key(int Tick, int Id, int Hash);
}
