/*
 * Compares baked meshes with RandomScene, whose plain geometry gives a second answer to the same
 * question. Each test runs through many seeds, and the seed also sets the number of obstacles, so
 * a failure message that names the scene is enough to build it again. The first test checks which
 * points are on the mesh, the second the length and clearance of ways, the third that a way is as
 * long there as back.
 */
using System.Numerics;

namespace Draskel.Lockstep.Tests;

public sealed class NavMeshTests
{
    [Fact]
    public void The_mesh_covers_exactly_the_free_ground()
    {
        for (var seed = 0; seed < 60; seed++)
        {
            var scene = new RandomScene(seed, seed % 25);
            for (var i = 0; i < 300; i++)
            {
                var point = scene.AnyPoint();
                var clearance = scene.Clearance(point);
                // Points within 0.005 of a border are left out, since rounding may put them on
                // either side.
                if (MathF.Abs(clearance) > .005f) Assert.True(scene.Mesh.Contains(point) == clearance > 0, $"scene {seed}, {point}");
                if (scene.Mesh.TriangleCount == 0) continue;
                Assert.True(scene.Mesh.Contains(scene.Mesh.RandomPoint(point, 1, ref scene.Random)));
                if (clearance > -.005f) continue;

                Assert.True(scene.Mesh.TryFindNearest(point, out var nearest));
                Assert.True(scene.Mesh.Contains(nearest));
                var distance = FixedVector3.Distance(point, nearest);
                // Samples a square around the point and looks only at what is nearer than the
                // place found. With a distance of 2, an offset of (1, 1) counts and (1.9, 1.9)
                // doesn't. Clearly free ground there would prove a nearer place.
                for (var k = 0; k < 20; k++)
                {
                    var other = scene.AnyPoint(point, distance);
                    if (FixedVector3.Distance(point, other) < distance)
                        Assert.True(scene.Clearance(other) < .005f, $"scene {seed}, {point}: {other}");
                }
            }
        }
    }

    [Fact]
    public void Ways_are_free_and_as_short_as_can_be()
    {
        var found = 0;
        for (var seed = 0; seed < 200; seed++)
        {
            var scene = new RandomScene(seed, 4 + seed % 16);
            FixedVector3 start = scene.AnyPoint(), end = scene.AnyPoint();
            if (scene.Clearance(start) < .01f || scene.Clearance(end) < .01f) continue;

            var way = new List<FixedVector3>();
            var shortest = scene.ShortestWay(start, end);
            Assert.True(scene.Mesh.TryFindWay(start, end, way) == !float.IsInfinity(shortest), $"scene {seed}: {shortest}");
            if (way.Count == 0) continue;

            found++;
            var points = way.Prepend(start).Select(point => RandomScene.ToVector(point.XZ)).ToArray();
            var legs = points.Zip(points[1..]).ToArray();
            // The negative distance lets a leg cut 0.002 into an obstacle, as one that turns at a
            // corner touches it.
            Assert.All(legs, leg => Assert.True(scene.IsFree(leg.First, leg.Second, -.002f), $"scene {seed}, {leg}"));
            Assert.True(MathF.Abs(legs.Sum(leg => Vector2.Distance(leg.First, leg.Second)) - shortest) < .03f, $"scene {seed}");
        }

        // Keeps the test from passing when nearly all scenes were skipped.
        Assert.True(found > 50);
    }

    [Fact]
    public void Ways_between_borders_and_corners_are_the_same_in_both_directions()
    {
        for (var seed = 0; seed < 100; seed++)
        {
            var scene = new RandomScene(seed, 10 + seed % 15);
            for (var i = 0; i < 40; i++)
            {
                // Chooses two random points, and takes the nearest point on the mesh for each. If a random point lies in an obstacle, the nearest one lies on a
                // border or in a corner of the mesh. Rounding moves it a little.
                if (!scene.Mesh.TryFindNearest(scene.AnyPoint(), out var one)
                    || !scene.Mesh.TryFindNearest(scene.AnyPoint(), out var other)) continue;
                Assert.True(Length(one, other) == Length(other, one), $"scene {seed}, {one} to {other}");
            }

            // The length of the way in tenths of a unit. -1: there is no way.
            int Length(FixedVector3 from, FixedVector3 to)
            {
                var way = new List<FixedVector3>();
                // Rounding to tenths hides small differences: 12.34 becomes 123. If neither
                // direction has a way, both give -1 and agree.
                return scene.Mesh.TryFindWay(from, to, way)
                    ? (way.Prepend(from).Zip(way, FixedVector3.Distance).Aggregate((sum, leg) => sum + leg) * 10).RoundToInt()
                    : -1;
            }
        }
    }
}
