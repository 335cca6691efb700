using System.Numerics;

namespace Draskel.Engine;

public static class UiHits
{
    static readonly List<UiRect> hits = [];

    /// <summary>Every hit target under the point, front to back. The next call uses the same list.</summary>
    public static List<UiRect> At(Vector2 screen)
    {
        hits.Clear();
        using var walk = CanvasWalk.Go(screen);
        for (var i = walk.Shown.Length - 1; i >= 0; i--) hits.Add(walk.Shown[i].Rect!);
        return hits;
    }

    /// <summary>The hit target that a finger would press.</summary>
    public static UiRect? Front(Vector2 screen)
    {
        using var walk = CanvasWalk.Go(screen);
        return walk.Shown is [.., var front] ? front.Rect : null;
    }
}
