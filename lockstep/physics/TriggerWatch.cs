using System.Numerics;
using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>Finds out what is within which trigger, compares that with the tick before, and signals the differences to systems. The frame holds the result, and
/// this class only temporary lists.</summary>
internal sealed unsafe class TriggerWatch(Frame frame)
{
    /// <summary>If there are as many contacts as this, only players can add more. Otherwise, a crowd on a pile of items could keep players from taking items or
    /// boarding the helicopter.</summary>
    private const int MostOfCrowd = FrameValidator.MostItems * 3 / 4;

    private readonly List<TriggerPair> _now = [];
    private readonly List<TriggerPair> _left = [];
    private readonly List<TriggerPair> _entered = [];
    private readonly List<EntityHandle> _triggers = [];

    /// <summary>All entities that can set off triggers. They are few among all entities, so they are collected once in each tick, and each trigger searches
    /// only them.</summary>
    private readonly BroadPhaseStrips _guests = new();

    /// <summary>The entity index of each object in <c>_guests</c>.</summary>
    private readonly int[] _numbers = new int[Frame.MaxEntities];
    private readonly List<int> _near = [];

    /// <summary>Updates all contacts. Signals for leaving are raised before those for entering. Otherwise, a player who steps from one slow area into the next
    /// would lose the new one's effect.</summary>
    public void Step()
    {
        FindPairs();
        Compare(Known.Span);
        foreach (var pair in _left)
        {
            // Leaves out pairs that a handler has removed in the meantime, by destroying the trigger or the guest. If it has destroyed the guest, the guest's
            // leaving was signalled then.
            if (Forget(pair)) Raise(pair, isEnter: false);
        }

        foreach (var pair in _entered)
        {
            // If there is no room for the pair, it is tried again in each tick, and the guest enters as soon as there is room.
            if (IsUsable(pair) && TryRemember(pair)) Raise(pair, isEnter: true);
        }
    }

    /// <summary>Removes all contacts of an entity that is being destroyed. It leaves all triggers, which is signalled while it still has its components. For
    /// what is within its own trigger, nothing is signalled.</summary>
    public void End(EntityHandle entity)
    {
        // Starts from the beginning after each removal: the handlers may have destroyed other entities, whose pairs are gone as well.
        for (var i = 0; i < Known.Count; i++)
        {
            var pair = Known[i];
            if (pair.Trigger != entity && pair.Other != entity) continue;
            Known.RemoveAt(i);
            i = -1;
            if (pair.Other == entity) Raise(pair, isEnter: false);
        }
    }

    /// <summary>Counts the guest as being in the trigger, without a signal.</summary>
    public void Admit(EntityHandle trigger, EntityHandle guest)
    {
        TurnAway(trigger, guest);
        _ = TryRemember(PairOf(trigger, guest));
    }

    /// <summary>Forgets the guest, without a signal. If it is still there in the next step, it enters again.</summary>
    public void TurnAway(EntityHandle trigger, EntityHandle guest) => Forget(PairOf(trigger, guest));

    /// <summary>What counts as being within an entity's trigger, parts of the map included. Movements since the last <c>Step</c> aren't considered
    /// yet.</summary>
    public ReadOnlySpan<TriggerPair> GuestsOf(EntityHandle trigger)
    {
        var known = Known.Span;
        var first = 0;
        while (first < known.Length && known[first].Trigger.Index < trigger.Index) first++;
        var end = first;
        while (end < known.Length && known[end].Trigger == trigger) end++;
        return known[first..end];
    }

    /// <summary>Forgets the parts of the old map: those of the new one have other numbers.</summary>
    public void ForgetMap()
    {
        for (var i = Known.Count - 1; i >= 0; i--)
        {
            if (Known[i].StaticColliderIndex >= 0) Known.RemoveAt(i);
        }
    }

    private static TriggerPair PairOf(EntityHandle trigger, EntityHandle guest) =>
        new() { Trigger = trigger, Other = guest, StaticColliderIndex = -1 };

    private FrameList<TriggerPair> Known => frame.Heap.List(frame.State.Physics.Touching);

    private void FindPairs()
    {
        _now.Clear();
        var guests = new QueryFilter(Layers.TriggerGuests, QueryOptions.Solid);

        // Searches the map's own colliders only if some are on these layers, which hardly any map has.
        var parts = frame.StaticColliders?.Has(guests) == true ? new QueryFilter(Layers.TriggerGuests, QueryOptions.Statics) : default;
        Gather(guests);
        foreach (var trigger in _triggers)
            FindGuests(trigger, frame.Ref<PhysicsCollider3D>(trigger).Shape, frame.Ref<Transform3D>(trigger), guests, parts);
    }

    private void Gather(in QueryFilter guests)
    {
        _triggers.Clear();
        _guests.Clear();
        for (var word = 0; word < frame.WordsWithEntities; word++)
        {
            var colliders = frame.PageAt<PhysicsCollider3D>(word);
            var transforms = frame.PageAt<Transform3D>(word);
            for (var left = frame.OwnersAt<PhysicsCollider3D>(word) & frame.OwnersAt<Transform3D>(word); left != 0; left &= left - 1)
            {
                var place = BitOperations.TrailingZeroCount(left);
                ref readonly var collider = ref colliders[place];
                if (guests.Wants(collider))
                {
                    _numbers[_guests.Count] = (word * 64) + place;
                    _guests.Add(transforms[place].Position, BroadPhaseCast.ReachOf(collider.Shape));
                }
                else if (collider.IsTrigger && collider.Enabled && collider.Layer != Layers.Projectiles)
                {
                    _triggers.Add(frame.EntityAt((word * 64) + place));
                }
            }
        }
    }

