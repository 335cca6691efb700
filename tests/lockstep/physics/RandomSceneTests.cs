/*
 * Puts 150 static colliders and 150 entities at random places and asks the physics random
 * questions about them. For each enabled collider, `_all` has a `SlowShape` that computes
 * distances in doubles, and the tests compare every query with a plain pass over the colliders
 * that `Wanted` picks from that list. Cases too close to call are skipped, so each test also
 * counts its real comparisons and fails if there are too few. Scene and questions come from one
 * seeded generator, so a change in the order of draws changes everything after it.
 */
namespace Draskel.Lockstep.Tests;

/// <summary>Crowded random scenes: every query has to give the answer that trying all colliders one by one gives.</summary>
public sealed class RandomSceneTests : IDisposable
{
    /// <summary>If a query hits or misses a collider by less than this, rounding may decide.</summary>
    private const double Tolerance = 0.0005;

    private readonly Random _dice = new(5);
    private readonly Scene _scene;
    /// <summary>
    /// Just the colliders that are switched on. `Entity` is -1 for static colliders and `Static` is
    /// -1 for entities, so the two together identify a collider.
    /// </summary>
    private readonly List<(SlowShape Shape, int Entity, int Static, int Layer, bool IsTrigger)> _all = [];

    public RandomSceneTests()
    {
        var statics = Enumerable.Range(0, 150).Select(i => new StaticCollider
        {
            Type = _dice.Next(3) == 0 ? ColliderShape.Sphere : ColliderShape.Box,
            Position = Point(12), Rotation = Rotation(), Radius = Size(), Extents = new(Size(), Size(), Size() * 3),
            Layer = _dice.Next(4), IsTrigger = _dice.Next(8) == 0, Enabled = _dice.Next(10) > 0,
        }).ToArray();
        _scene = new Scene(statics);

        // Every 20th static collider is switched on or off, against what the map says.
        for (var i = 0; i < statics.Length; i++)
        {
            if (i % 20 == 0) _scene.Physics.SetStaticEnabled(i, !statics[i].Enabled);
            // Skips what is off in the end. Number 20, if the map has it enabled, was just
            // switched off and is left out; if the map has it disabled, it was switched on and is
            // kept.
            if (statics[i].Enabled == (i % 20 == 0)) continue;
            var shape = new Shape3D { Type = statics[i].Type, Radius = statics[i].Radius, Extents = statics[i].Extents };
            var slow = new SlowShape(shape, new Transform3D { Position = statics[i].Position, Rotation = statics[i].Rotation });
            _all.Add((slow, -1, i, statics[i].Layer, statics[i].IsTrigger));
        }

        for (var i = 0; i < 150; i++)
        {
            // Height and radius are drawn apart, so a capsule may be shorter than it is wide.
            var shape = new Shape3D
            {
                Type = (ColliderShape)_dice.Next(3), Radius = Size(), Height = Size() * 4,
                Extents = new(Size(), Size(), Size()), Offset = Point(1),
            };
            var transform = new Transform3D { Position = Point(12), Rotation = Rotation() };
            var layer = _dice.Next(4);
            var isTrigger = _dice.Next(4) == 0;
            var enabled = _dice.Next(10) > 0;
            var entity = _scene.Add(shape, transform.Position, layer, isTrigger, transform.Rotation);
            // Disabled entities stay in the scene without an entry in `_all`, so that queries have
            // something to pass over.
            if (enabled) _all.Add((new SlowShape(shape, transform), entity.Index, -1, layer, isTrigger));
            else _scene.Frame.Ref<PhysicsCollider3D>(entity).Enabled = false;

            // About half of the entities are already in the index of the physics when the queries come. The others have only just been created.
            if (i == 75) _scene.Step();
        }
    }

    public void Dispose() => _scene.Dispose();

    [Fact]
    public void Line_casts_find_the_nearest()
    {
        var found = 0;
        for (var i = 0; i < 1500; i++)
        {
            var (start, end) = (Point(12), Point(12));
            // Every tenth line is exactly vertical, which leaves two parts of its direction at
            // zero.
            if (i % 10 == 0) end = new(start.X, -end.Y, start.Z);
            var (mask, options) = Question();
            var from = Vec.Of(start);
            var way = Vec.Of(end) - from;
            // If the start is almost on a surface, rounding decides whether it is inside, so the
            // line is not used.
            if (Wanted(mask, options).Any(c => Math.Abs(c.Shape.DistanceTo(from)) < Tolerance)) continue;

            // Colliders that contain the start are skipped, as the query does.
            var all = Wanted(mask, options).Where(c => c.Shape.DistanceTo(from) > 0)
                .Select(c => (c.Entity, c.Static, Ways: Ways(c.Shape, from, way.Unit(), way.Length, 0))).ToArray();
            // Infinity stands for a line that surely hits nothing.
            var expected = all.Select(c => c.Ways.Surely).DefaultIfEmpty(double.PositiveInfinity).Min();
            // Some slightly larger shape would be hit clearly earlier than the expected one, or
            // hit at all where nothing is expected. The right answer is then open.
            if (all.Any(c => c.Ways.Perhaps < expected - 0.01)) continue;

            Assert.Equal(!double.IsInfinity(expected), _scene.Physics.LineCast(start, end, new(mask), options, out var hit));
            if (double.IsInfinity(expected)) continue;
            found++;
            // `Single` throws if the physics reports a collider that was not asked for, is
            // switched off or contains the start.
            var own = all.Single(c => c.Entity == (hit.IsStatic ? -1 : hit.Entity.Index) && c.Static == hit.StaticColliderIndex);
            // Of two colliders at almost the same distance either may win, so the one reported
            // need not be the nearest, but must be within 0.01 of it.
            Assert.Equal(expected, own.Ways.Surely, 0.01);
            Assert.Equal(own.Ways.Exactly, (Vec.Of(hit.Point) - from).Length, 0.002);
            Assert.Equal(own.Ways.Exactly / way.Length, hit.CastDistanceNormalized.ToDouble(), 0.001);
            // The normal faces against the line. The small margin is for lines that graze a
            // surface.
            Assert.True(Vec.Of(hit.Normal).Dot(way.Unit()) < 0.01);
        }

        // Without this the test would also pass if nearly all lines were skipped or hit nothing.
        Assert.InRange(found, 500, int.MaxValue);
    }

