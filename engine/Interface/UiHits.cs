using System.Numerics;

namespace Draskel.Engine;

public static class UiHits
{
    static readonly CanvasWalk walk = new();
    static readonly List<UiRect> hits = [];

    /// Every hit target under the point, front to back. The list is used again by the next call, and by nothing else.
    public static List<UiRect> At(Vector2 screen)
    {
        hits.Clear();
        walk.Go(screen);
        for (var i = walk.Sheets.Length - 1; i >= 0; i--)
        {
            var under = walk.Sheets[i].Hits;
            for (var k = under.Count - 1; k >= 0; k--) hits.Add(under[k]);
        }
        return hits;
    }

    /// The one that a finger would press.
    public static UiRect? Front(Vector2 screen)
    {
        walk.Go(screen);
        for (var i = walk.Sheets.Length - 1; i >= 0; i--)
            if (walk.Sheets[i].Hits is [.., var front]) return front;
        return null;
    }
}
