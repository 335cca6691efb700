using System.Numerics;

namespace Draskel.Lockstep.Tests;

/// <summary>A square with boxes and circles thrown on it, as a mesh and as plain shapes that answer slowly but obviously right.</summary>
internal sealed class RandomScene
{
    private const int Size = 30;

    private readonly List<Vector2[]> _obstacles = [];

    public RandomScene(int seed, int obstacles)
    {
        Random = new RandomGenerator((ulong)seed);
        var baker = new NavMeshBaker();
        baker.AddGround(Outline.Box(default, new FixedVector2(Size, Size), 0));
        for (var i = 0; i < obstacles; i++)
        {
            var centre = new FixedVector2(Random.Next(-Size / 2, Size / 2), Random.Next(-Size / 2, Size / 2)) / 2 * 2;
            var size = new FixedVector2(Random.Next(1, 8), Random.Next(1, 8));
            // Whole numbers and right angles let many sides touch or lie on each other.
            var outline = Random.Next(0, 4) switch
            {
                0 => Outline.Around(centre, size.X / 2),
                1 => Outline.Box(centre, size, Random.Next(0, 36) * 5),
                _ => Outline.Box(centre, size, 0),
            };
            baker.AddObstacle(outline);
            _obstacles.Add([.. outline.Corners.Select(ToVector)]);
        }

        Mesh = baker.Bake("scene");
    }

    public NavMesh Mesh { get; }

    public RandomGenerator Random;

    public FixedVector3 AnyPoint() => AnyPoint(default, Size / 2);

    public FixedVector3 AnyPoint(FixedVector3 centre, Fixed reach) =>
        centre + new FixedVector3(Random.Next(-reach, reach), 0, Random.Next(-reach, reach));

    /// <summary>Roughly how far a point is from the nearest obstacle. Below zero: it lies in an obstacle or off the ground.</summary>
    public float Clearance(FixedVector3 point) => Clearance(ToVector(point.XZ));

    /// <summary>The length of the shortest way, found through all corners of all obstacles. Infinite when there is none.
    /// Ways turn a little outside of the corners, so that none slips between obstacles that touch.</summary>
    public float ShortestWay(FixedVector3 start, FixedVector3 end)
    {
        Vector2[] points = [ToVector(start.XZ), ToVector(end.XZ), .. _obstacles.SelectMany(Turns).Where(point => Clearance(point) > .002f)];
        var lengths = Enumerable.Repeat(float.PositiveInfinity, points.Length).ToArray();
        var isDone = new bool[points.Length];
        lengths[0] = 0;
        while (true)
        {
            var next = Enumerable.Range(0, points.Length).Where(i => !isDone[i]).MinBy(i => lengths[i]);
            if (next == 1 || float.IsInfinity(lengths[next])) return lengths[next];
            isDone[next] = true;
            for (var i = 0; i < points.Length; i++)
            {
                var length = lengths[next] + Vector2.Distance(points[next], points[i]);
                if (length < lengths[i] && IsFree(points[next], points[i], .002f)) lengths[i] = length;
            }
        }
    }

    /// <summary>Whether the straight way between two points keeps at least this <c>distance</c> from all obstacles.</summary>
    public bool IsFree(Vector2 from, Vector2 to, float distance) => _obstacles.All(obstacle =>
    {
        // The part of the way that lies within all sides of the obstacle.
        var (enter, leave) = (0f, 1f);
        for (var i = 0; i < obstacle.Length; i++)
        {
            var normal = Normal(obstacle, i);
            float start = Vector2.Dot(from - obstacle[i], normal) - distance, speed = Vector2.Dot(to - from, normal);
            if (MathF.Abs(speed) < 1e-6f && start >= 0) return true;
            if (speed < 0) enter = MathF.Max(enter, -start / speed);
            if (speed > 0) leave = MathF.Min(leave, -start / speed);
        }

        return enter >= leave;
    });

    public static Vector2 ToVector(FixedVector2 point) => new(point.X.Raw / 65536f, point.Y.Raw / 65536f);

    private float Clearance(Vector2 point) =>
        IsInside(point) ? _obstacles.Select(obstacle => Distance(obstacle, point)).DefaultIfEmpty(Size).Min() : -1;

    private static bool IsInside(Vector2 point) => MathF.Max(MathF.Abs(point.X), MathF.Abs(point.Y)) <= Size / 2 + .001f;

    private static IEnumerable<Vector2> Turns(Vector2[] corners) => corners.Select((corner, side) =>
    {
        Vector2 one = Normal(corners, side), other = Normal(corners, (side + corners.Length - 1) % corners.Length);
        return corner + ((one + other) * .003f / (1 + Vector2.Dot(one, other)));
    });

    private static float Distance(Vector2[] obstacle, Vector2 point) =>
        obstacle.Select((corner, i) => Vector2.Dot(point - corner, Normal(obstacle, i))).Max();

    private static Vector2 Normal(Vector2[] corners, int side)
    {
        var way = corners[(side + 1) % corners.Length] - corners[side];
        return Vector2.Normalize(new Vector2(way.Y, -way.X));
    }
}