    [Fact]
    public void Sphere_casts_find_all_on_their_way()
    {
        var found = 0;
        for (var i = 0; i < 1500; i++)
        {
            var start = Point(12);
            // The direction has any length, since the way is given by `length` alone. The slow
            // side uses the unit vector for the same reason.
            var direction = Point(3);
            var length = 1 + Size() * 10;
            // Every fifth cast has radius 0, which is allowed here and acts as a line that reports
            // all hits.
            var radius = i % 5 == 0 ? 0 : Size();
            var (mask, options) = Question();
            var hits = _scene.Physics.SphereCastAll(start, radius, direction, length, new(mask), options);

            CheckOrder(hits, hit => hit.CastDistanceNormalized.ToDouble());
            foreach (var collider in Wanted(mask, options))
            {
                var ways = Ways(collider.Shape, Vec.Of(start), Vec.Of(direction).Unit(), length.ToDouble(), radius.ToDouble());
                // The shrunk and the grown shape disagree on whether there is a hit, so either
                // answer is right.
                if (double.IsInfinity(ways.Surely) != double.IsInfinity(ways.Perhaps)) continue;
                Assert.Equal(!double.IsInfinity(ways.Surely), IsFound(hits, collider, out var hit));
                if (double.IsInfinity(ways.Surely)) continue;
                // Counts pairs of a cast and a collider, so one cast may add several.
                found++;
                Assert.Equal(ways.Exactly / length.ToDouble(), hit.CastDistanceNormalized.ToDouble(), 0.001);
                CheckSurface(collider.Shape, hit);
            }
        }

        Assert.InRange(found, 500, int.MaxValue);
    }

    [Fact]
    public void Sphere_overlaps_find_all_within()
    {
        var found = 0;
        for (var i = 0; i < 1500; i++)
        {
            var centre = Point(12);
            var radius = Size() * 2;
            var (mask, options) = Question();
            var hits = _scene.Physics.OverlapSphere(centre, radius, new(mask), options);

            CheckOrder(hits, hit => DistanceOf(hit, centre));
            foreach (var collider in Wanted(mask, options))
            {
                var distance = collider.Shape.DistanceTo(Vec.Of(centre));
                // The distance is negative inside a shape. A collider whose surface is about one
                // radius away could fall on either side through rounding.
                if (Math.Abs(distance - radius.ToDouble()) < Tolerance) continue;
                Assert.Equal(distance < radius.ToDouble(), IsFound(hits, collider, out var hit));
                if (distance > radius.ToDouble()) continue;
                found++;
                // With the centre inside the shape, the hit's point is still the nearest one on
                // the surface, so the distance counts without its sign.
                Assert.Equal(Math.Abs(distance), (Vec.Of(hit.Point) - Vec.Of(centre)).Length, 0.001);
                CheckSurface(collider.Shape, hit);
            }
        }

        Assert.InRange(found, 500, int.MaxValue);
    }

    [Fact]
    public void Box_overlaps_find_all_that_touch()
    {
        var found = 0;
        for (var i = 0; i < 300; i++)
        {
            var place = new Transform3D { Position = Point(12), Rotation = Rotation() };
            var shape = Scene.Box(Size(), Size(), Size() * 3);
            var slow = new SlowShape(shape, place);
            var (mask, options) = Question();
            var hits = _scene.Physics.OverlapBox(place.Position, place.Rotation, shape.Extents, new(mask), options);

            CheckOrder(hits, hit => DistanceOf(hit, place.Position));
            foreach (var collider in Wanted(mask, options))
            {
                var gap = slow.GapTo(collider.Shape);
                // A gap of up to 1e-5 counts as touching and one of 0.01 or more as apart. What
                // lies between is left out.
                if (gap is > 1e-5 and < 0.01) continue;
                Assert.Equal(gap <= 1e-5, IsFound(hits, collider, out _));
                if (gap <= 1e-5) found++;
            }
        }

        Assert.InRange(found, 200, int.MaxValue);
    }