    private void FindGuests(EntityHandle trigger, in Shape3D shape, in Transform3D transform, in QueryFilter guests, in QueryFilter parts)
    {
        // Searches roughly first. Most triggers have nothing near them, and only for the others is the exact shape needed.
        var reach = BroadPhaseCast.ReachOf(shape);
        _near.Clear();
        for (var word = 0; word * 64 < _guests.Count; word++)
        {
            for (var near = _guests.Near(transform.Position, reach, word); near != 0; near &= near - 1)
                _near.Add(_numbers[(word * 64) + BitOperations.TrailingZeroCount(near)]);
        }

        if (parts.OfMap != 0) _near.AddRange(frame.Colliders.Find(transform.Position, transform.Position, Fixed.FromRaw(reach), parts));
        if (_near.Count == 0) return;

        var area = new PlacedShape(shape, transform);
        if (area.IsEmpty) return;
        var course = new BroadPhaseCast(area.Centre, Fixed.Max(area.Reach.X, area.Reach.Z));
        var first = _now.Count;
        foreach (var number in _near)
        {
            if (!frame.Physics.TryPlace(number, guests, course, out var guest) || !area.Touches(guest)) continue;
            _now.Add(new TriggerPair
            {
                Trigger = trigger,
                Other = frame.EntityAt(number),
                StaticColliderIndex = Math.Max(-1, number - Frame.MaxEntities),
            });
        }

        // Sorts the pairs, since parts of the map aren't found in the right order.
        CollectionsMarshal.AsSpan(_now)[first..].Sort(static (a, b) => a.Order.CompareTo(b.Order));
    }

    /// <summary>Finds the pairs that are only in the old list or only in the new one. Both lists are sorted, so it goes through them once, side by
    /// side.</summary>
    private void Compare(ReadOnlySpan<TriggerPair> before)
    {
        _left.Clear();
        _entered.Clear();
        var (old, now) = (0, 0);
        while (old < before.Length || now < _now.Count)
        {
            var difference = old == before.Length ? 1 : now == _now.Count ? -1 : before[old].Order.CompareTo(_now[now].Order);
            if (difference == 0 && before[old].Trigger == _now[now].Trigger && before[old].Other == _now[now].Other)
            {
                old++;
                now++;
                continue;
            }

            if (difference <= 0) _left.Add(before[old++]);
            if (difference >= 0) _entered.Add(_now[now++]);
        }
    }

    /// <summary>Whether a contact still counts: earlier handlers of the same tick may have destroyed or disabled the trigger or the guest.</summary>
    private bool IsUsable(in TriggerPair pair)
    {
        if (!frame.TryGet<PhysicsCollider3D>(pair.Trigger, out var trigger) || !trigger.Enabled || !trigger.IsTrigger) return false;
        if (pair.StaticColliderIndex >= 0) return true;
        return frame.TryGet<PhysicsCollider3D>(pair.Other, out var guest) && guest.Enabled && !guest.IsTrigger;
    }

    private bool TryRemember(in TriggerPair pair)
    {
        ref var list = ref frame.State.Physics.Touching;
        if (list.IsNone) list = frame.Heap.Allocate<TriggerPair>(32);
        var place = Known.Count;
        var most = IsPlayer(pair.Other) ? FrameValidator.MostItems : MostOfCrowd;
        if (place >= most) return false;
        while (place > 0 && Known[place - 1].Order > pair.Order) place--;
        Known.Insert(place, pair);
        return true;
    }

    private bool IsPlayer(EntityHandle guest) =>
        frame.TryGet<PhysicsCollider3D>(guest, out var collider) && collider.Layer == Layers.Players;

    private bool Forget(in TriggerPair pair)
    {
        for (var i = 0; i < Known.Count; i++)
        {
            if (Known[i].Order != pair.Order || Known[i].Trigger != pair.Trigger || Known[i].Other != pair.Other) continue;
            Known.RemoveAt(i);
            return true;
        }

        return false;
    }

    private void Raise(in TriggerPair pair, bool isEnter)
    {
        var contact = new TriggerContact { Entity = pair.Trigger, Other = pair.Other };
        if (isEnter)
        {
            foreach (var system in frame.Handlers<ISignalOnTriggerEnter3D>())
            {
                if (IsThere(pair) && frame.IsEnabled(system)) system.OnTriggerEnter3D(frame, contact);
            }
        }
        else
        {
            foreach (var system in frame.Handlers<ISignalOnTriggerExit3D>())
            {
                if (IsThere(pair) && frame.IsEnabled(system)) system.OnTriggerExit3D(frame, contact);
            }
        }
    }

    private bool IsThere(in TriggerPair pair) => frame.Exists(pair.Trigger) && (pair.StaticColliderIndex >= 0 || frame.Exists(pair.Other));
}
