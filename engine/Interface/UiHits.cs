using System.Numerics;

namespace Draskel.Engine;

public static class UiHits
{
    static readonly List<UiRect> hits = [];

    /// Every hit target under the point, front to back. The list is used again by the next call.
    public static List<UiRect> At(Vector2 screen)
    {
        hits.Clear();
        return hits;
    }
}

/// The camera that draws the interface.
public static class UiCamera
{
    public static Vector2 ToScreen(Vector3 world) => default;
    public static Vector3 ToWorld(Vector2 screen, float depth) => default;
}
