namespace Draskel.Client;

/// <summary>Finds the robot's way to a place, in the eight directions in which keys can move it. It asks the raid's physics what stands in the way: the
/// navigation mesh, which is made for enemies, lacks crates and barrels.</summary>
sealed class Route
{
    const float Cell = .5f, BodyRadius = .45f, KneeHeight = .6f, NearEnough = 1.4f, LostAt = 1.5f;
    const int MostCells = 40_000;

    /// <summary>How much the search prefers steps that lead toward the goal. Above 1 it is faster, but may miss the very shortest way.</summary>
    const float Haste = 1.5f;

    static readonly Vector2[] steps = [new(1, 0), new(-1, 0), new(0, 1), new(0, -1), new(1, 1), new(1, -1), new(-1, 1), new(-1, -1)];

    readonly List<Vector2> path = [];
    readonly Dictionary<Vector2, (Vector2 Before, float Length)> reached = [];
    readonly Dictionary<Vector2, bool> free = [];
    readonly PriorityQueue<Vector2, float> open = new();
    Vector2? plannedFor;

    /// <summary>The direction in which to walk now. Null: there is no way.</summary>
    public Vector2? Direction(Vector2 here, Vector2 goal)
    {
        var isStale = plannedFor is not { } old || Vector2.Distance(old, goal) > 1 + Vector2.Distance(here, goal) / 4
            || path.Count > 0 && Vector2.Distance(here, path[^1]) > LostAt;
        if (isStale && !TryPlan(here, goal)) return null;
        while (path.Count > 0 && IsPassed(here)) path.RemoveAt(path.Count - 1);
        return (path.Count > 0 ? path[^1] : goal) - here;
    }

    /// <summary>Lets the route be planned again, because something stands in the way.</summary>
    public void Forget() => plannedFor = null;

    bool IsPassed(Vector2 here) =>
        Vector2.Distance(here, path[^1]) < Cell * .6f
        || path is [.., var then, var next] && Vector2.Distance(here, then) < Vector2.Distance(next, then);

    bool TryPlan(Vector2 here, Vector2 goal)
    {
        path.Clear();
        reached.Clear();
        free.Clear();
        open.Clear();
        var start = Vector2.Round(here / Cell) * Cell;
        reached[start] = (start, 0);
        plannedFor = null;
        for (var at = start; reached.Count < MostCells; at = open.Dequeue())
        {
            if (Vector2.Distance(at, goal) <= NearEnough)
            {
                for (; at != start; at = reached[at].Before) path.Add(at);
                plannedFor = goal;
                return true;
            }
            foreach (var step in steps) Try(at, step * Cell, goal);
            if (open.Count == 0) break;
        }
        return false;
    }

    void Try(Vector2 from, Vector2 step, Vector2 goal)
    {
        var to = from + step;
        var length = reached[from].Length + step.Length();
        if (reached.ContainsKey(to) || !IsFree(to)) return;
        reached[to] = (from, length);
        open.Enqueue(to, length + Haste * Vector2.Distance(to, goal));
    }

    /// <summary>Whether nothing solid stands here. Characters don't count: they will have walked on.</summary>
    bool IsFree(Vector2 place)
    {
        if (free.TryGetValue(place, out var isFree)) return isFree;
        var knee = new Vector3(place.X, KneeHeight, place.Y).ToFixed();
        foreach (var hit in Q.FP.Physics.OverlapSphere(knee, BodyRadius.ToFixed(), Layers.Solid, QueryOptions.Solid).Span)
            if (!Q.FP.Has<Enemy>(hit.Entity) && !Q.FP.Has<PlayerCharacter>(hit.Entity)) return free[place] = false;
        return free[place] = true;
    }
}