    /// <summary>How far it is to the shape, to a slightly smaller one, and to a slightly larger one. Where they differ much, rounding decides.</summary>
    private static (double Exactly, double Surely, double Perhaps) Ways(
        SlowShape shape, Vec start, Vec direction, double length, double grown) =>
        (shape.Enter(start, direction, length, grown), shape.Enter(start, direction, length - Tolerance, grown - Tolerance),
            shape.Enter(start, direction, length + Tolerance, grown + Tolerance));

    private static bool IsFound(
        HitList hits, (SlowShape Shape, int Entity, int Static, int Layer, bool IsTrigger) collider, out PhysicsHit found)
    {
        found = default;
        var count = 0;
        foreach (var hit in hits)
        {
            // Hits on entities all have the static index -1, so for them the entity's index has to
            // decide as well.
            if (hit.StaticColliderIndex != collider.Static || (!hit.IsStatic && hit.Entity.Index != collider.Entity)) continue;
            found = hit;
            count++;
        }

        // A collider may be reported once at most, however many of its sides are touched.
        Assert.InRange(count, 0, 1);
        Assert.True(count == 0 || found.IsTrigger == collider.IsTrigger);
        return count == 1;
    }

    /// <summary>Checks that the hit's point is on the shape's surface, and that its normal leads straight away from the shape.</summary>
    private static void CheckSurface(SlowShape shape, PhysicsHit hit)
    {
        Assert.Equal(0, shape.DistanceTo(Vec.Of(hit.Point)), 0.001);
        // A step along the normal has to gain its full 0.1 of distance. On a flat face, a normal
        // that leans by 20 degrees would gain 0.094 and fail.
        Assert.Equal(0.1, shape.DistanceTo(Vec.Of(hit.Point) + Vec.Of(hit.Normal) * 0.1), 0.002);
    }

    private double DistanceOf(PhysicsHit hit, FixedVector3 centre)
    {
        // `Single` also fails the test if a hit belongs to a collider that is switched off.
        var collider = _all.Single(c => c.Static == hit.StaticColliderIndex && (hit.IsStatic || c.Entity == hit.Entity.Index));
        // Shapes that contain the centre all count as distance 0, which makes them equal for the
        // order of hits.
        return Math.Max(0, collider.Shape.DistanceTo(Vec.Of(centre)));
    }

    private static void CheckOrder(HitList hits, Func<PhysicsHit, double> distance)
    {
        for (var i = 1; i < hits.Count; i++)
        {
            var (before, after) = (hits[i - 1], hits[i]);
            Assert.True(distance(before) <= distance(after) + 0.001);
            // Hits at exactly the same distance have a fixed order: entities first by rising
            // index, then static colliders by rising index. A static collider before an entity
            // fails, because the entity's static index is -1.
            if (distance(before) != distance(after)) continue;
            Assert.True(before.IsStatic ? after.StaticColliderIndex > before.StaticColliderIndex : after.IsStatic
                || after.Entity.Index > before.Entity.Index);
        }
    }

    /// <summary>
    /// Both numbers run from 1 to 15, so at least one of the four layers and one option is set.
    /// </summary>
    private (int Mask, QueryOptions Options) Question() => (_dice.Next(1, 16), (QueryOptions)_dice.Next(1, 16));

    /// <summary>
    /// Mask 5 takes layers 0 and 2. A trigger on an entity needs just `Triggers`, while a static
    /// trigger needs `Statics` and `Triggers`. For other entities, any one bit of `Entities` is
    /// enough.
    /// </summary>
    private IEnumerable<(SlowShape Shape, int Entity, int Static, int Layer, bool IsTrigger)> Wanted(int mask, QueryOptions options) =>
        _all.Where(c => (mask >> c.Layer & 1) != 0
            && (c.Entity < 0 ? options.HasFlag(QueryOptions.Statics) : c.IsTrigger || (options & QueryOptions.Entities) != 0)
            && (!c.IsTrigger || options.HasFlag(QueryOptions.Triggers)));

    /// <summary>
    /// From about 0.046 to 1.37 units.
    /// </summary>
    private Fixed Size() => Fixed.FromRaw(_dice.Next(3000, 90000));
    /// <summary>
    /// Height stays within 4 units of zero, which crowds the colliders so that queries meet many of
    /// them.
    /// </summary>
    private FixedVector3 Point(int range) => new(Coordinate(range), Coordinate(Math.Min(range, 4)), Coordinate(range));
    private Fixed Coordinate(int range) => Fixed.FromRaw(_dice.Next(-range << 16, range << 16));

    /// <summary>
    /// A third of the shapes are unturned, a third turned about the vertical alone and a third
    /// turned freely, so straight and slanted cases both come up often.
    /// </summary>
    private FixedQuaternion Rotation() => _dice.Next(3) switch
    {
        0 => FixedQuaternion.Identity,
        1 => FixedQuaternion.Euler(0, _dice.Next(360), 0),
        _ => FixedQuaternion.Euler(_dice.Next(360), _dice.Next(360), _dice.Next(360)),
    };
}
