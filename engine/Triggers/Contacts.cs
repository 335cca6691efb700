namespace Draskel.Engine;

/// <summary>Tells nodes which others they have begun to touch, and which they no longer touch. Nodes that have parted are told before those that have
/// met.</summary>
static class Contacts
{
    static readonly List<Collider> movers = [], others = [];
    static readonly List<Contact> contacts = [], ended = [];

    // The colliders that have met in this step. Their nodes are told after the search, since their hooks may change everything.
    static readonly List<(Collider One, Collider Other)> met = [];

    public static void Add(Collider collider) => others.Add(collider);

    public static void Remove(Collider collider)
    {
        if (!others.Remove(collider)) movers.Remove(collider);
        for (var i = contacts.Count - 1; i >= 0; i--)
            if (contacts[i].Has(collider)) End(i);
    }

    public static void Step()
    {
        Sort();
        for (var i = contacts.Count - 1; i >= 0; i--)
            if (!contacts[i].IsStillOn) End(i);
        TellLeft();

        for (var i = 0; i < movers.Count; i++)
        {
            foreach (var other in others) Meet(movers[i], other);
            for (var j = i + 1; j < movers.Count; j++) Meet(movers[i], movers[j]);
        }
        foreach (var (one, other) in met)
        {
            // A hook that has run since the search may have removed one of the two colliders. Or other colliders of the same nodes have met already.
            if (!IsThere(one) || !IsThere(other) || Find(one.Node, other.Node)) continue;
            var contact = new Contact(one, other);
            contacts.Add(contact);
            contact.TellEntered();
        }
        met.Clear();
    }

    /// <summary>Tells the nodes whose contacts have ended since the last call, for instance because something was switched off or destroyed.</summary>
    public static void TellLeft()
    {
        for (var i = 0; i < ended.Count; i++)
        {
            if (ended[i].Waits) continue;
            var contact = ended[i];
            ended.RemoveAt(i--);
            contact.TellLeft();
        }
    }

    /// <summary>Decides again which colliders are movers, as tags may change at any time. Then computes where the colliders are.</summary>
    static void Sort()
    {
        Move(movers, others, isMover: false);
        Move(others, movers, isMover: true);
        foreach (var collider in movers) collider.Place();
        if (movers.Count == 0) return;
        foreach (var collider in others) collider.Place();
    }

    static void Move(List<Collider> from, List<Collider> to, bool isMover)
    {
        for (var i = 0; i < from.Count; i++)
        {
            if (from[i].Node.Tag == Collider.Mover != isMover) continue;
            to.Add(from[i]);
            from.RemoveAt(i--);
        }
    }

    static void Meet(Collider one, Collider other)
    {
        if (!one.Trigger && !other.Trigger) return;
        if (one.Node == other.Node || !one.Placed.Touches(other.Placed)) return;
        if (Find(one.Node, other.Node) || one.Node.IsBelow(other.Node) || other.Node.IsBelow(one.Node)) return;
        met.Add((one, other));
    }

    static bool IsThere(Collider collider) => collider.IsOn && !collider.IsDead;

    static bool Find(Node one, Node other)
    {
        foreach (var contact in contacts)
            if (contact.IsBetween(one, other)) return true;
        return false;
    }

    static void End(int place)
    {
        var contact = contacts[place];
        contacts.RemoveAt(place);
        contact.End();
        ended.Add(contact);
    }
}
