/*
 * Builds one random scene twice, the second time with every position turned or mirrored, and puts
 * 2000 rounds of the same queries to both. Change carries points, directions and static colliders
 * from the first scene to the second. Compare then demands that each hit of the first scene, once
 * changed, is found among the hits of the second. The seed is fixed, so a failure comes back on
 * the next run.
 */
namespace Draskel.Lockstep.Tests;

/// <summary>No direction is special: a scene that is turned by a quarter or mirrored gives turned or mirrored answers.</summary>
public class SymmetryTests
{
    /// <summary>
    /// Fixed-point results are rounded, and the rounding needn't agree between directions, so
    /// points and normals may lie a thousandth apart.
    /// </summary>
    private static readonly Fixed Tolerance = Fixed.Ratio(1, 1000);

    [Theory]
    [InlineData("turned")]
    [InlineData("turned turned")]
    [InlineData("turned turned turned")]
    [InlineData("mirrored")]
    [InlineData("mirrored turned")]
    [InlineData("turned turned mirrored")]
    public void Answers_turn_with_the_scene(string changes)
    {
        var random = new RandomGenerator(3);
        // The boxes are turned about the upright axis only. Change relies on this when it
        // exchanges width and depth; a tilted box would come out wrong.
        var map = Enumerable.Range(0, 100).Select(i => new StaticCollider
        {
            Type = i % 3 == 0 ? ColliderShape.Sphere : ColliderShape.Box,
            Position = Point(ref random, 12), Rotation = FixedQuaternion.Euler(0, random.Next(0, 360), 0),
            Radius = 1, Extents = new(random.Next(Fixed.Half, 3), 1, Fixed.Half), Layer = Layers.Walls,
        }).ToArray();
        using var scene = new Scene(map);
        using var other = new Scene([.. map.Select(part => Change(part, changes))]);
        for (var i = 0; i < 60; i++)
        {
            var position = Point(ref random, 12);
            var shape = i % 2 == 0 ? Scene.Capsule(Fixed.Half, 2) : Scene.Sphere(Fixed.Half);
            // Capsules and spheres look the same after a turn about the upright axis or a
            // mirroring, so only their position has to be changed.
            scene.Add(shape, position);
            other.Add(shape, Change(position, changes));
        }

        for (var i = 0; i < 2000; i++)
        {
            var (start, end) = (Point(ref random, 12), Point(ref random, 12));
            var (otherStart, otherEnd) = (Change(start, changes), Change(end, changes));
            Compare(Cast(scene, start, end), Cast(other, otherStart, otherEnd));
            Compare(scene.Physics.OverlapSphere(start, 2, LayerMask.All, QueryOptions.All),
                other.Physics.OverlapSphere(otherStart, 2, LayerMask.All, QueryOptions.All));
            Compare(
                scene.Physics.SphereCastAll(start, Fixed.Half, end - start, 5, LayerMask.All, QueryOptions.All),
                other.Physics.SphereCastAll(otherStart, Fixed.Half, otherEnd - otherStart, 5, LayerMask.All, QueryOptions.All));
        }

        void Compare(HitList expected, HitList actual)
        {
            Assert.Equal(expected.Count, actual.Count);
            foreach (var hit in expected)
            {
                // Hits are paired by identity, not by order. That works because both scenes list
                // their static colliders and create their entities in the same order, so equal
                // indices and handles mean the same collider.
                var match = actual.Span.ToArray().Single(h => h.StaticColliderIndex == hit.StaticColliderIndex && h.Entity == hit.Entity);
                Assert.True(FixedVector3.Distance(Change(hit.Point, changes), match.Point) <= Tolerance,
                    $"{hit.Point} became {match.Point}");
                Assert.True(FixedVector3.Distance(Change(hit.Normal, changes), match.Normal) <= Tolerance,
                    $"{hit.Normal} became {match.Normal}");
            }
        }
    }

    /// <summary>
    /// Wraps the single hit, or none, in a list so that Compare can check it. A line that hits in
    /// just one scene then fails on the count.
    /// </summary>
    private static HitList Cast(Scene scene, FixedVector3 start, FixedVector3 end) =>
        scene.Physics.LineCast(start, end, LayerMask.All, QueryOptions.All, out var hit) ? new([hit], 0, 1) : default;

    /// <summary>
    /// A turn takes (1, 0, 0) to (0, 0, -1), and four of them lead back to the start. Nothing is
    /// shifted, so normals and directions can pass through here as well.
    /// </summary>
    private static FixedVector3 Change(FixedVector3 point, string changes)
    {
        foreach (var change in changes.Split(' '))
            point = change == "turned" ? new(point.Z, point.Y, -point.X) : new(-point.X, point.Y, point.Z);
        return point;
    }

    /// <summary>An upright box that is turned by a quarter is the same one with its width and its depth exchanged: so no angle is rounded.</summary>
    private static StaticCollider Change(StaticCollider part, string changes)
    {
        foreach (var change in changes.Split(' '))
        {
            part = change == "turned"
                ? part with { Extents = new(part.Extents.Z, part.Extents.Y, part.Extents.X) }
                : part with { Rotation = part.Rotation.Inverse };
        }

        return part with { Position = Change(part.Position, changes) };
    }

    private static FixedVector3 Point(ref RandomGenerator random, int range) =>
        new(random.Next((Fixed)(-range), range), random.Next((Fixed)(-1), 1), random.Next((Fixed)(-range), range));
}
