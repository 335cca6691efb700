using System.Numerics;

namespace Draskel.Engine;

public static class UiHits
{
    private static readonly List<UiRect> Hits = [];

    /// <summary>Every hit target under the point, front to back. The next call uses the same list.</summary>
    public static List<UiRect> At(Vector2 screen)
    {
        Hits.Clear();
        using var walk = CanvasWalk.Go(screen);
        for (var i = walk.Shown.Length - 1; i >= 0; i--) Hits.Add(walk.Shown[i].Rect!);
        return Hits;
    }

    /// <summary>The hit target that a finger would press.</summary>
    public static UiRect? Front(Vector2 screen)
    {
        using var walk = CanvasWalk.Go(screen);
        return walk.Shown is [.., var front] ? front.Rect : null;
    }
}
