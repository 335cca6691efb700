namespace Draskel.Engine;

/// <summary>Gives the rectangles of rows and grids their places. Runs over what has changed, children first: how much room a row takes depends on what is in it.</summary>
internal static class Layout
{
    // Without a limit, two rectangles that change each other for ever would stop the game.
    private const int MostRounds = 50;

    private static List<(int Depth, UiRect Rect)> _stale = [], _running = [];
    private static UiRect? _current;

    /// <summary>Whether something has changed since the last run.</summary>
    public static bool IsStale => _stale.Count > 0;

    public static void Add(UiRect rect)
    {
        // A rectangle that is being arranged moves its own children, which is no reason to arrange it again.
        if (rect.AwaitsLayout || rect == _current) return;
        rect.AwaitsLayout = true;
        var depth = 0;
        for (var above = rect.Parent; above != null; above = above.Parent) depth++;
        _stale.Add((depth, rect));
    }

    public static void Run()
    {
        for (var round = 0; _stale.Count > 0; round++)
        {
            if (round == MostRounds)
            {
                Log.Error("Its layout never comes to rest: two rectangles change each other's sizes.", _stale[0].Rect);
                Reset();
                return;
            }
            (_stale, _running) = (_running, _stale);
            _running.Sort(static (one, other) => other.Depth.CompareTo(one.Depth));
            foreach (var (_, rect) in _running)
            {
                rect.AwaitsLayout = false;
                if (!rect.IsDead) Arrange(rect);
            }
            _running.Clear();
        }
    }

    public static void Reset()
    {
        foreach (var (_, rect) in _stale) rect.AwaitsLayout = false;
        _stale.Clear();
    }

    /// <summary>Sets the size of the rectangle first, and then the places of its children.</summary>
    private static void Arrange(UiRect rect)
    {
        _current = rect;
        foreach (var component in rect.Components)
            if (component is Fitter { IsOn: true } fitter) fitter.Arrange(rect);
        foreach (var component in rect.Components)
            if (component is AutoLayout { IsOn: true } and not Fitter) ((AutoLayout)component).Arrange(rect);
        _current = null;
    }
}
