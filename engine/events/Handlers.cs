namespace Draskel.Engine;

/// <summary>The handlers of one notice. Each time it is raised, a round calls the handlers that exist at its start. This allocates nothing.</summary>
internal sealed class Handlers<T> where T : Delegate
{
    private readonly record struct Entry(object? Owner, T Handler, int Order);

    private List<Entry> _entries = [];
    private int _rounds;
    private bool _sawDead;

    /// <summary>Handlers with a lower <c>order</c> are called first. Handlers with the same order are called in the order in which they were added.</summary>
    public void Add(object? owner, T handler, int order = 0)
    {
        // Removes the handlers of destroyed owners. Otherwise, a notice that is never raised would keep every view of every raid in memory.
        if (_entries.Count == _entries.Capacity && _rounds == 0) DropDead();
        var place = _entries.Count;
        while (place > 0 && _entries[place - 1].Order > order) place--;
        if (place < _entries.Count) KeepForOpenRounds();
        _entries.Insert(place, new(owner, handler, order));
    }

    /// <summary>Removes the newest entry of this handler.</summary>
    public void Remove(T handler)
    {
        for (var i = _entries.Count - 1; i >= 0; i--)
        {
            if (!_entries[i].Handler.Equals(handler)) continue;
            KeepForOpenRounds();
            _entries.RemoveAt(i);
            return;
        }
    }

    public void RemoveAll(object owner)
    {
        KeepForOpenRounds();
        for (var i = _entries.Count - 1; i >= 0; i--)
            if (ReferenceEquals(_entries[i].Owner, owner)) _entries.RemoveAt(i);
    }

    public void Clear() => _entries = [];

    public Round Start()
    {
        _rounds++;
        return new(this);
    }

    /// <summary>Copies the list before a change if a round is still reading it. Adding at the end of the list needs no copy.</summary>
    private void KeepForOpenRounds()
    {
        if (_rounds > 0) _entries = [.. _entries];
    }

    private void End()
    {
        if (--_rounds == 0 && _sawDead) DropDead();
    }

    private void DropDead()
    {
        _entries.RemoveAll(static entry => entry.Owner != null && !entry.Owner.Alive());
        _sawDead = false;
    }

    public struct Round(Handlers<T> handlers)
    {
        private readonly List<Entry> _entries = handlers._entries;
        private readonly int _count = handlers._entries.Count;
        private int _next;

        /// <summary>Finds the next handler whose owner is alive. False: there is none, and the round has ended.</summary>
        public bool Next(out T handler)
        {
            while (_next < _count)
            {
                var entry = _entries[_next++];
                handler = entry.Handler;
                if (entry.Owner == null || entry.Owner.Alive()) return true;
                handlers._sawDead = true;
            }
            handler = null!;
            handlers.End();
            return false;
        }

        /// <summary>Logs what the last handler threw. The other handlers are still called.</summary>
        public readonly void Blame(Exception e) => Log.Exception(e, _entries[_next - 1].Owner switch
        {
            Node node => node,
            Component component => component.Node,
            Component.EnabledSubscriptions stay => stay.Node,
            _ => null,
        });
    }
}
