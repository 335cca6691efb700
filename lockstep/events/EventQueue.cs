namespace Draskel.Lockstep;

/// <summary>Delivers the raid's events to the client. Each is delivered once, although predicted ticks run again when the players' real inputs are
/// known.</summary>
public sealed class EventQueue(SessionContext context)
{
    /// <summary>For how many events <c>_delivered</c> and <c>_unsettled</c> have room at first: 60 predicted ticks with 50 events each. Both grow if there are
    /// more.</summary>
    private const int ExpectedKeys = 60 * 50;

    private readonly List<EventBase> _pending = new(256);
    private readonly Dictionary<Key, bool> _delivered = new(ExpectedKeys);
    private readonly Queue<Key> _unsettled = new(ExpectedKeys);
    private object?[] _pools = new object?[256];

    /// <summary>Called with each event when it is delivered. The object is reused after the call, so a handler that needs its values later has to copy
    /// them.</summary>
    public Action<EventBase>? Published { get; set; }

    /// <summary>Called once for every event of a verified tick, after <c>Published</c>. Events that were already delivered as a prediction are
    /// included.</summary>
    public Action<EventBase>? Proven { get; set; }

    /// <summary>Called with the tick and id of each delivered event, once it is certain that it has happened. <c>Synced</c> events are left out: they are
    /// delivered only when that is certain.</summary>
    public Action<int, int>? Confirmed { get; set; }

    /// <summary>Called with the tick and id of each delivered event that didn't happen after all. If the session continues from another machine's frame, it is
    /// also called for events that were still uncertain. The client doesn't take back what it showed for the event.</summary>
    public Action<int, int>? Canceled { get; set; }

    /// <summary>The events that were raised and aren't delivered yet.</summary>
    public IReadOnlyList<EventBase> Pending => _pending;

    /// <summary>Gives an event object to fill in. It may still hold the values of its last use, so the caller has to write every field.</summary>
    public T Take<T>() where T : EventBase, new()
    {
        var slot = TypeNumber<T>.Index;
        if (slot >= _pools.Length) Array.Resize(ref _pools, slot * 2);
        var pool = (Stack<EventBase>)(_pools[slot] ??= new Stack<EventBase>());
        return pool.TryPop(out var used) ? (T)used : new T { Pool = pool };
    }

    public void Post(Frame frame, EventBase raised)
    {
        raised.Tick = frame.Number;
        _pending.Add(raised);
    }

    /// <summary>Delivers the pending events. Those of ticks up to <c>verifiedTick</c> have really happened, later ones are predicted.</summary>
    public void Deliver(Game game, int verifiedTick)
    {
        // Counts up in place of a `foreach`: a handler may end the session, which empties the list.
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

    /// <summary>Forgets all events, delivered or pending. Called when the session continues from a frame that another machine has sent.</summary>
    public void Resynchronise()
    {
        while (_unsettled.TryDequeue(out var key)) Canceled?.Invoke(key.Tick, key.Id);
        _delivered.Clear();
        _pending.Clear();
    }

    /// <summary>Removes the pending events from index <c>first</c> on, without delivering them.</summary>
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
