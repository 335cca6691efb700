using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>Queries for colliders. They use the present components: an entity that has moved earlier in the same tick is found at its new place.</summary>
public readonly unsafe struct Physics
{
    private readonly Frame _frame;

    internal Physics(Frame frame) => _frame = frame;

    /// <summary>Finds the first collider on a line. Colliders that contain the start are left out, so that a character doesn't shoot himself.</summary>
    public bool LineCast(FixedVector3 start, FixedVector3 end, LayerMask mask, QueryOptions options, out PhysicsHit nearest)
    {
        var line = new CastRay(start, end - start);
        var course = new BroadPhaseCast(line, 0);
        var filter = new QueryFilter(mask, options);
        var reached = line.Length + 1;
        var met = -1;
        Unsafe.SkipInit(out PlacedShape hitShape);
        foreach (var number in _frame.Colliders.Find(start, line.PointAt(line.Length), 0, filter))
        {
            if (!TryPlace(number, filter, course, out var shape)) continue;
            var distance = shape.Enter(line, 0);
            if (distance < 0 || distance > reached) continue;

            // If two colliders are equally far away, the one with the lower number counts.
            if (distance == reached && number > met) continue;
            reached = distance;
            met = number;
            hitShape = shape;
        }

        nearest = PhysicsHit.None;
        if (reached > line.Length) return false;
        nearest = HitOn(met, hitShape.SurfaceNear(line.PointAt(reached)), PartOf(reached, line.Length));
        return true;
    }

    /// <summary>All colliders that a sphere touches on its way. One that it touches from the start counts at distance 0.</summary>
    public HitList SphereCastAll(
        FixedVector3 start, Fixed radius, FixedVector3 direction, Fixed distance, LayerMask mask, QueryOptions options)
    {
        var hits = _frame.Hits.Begin(_frame.Number);
        if (distance <= 0) return hits.Finish();

        var line = new CastRay(start, direction, distance);
        var course = new BroadPhaseCast(line, radius);
        var filter = new QueryFilter(mask, options);
        foreach (var number in _frame.Colliders.Find(start, line.PointAt(line.Length), radius, filter))
        {
            if (!TryPlace(number, filter, course, out var shape)) continue;
            var met = shape.Enter(line, radius);
            if (met == PlacedShape.Missed) continue;
            met = Math.Max(met, 0);
            hits.Add(HitOn(number, shape.SurfaceNear(line.PointAt(met)), PartOf(met, line.Length)), met, number);
        }

        return hits.Finish();
    }

    /// <summary>All colliders that touch a sphere, by the distance of their nearest point from its centre.</summary>
    public HitList OverlapSphere(FixedVector3 centre, Fixed radius, LayerMask mask, QueryOptions options)
    {
        var hits = _frame.Hits.Begin(_frame.Number);
        if (radius <= 0) return hits.Finish();

        var course = new BroadPhaseCast(centre, radius);
        var filter = new QueryFilter(mask, options);
        foreach (var number in _frame.Colliders.Find(centre, centre, radius, filter))
        {
            if (!TryPlace(number, filter, course, out var shape)) continue;
            var surface = shape.SurfaceNear(centre);
            if (surface.Distance <= radius) hits.Add(HitOn(number, surface, 0), Math.Max(surface.Distance.Raw, 0), number);
        }

        return hits.Finish();
    }

    /// <summary>All colliders that touch a turned box, by the distance of their nearest point from its centre.</summary>
    public HitList OverlapBox(FixedVector3 centre, FixedQuaternion rotation, FixedVector3 halfExtents, LayerMask mask, QueryOptions options)
    {
        var hits = _frame.Hits.Begin(_frame.Number);
        var box = new PlacedShape(
            new Shape3D { Type = ColliderShape.Box, Extents = halfExtents }, new Transform3D { Position = centre, Rotation = rotation });
        if (box.IsEmpty) return hits.Finish();

        var reach = Fixed.Max(box.Reach.X, box.Reach.Z);
        var course = new BroadPhaseCast(centre, reach);
        var filter = new QueryFilter(mask, options);
        foreach (var number in _frame.Colliders.Find(centre, centre, reach, filter))
        {
            if (!TryPlace(number, filter, course, out var shape) || !box.Touches(shape)) continue;
            var surface = shape.SurfaceNear(centre);
            hits.Add(HitOn(number, surface, 0), Math.Max(surface.Distance.Raw, 0), number);
        }

        return hits.Finish();
    }

    /// <summary>The entities and parts of the map that count as being within an entity's trigger. Movements since the start of the present tick aren't
    /// considered yet. The result is valid until the contacts of any trigger change.</summary>
    public ReadOnlySpan<TriggerPair> GuestsOf(EntityHandle trigger) => _frame.Triggers.GuestsOf(trigger);

    /// <summary>Notes that an entity is within a trigger, without raising the signal for entering. When the entity leaves, that is signalled as
    /// usual.</summary>
    public void Admit(EntityHandle trigger, EntityHandle guest) => _frame.Triggers.Admit(trigger, guest);

    /// <summary>Notes that an entity isn't within a trigger, without raising the signal for leaving. If it is still there in the next tick, it is signalled as
    /// entering again.</summary>
    public void TurnAway(EntityHandle trigger, EntityHandle guest) => _frame.Triggers.TurnAway(trigger, guest);

    /// <summary>Switches a collider of the map on or off, until the map changes. <c>index</c>: its place in <c>MapAsset.StaticColliders</c>. Unknown ones are
    /// ignored.</summary>
    public void SetStaticEnabled(int index, bool enabled)
    {
        if (_frame.StaticColliders is not { } map || (uint)index >= (uint)map.All.Length || IsOn(map, index) == enabled) return;

        ref var switched = ref _frame.State.Physics.Switched;
        if (switched.IsNone) switched = _frame.Heap.Allocate<ulong>(map.InitiallyOff.Length);
        var words = _frame.Heap.List(switched);
        while (words.Count < map.InitiallyOff.Length) words.Add(0);
        words[index >> 6] ^= 1UL << index;
    }

    /// <summary>Called when the map has changed. All colliders of the new map are on or off as its designer has set them.</summary>
    internal void ForgetMap()
    {
        _frame.Heap.List(_frame.State.Physics.Switched).Clear();
        _frame.Triggers.ForgetMap();
    }

    private bool IsOn(StaticColliders map, int index)
    {
        var off = map.InitiallyOff[index >> 6];
        var switched = _frame.State.Physics.Switched;
        if (!switched.IsNone && _frame.Heap.List(switched).Span is { Length: > 0 } words) off ^= words[index >> 6];
        return (off & (1UL << index)) == 0;
    }

    /// <summary>Gives the present shape and place of a collider that the quick search has found. False: the collider is switched off or has no size, or the
    /// query doesn't ask for it or doesn't come near it.</summary>
    internal bool TryPlace(int number, in QueryFilter filter, in BroadPhaseCast course, out PlacedShape shape)
    {
        Unsafe.SkipInit(out shape);
        if (number >= Frame.MaxEntities)
        {
            var map = _frame.StaticColliders!;
            var part = number - Frame.MaxEntities;
            if (!course.Passes(map.Shapes[part]) || !IsOn(map, part)) return false;
            shape = map.Shapes[part];
            return true;
        }

        ref readonly var collider = ref ColliderOf(number);
        ref readonly var transform = ref _frame.PageAt<Transform3D>(number >> 6)[number & 63];
        if (!filter.Wants(collider) || !course.Passes(transform.Position, BroadPhaseCast.ReachOf(collider.Shape))) return false;
        shape = new PlacedShape(collider.Shape, transform);
        return !shape.IsEmpty;
    }

    internal ref readonly PhysicsCollider3D ColliderOf(int entity) => ref _frame.PageAt<PhysicsCollider3D>(entity >> 6)[entity & 63];

    private PhysicsHit HitOn(int number, in Surface surface, Fixed castDistance)
    {
        var part = number - Frame.MaxEntities;
        var normal = surface.Normal.ToVector();

        // Makes a normal exactly vertical if it almost is: rules compare it with the exact value to see whether the ground is level.
        const long almostUp = 65530;
        return new()
        {
            Entity = _frame.EntityAt(number),
            StaticColliderIndex = part >= 0 ? part : -1,
            IsTrigger = part >= 0 ? _frame.StaticColliders!.All[part].IsTrigger : ColliderOf(number).IsTrigger,
            Point = surface.Point,
            Normal = normal.Y.Raw >= almostUp ? FixedVector3.Up : normal,
            CastDistanceNormalized = castDistance,
        };
    }

    private static Fixed PartOf(long distance, long whole) => whole == 0 ? 0 : Fixed.FromRaw((distance << Fixed.FractionBits) / whole);
}
