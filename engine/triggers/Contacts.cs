namespace Draskel.Engine;

/// <summary>Tells nodes which others they have begun to touch, and which they no longer touch. Nodes that have parted are told before those that have
/// met.</summary>
internal static class Contacts
{
    private static readonly List<Collider> Movers = [], Others = [];
    private static readonly List<Contact> Current = [], Ended = [];

    // The colliders that have met in this step. Their nodes are told after the search, since their hooks may change everything.
    private static readonly List<(Collider One, Collider Other)> Met = [];

    public static void Add(Collider collider) => Others.Add(collider);

    public static void Remove(Collider collider)
    {
        if (!Others.Remove(collider)) Movers.Remove(collider);
        for (var i = Current.Count - 1; i >= 0; i--)
            if (Current[i].Has(collider)) End(i);
    }

    public static void Step()
    {
        Sort();
        for (var i = Current.Count - 1; i >= 0; i--)
            if (!Current[i].IsStillOn) End(i);
        TellLeft();

        for (var i = 0; i < Movers.Count; i++)
        {
            foreach (var other in Others) Meet(Movers[i], other);
            for (var j = i + 1; j < Movers.Count; j++) Meet(Movers[i], Movers[j]);
        }
        foreach (var (one, other) in Met)
        {
            // A hook that has run since the search may have removed one of the two colliders. Or other colliders of the same nodes have met already.
            if (!IsThere(one) || !IsThere(other) || Find(one.Node, other.Node)) continue;
            var contact = new Contact(one, other);
            Current.Add(contact);
            contact.TellEntered();
        }
        Met.Clear();
    }

    /// <summary>Tells the nodes whose contacts have ended since the last call, for instance because something was switched off or destroyed.</summary>
    public static void TellLeft()
    {
        for (var i = 0; i < Ended.Count; i++)
        {
            if (Ended[i].Waits) continue;
            var contact = Ended[i];
            Ended.RemoveAt(i--);
            contact.TellLeft();
        }
    }

    /// <summary>Decides again which colliders are movers, as tags may change at any time. Then computes where the colliders are.</summary>
    private static void Sort()
    {
        Move(Movers, Others, isMover: false);
        Move(Others, Movers, isMover: true);
        foreach (var collider in Movers) collider.Place();
        if (Movers.Count == 0) return;
        foreach (var collider in Others) collider.Place();
    }

    private static void Move(List<Collider> from, List<Collider> to, bool isMover)
    {
        for (var i = 0; i < from.Count; i++)
        {
            if (from[i].Node.Tag == Collider.Mover != isMover) continue;
            to.Add(from[i]);
            from.RemoveAt(i--);
        }
    }

    private static void Meet(Collider one, Collider other)
    {
        if (!one.Trigger && !other.Trigger) return;
        if (one.Node == other.Node || !one.Placed.Touches(other.Placed)) return;
        if (Find(one.Node, other.Node) || one.Node.IsBelow(other.Node) || other.Node.IsBelow(one.Node)) return;
        Met.Add((one, other));
    }

    private static bool IsThere(Collider collider) => collider.IsOn && !collider.IsDead;

    private static bool Find(Node one, Node other)
    {
        foreach (var contact in Current)
            if (contact.IsBetween(one, other)) return true;
        return false;
    }

    private static void End(int place)
    {
        var contact = Current[place];
        Current.RemoveAt(place);
        contact.End();
        Ended.Add(contact);
    }
}
