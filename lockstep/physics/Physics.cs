namespace Draskel.Lockstep;

/// Questions about where things are. They read the live components: whoever moved or came earlier in the tick is found where it is now.
public readonly unsafe struct Physics
{
    private readonly Frame _frame;

    internal Physics(Frame frame) => _frame = frame;

    /// The first collider on the way. Those that the line starts in are passed over: nobody shoots himself.
    public bool LineCast(FixedVector3 start, FixedVector3 end, LayerMask mask, QueryOptions options, out PhysicsHit nearest)
    {
        var line = new CastLine(start, end - start);
        var filter = new QueryFilter(mask, options);
        var reached = line.Length + 1;
        PlacedShape hitShape = default;
        nearest = PhysicsHit.None;

        var course = new Course(line, 0);
        foreach (var index in _frame.Colliders.Find(start, line.PointAt(line.Length), 0, filter))
        {
            if (!TryPlace(index, filter, course, out var shape)) continue;
            var distance = shape.Enter(line, 0);
            if (distance < 0 || distance >= reached) continue;
            (reached, hitShape, nearest) = (distance, shape, HitOn(index));
        }

        if (filter.Statics && _frame.MapAsset?.Grid is { } grid)
        {
            var walk = grid.Along(line, 0);
            walk.StopAt(reached);
            while (walk.MoveNext())
            {
                foreach (ref readonly var part in walk.Current)
                {
                    if (!filter.Wants(part) || !grid.IsPassed(part.Index, course)) continue;
                    var distance = grid.Shapes[part.Index].Enter(line, 0);
                    if (distance < 0 || distance > reached) continue;

                    // Large parts are met in many cells, and cells come in another order than the parts.
                    if (distance == reached && (nearest.StaticColliderIndex < 0 || part.Index >= nearest.StaticColliderIndex)) continue;
                    if (!IsOn(grid, part.Index)) continue;

                    reached = distance;
                    nearest.Entity = default;
                    nearest.StaticColliderIndex = part.Index;
                    nearest.IsTrigger = part.IsTrigger;
                    walk.StopAt(distance);
                }
            }

            if (nearest.IsStatic) hitShape = grid.Shapes[nearest.StaticColliderIndex];
        }

        if (reached > line.Length) return false;
        Complete(ref nearest, hitShape.SurfaceNear(line.PointAt(reached)));
        nearest.CastDistanceNormalized = PartOf(reached, line.Length);
        return true;
    }

    /// All colliders that a sphere touches on its way. One that it touches from the start counts at distance 0.
    public HitList SphereCastAll(FixedVector3 start, Fixed radius, FixedVector3 direction, Fixed distance, LayerMask mask, QueryOptions options)
    {
        var hits = Begin(out var grid);
        if (distance <= 0) return hits.Finish();

        var line = new CastLine(start, direction, distance);
        var filter = new QueryFilter(mask, options);
        var course = new Course(line, radius);
        foreach (var index in _frame.Colliders.Find(start, line.PointAt(line.Length), radius, filter))
        {
            if (TryPlace(index, filter, course, out var shape)) AddMet(hits, shape, line, radius, HitOn(index));
        }

        if (filter.Statics && grid != null)
        {
            var walk = grid.Along(line, radius);
            while (walk.MoveNext())
            {
                foreach (ref readonly var part in walk.Current)
                {
                    if (filter.Wants(part) && grid.IsPassed(part.Index, course) && hits.IsFirstSight(part.Index) && IsOn(grid, part.Index))
                        AddMet(hits, grid.Shapes[part.Index], line, radius, HitOn(part));
                }
            }
        }

        return hits.Finish();
    }

    /// All colliders within a sphere, by the distance of their nearest point.
    public HitList OverlapSphere(FixedVector3 centre, Fixed radius, LayerMask mask, QueryOptions options)
    {
        var hits = Begin(out var grid);
        if (radius <= 0) return hits.Finish();

        var filter = new QueryFilter(mask, options);
        var course = new Course(new CastLine(centre, default, 0), radius);
        foreach (var index in _frame.Colliders.Find(centre, centre, radius, filter))
        {
            if (TryPlace(index, filter, course, out var shape)) AddNear(hits, shape, centre, radius, HitOn(index));
        }

        if (filter.Statics && grid != null)
        {
            var walk = grid.Around(centre, radius);
            while (walk.MoveNext())
            {
                foreach (ref readonly var part in walk.Current)
                {
                    if (filter.Wants(part) && grid.IsPassed(part.Index, course) && hits.IsFirstSight(part.Index) && IsOn(grid, part.Index))
                        AddNear(hits, grid.Shapes[part.Index], centre, radius, HitOn(part));
                }
            }
        }

        return hits.Finish();
    }

    /// All colliders that touch a turned box, by the distance of their nearest point from its centre.
    public HitList OverlapBox(FixedVector3 centre, FixedQuaternion rotation, FixedVector3 halfExtents, LayerMask mask, QueryOptions options)
    {
        var hits = Begin(out var grid);
        var box = new PlacedShape(
            new Shape3D { Type = ShapeType.Box, Extents = halfExtents }, new Transform3D { Position = centre, Rotation = rotation });
        if (box.IsEmpty) return hits.Finish();

        var filter = new QueryFilter(mask, options);
        var reach = Fixed.Max(box.Reach.X, box.Reach.Z);
        var course = new Course(new CastLine(centre, default, 0), reach);
        foreach (var index in _frame.Colliders.Find(centre, centre, Fixed.Max(reach, box.Reach.Y), filter))
        {
            if (TryPlace(index, filter, course, out var shape) && box.BoxTouches(shape))
                AddNear(hits, shape, centre, Fixed.MaxValue, HitOn(index));
        }

        if (filter.Statics && grid != null)
        {
            var walk = grid.Around(centre, reach);
            while (walk.MoveNext())
            {
                foreach (ref readonly var part in walk.Current)
                {
                    if (filter.Wants(part) && grid.IsPassed(part.Index, course) && hits.IsFirstSight(part.Index) && IsOn(grid, part.Index) && box.BoxTouches(grid.Shapes[part.Index]))
                        AddNear(hits, grid.Shapes[part.Index], centre, Fixed.MaxValue, HitOn(part));
                }
            }
        }

        return hits.Finish();
    }

    /// Whether a part of the map is there for queries. Unknown numbers are off.
    public bool IsStaticEnabled(int index) =>
        _frame.MapAsset?.Grid is { } grid && (uint)index < (uint)grid.Colliders.Length && IsOn(grid, index);

    /// Switches a part of the map on or off until the map changes. Unknown numbers are ignored.
    public void SetStaticEnabled(int index, bool enabled)
    {
        if (_frame.MapAsset?.Grid is not { } grid || (uint)index >= (uint)grid.Colliders.Length || IsOn(grid, index) == enabled) return;

        ref var switched = ref _frame.State.Physics.Switched;
        if (switched.IsNone) switched = _frame.Heap.Allocate<ulong>(grid.InitiallyOff.Length);
        var words = _frame.Heap.List(switched);
        while (words.Count < grid.InitiallyOff.Length) words.Add(0);
        words[index >> 6] ^= 1UL << index;
    }

    /// The map has changed: all its parts are as it begins.
    internal void ForgetMap()
    {
        _frame.Heap.List(_frame.State.Physics.Switched).Clear();
        _frame.Triggers.ForgetMap();
    }

    internal bool IsOn(StaticGrid grid, int index)
    {
        var off = grid.InitiallyOff[index >> 6];
        var switched = _frame.State.Physics.Switched;
        if (!switched.IsNone && _frame.Heap.List(switched).Span is { Length: > 0 } words) off ^= words[index >> 6];
        return (off & (1UL << index)) == 0;
    }

    internal HitCollector Begin(out StaticGrid? grid)
    {
        grid = _frame.MapAsset?.Grid;
        _frame.Hits.Begin(_frame.Number, grid?.Colliders.Length ?? 0);
        return _frame.Hits;
    }

    /// The entity's collider where it is now, unless the query doesn't want it or passes it by.
    internal bool TryPlace(int entity, in QueryFilter filter, in Course course, out PlacedShape shape)
    {
        ref readonly var collider = ref _frame.PageAt<PhysicsCollider3D>(entity >> 6)[entity & 63];
        ref readonly var transform = ref _frame.PageAt<Transform3D>(entity >> 6)[entity & 63];
        shape = default;
        if (!filter.Wants(collider) || !course.Passes(collider, transform)) return false;
        shape = new PlacedShape(collider.Shape, transform);
        return !shape.IsEmpty;
    }

    private PhysicsHit HitOn(int entity) => new()
    {
        Entity = _frame.EntityAt(entity), StaticColliderIndex = -1, IsTrigger = _frame.PageAt<PhysicsCollider3D>(entity >> 6)[entity & 63].IsTrigger,
    };

    private static PhysicsHit HitOn(in StaticGrid.Entry part) => new() { StaticColliderIndex = part.Index, IsTrigger = part.IsTrigger };

    private static void AddMet(HitCollector hits, in PlacedShape shape, in CastLine line, Fixed radius, PhysicsHit hit)
    {
        var distance = shape.Enter(line, radius);
        if (distance == PlacedShape.Missed) return;

        distance = Math.Max(distance, 0);
        Complete(ref hit, shape.SurfaceNear(line.PointAt(distance)));
        hit.CastDistanceNormalized = PartOf(distance, line.Length);
        hits.Add(hit, distance);
    }

    private static void AddNear(HitCollector hits, in PlacedShape shape, FixedVector3 centre, Fixed within, PhysicsHit hit)
    {
        var surface = shape.SurfaceNear(centre);
        if (surface.Distance > within) return;
        Complete(ref hit, surface);
        hits.Add(hit, Math.Max(surface.Distance.Raw, 0));
    }

    private static void Complete(ref PhysicsHit hit, in Surface surface)
    {
        hit.Point = surface.Point;
        hit.Normal = surface.Normal.ToVector();

        // Rules ask whether the ground is level, and mean exactly so.
        const long almostUp = 65530;
        if (hit.Normal.Y.Raw >= almostUp) hit.Normal = FixedVector3.Up;
    }

    private static Fixed PartOf(long distance, long whole) => whole == 0 ? 0 : Fixed.FromRaw((distance << Fixed.FractionBits) / whole);
}
