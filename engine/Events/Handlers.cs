namespace Draskel.Engine;

/// <summary>The handlers of one notice. Each time it is raised, a round calls the handlers that exist at its start. This allocates nothing.</summary>
sealed class Handlers<T> where T : Delegate
{
    readonly record struct Entry(object? Owner, T Handler, int Order);

    List<Entry> entries = [];
    int rounds;
    bool sawDead;

    /// <summary>Handlers with a lower <c>order</c> are called first. Handlers with the same order are called in the order in which they were added.</summary>
    public void Add(object? owner, T handler, int order = 0)
    {
        // Removes the handlers of destroyed owners. Otherwise, a notice that is never raised would keep every view of every raid in memory.
        if (entries.Count == entries.Capacity && rounds == 0) DropDead();
        var place = entries.Count;
        while (place > 0 && entries[place - 1].Order > order) place--;
        if (place < entries.Count) KeepForOpenRounds();
        entries.Insert(place, new(owner, handler, order));
    }

    /// <summary>Removes the newest entry of this handler.</summary>
    public void Remove(T handler)
    {
        for (var i = entries.Count - 1; i >= 0; i--)
        {
            if (!entries[i].Handler.Equals(handler)) continue;
            KeepForOpenRounds();
            entries.RemoveAt(i);
            return;
        }
    }

    public void RemoveAll(object owner)
    {
        KeepForOpenRounds();
        for (var i = entries.Count - 1; i >= 0; i--)
            if (ReferenceEquals(entries[i].Owner, owner)) entries.RemoveAt(i);
    }

    public void Clear() => entries = [];

    public Round Start()
    {
        rounds++;
        return new(this);
    }

    /// <summary>Copies the list before a change if a round is still reading it. Adding at the end of the list needs no copy.</summary>
    void KeepForOpenRounds()
    {
        if (rounds > 0) entries = [.. entries];
    }

    void End()
    {
        if (--rounds == 0 && sawDead) DropDead();
    }

    void DropDead()
    {
        entries.RemoveAll(static entry => entry.Owner != null && !entry.Owner.Alive());
        sawDead = false;
    }

    public struct Round(Handlers<T> handlers)
    {
        readonly List<Entry> entries = handlers.entries;
        readonly int count = handlers.entries.Count;
        int next;

        /// <summary>Finds the next handler whose owner is alive. False: there is none, and the round has ended.</summary>
        public bool Next(out T handler)
        {
            while (next < count)
            {
                var entry = entries[next++];
                handler = entry.Handler;
                if (entry.Owner == null || entry.Owner.Alive()) return true;
                handlers.sawDead = true;
            }
            handler = null!;
            handlers.End();
            return false;
        }

        /// <summary>Logs what the last handler threw. The other handlers are still called.</summary>
        public readonly void Blame(Exception e) => Log.Exception(e, entries[next - 1].Owner switch
        {
            Node node => node,
            Component component => component.Node,
            Component.EnabledSubscriptions stay => stay.Node,
            _ => null,
        });
    }
}
