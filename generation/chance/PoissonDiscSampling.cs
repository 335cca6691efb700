using System.Numerics;

namespace Draskel.Generation;

/// <summary>Spreads points over a rectangle, densely and evenly, but never two of them near each other.</summary>
public static class PoissonDiscSampling
{
    private const float SquareRootOfTwo = 1.4142135f;

    public static List<Vector2> GeneratePoints(
        float radius, Vector2 areaSize, Vector2 areaCenter, int numSampleBeforeRejection, ClientRandom random)
    {
        // The grid finds points near a new one quickly. Its cells are so small that each holds one point at most. A cell has the number of its point, counted
        // from 1. 0: the cell is empty.
        var cellSize = radius / SquareRootOfTwo;
        var grid = new int[(int)MathF.Ceiling(areaSize.X / cellSize), (int)MathF.Ceiling(areaSize.Y / cellSize)];
        var corner = areaCenter - (areaSize / 2);
        var points = new List<Vector2>();
        var active = new List<Vector2> { areaCenter };
        while (active.Count > 0)
        {
            var place = random.Next(0, active.Count);
            var isGrown = false;
            for (var i = 0; i < numSampleBeforeRejection && !isGrown; i++)
            {
                var candidate = active[place] + (random.Direction() * random.Next(radius, radius * 2));
                if (!IsValid(candidate, corner, areaSize, cellSize, radius, points, grid)) continue;

                points.Add(candidate);
                active.Add(candidate);
                var cell = (candidate - corner) / cellSize;
                grid[(int)cell.X, (int)cell.Y] = points.Count;
                isGrown = true;
            }

            if (!isGrown) active.RemoveAt(place);
        }

        return points;
    }

    public static bool IsValid(
        Vector2 candidate, Vector2 start, Vector2 areaSize, float cellSize, float radius, IReadOnlyList<Vector2> points, int[,] grid)
    {
        var place = candidate - start;
        if (place.X < 0 || place.Y < 0 || place.X >= areaSize.X || place.Y >= areaSize.Y) return false;

        var (column, row) = ((int)(place.X / cellSize), (int)(place.Y / cellSize));
        for (var x = Math.Max(0, column - 2); x <= Math.Min(column + 2, grid.GetLength(0) - 1); x++)
        {
            for (var y = Math.Max(0, row - 2); y <= Math.Min(row + 2, grid.GetLength(1) - 1); y++)
            {
                if (grid[x, y] > 0 && Vector2.DistanceSquared(candidate, points[grid[x, y] - 1]) < radius * radius) return false;
            }
        }

        return true;
    }
}
