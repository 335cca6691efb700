namespace Draskel.Client;

/// <summary>Finds the robot's way to a place, in the eight directions in which keys can move it. It asks the raid's physics what stands in the way: the
/// navigation mesh, which is made for enemies, lacks crates and barrels.</summary>
internal sealed class Route
{
    private const float Cell = .5f, BodyRadius = .45f, KneeHeight = .6f, NearEnough = 1.4f, LostAt = 1.5f;
    private const int MostCells = 40_000;

    /// <summary>How much the search prefers steps that lead toward the goal. Above 1 it is faster, but may miss the very shortest way.</summary>
    private const float Haste = 1.5f;

    private static readonly Vector2[] Steps = [new(1, 0), new(-1, 0), new(0, 1), new(0, -1), new(1, 1), new(1, -1), new(-1, 1), new(-1, -1)];

    private readonly List<Vector2> _path = [];
    private readonly Dictionary<Vector2, (Vector2 Before, float Length)> _reached = [];
    private readonly Dictionary<Vector2, bool> _free = [];
    private readonly PriorityQueue<Vector2, float> _open = new();
    private Vector2? _plannedFor;

    /// <summary>The direction in which to walk now. Null: there is no way.</summary>
    public Vector2? Direction(Vector2 here, Vector2 goal)
    {
        var isStale = _plannedFor is not { } old || Vector2.Distance(old, goal) > 1 + Vector2.Distance(here, goal) / 4
            || _path.Count > 0 && Vector2.Distance(here, _path[^1]) > LostAt;
        if (isStale && !TryPlan(here, goal)) return null;
        while (_path.Count > 0 && IsPassed(here)) _path.RemoveAt(_path.Count - 1);
        return (_path.Count > 0 ? _path[^1] : goal) - here;
    }

    /// <summary>Lets the route be planned again, because something stands in the way.</summary>
    public void Forget() => _plannedFor = null;

    private bool IsPassed(Vector2 here) =>
        Vector2.Distance(here, _path[^1]) < Cell * .6f
        || _path is [.., var then, var next] && Vector2.Distance(here, then) < Vector2.Distance(next, then);

    private bool TryPlan(Vector2 here, Vector2 goal)
    {
        _path.Clear();
        _reached.Clear();
        _free.Clear();
        _open.Clear();
        var start = Vector2.Round(here / Cell) * Cell;
        _reached[start] = (start, 0);
        _plannedFor = null;
        for (var at = start; _reached.Count < MostCells; at = _open.Dequeue())
        {
            if (Vector2.Distance(at, goal) <= NearEnough)
            {
                for (; at != start; at = _reached[at].Before) _path.Add(at);
                _plannedFor = goal;
                return true;
            }
            foreach (var step in Steps) Try(at, step * Cell, goal);
            if (_open.Count == 0) break;
        }
        return false;
    }

    private void Try(Vector2 from, Vector2 step, Vector2 goal)
    {
        var to = from + step;
        var length = _reached[from].Length + step.Length();
        if (_reached.ContainsKey(to) || !IsFree(to)) return;
        _reached[to] = (from, length);
        _open.Enqueue(to, length + Haste * Vector2.Distance(to, goal));
    }

    /// <summary>Whether nothing solid stands here. Characters don't count: they will have walked on.</summary>
    private bool IsFree(Vector2 place)
    {
        if (_free.TryGetValue(place, out var isFree)) return isFree;
        var knee = new Vector3(place.X, KneeHeight, place.Y).ToFixed();
        foreach (var hit in Q.FP.Physics.OverlapSphere(knee, BodyRadius.ToFixed(), Layers.Solid, QueryOptions.Solid).Span)
            if (!Q.FP.Has<Enemy>(hit.Entity) && !Q.FP.Has<PlayerCharacter>(hit.Entity)) return _free[place] = false;
        return _free[place] = true;
    }
}
