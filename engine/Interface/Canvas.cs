using System.Numerics;

namespace Draskel.Engine;

/// Draws the rectangles below it, ordered by sorting layer, then order, then place in the tree.
public class Canvas : Component
{
    /// Stands in the world instead of on the screen.
    public bool World { get; set; }

    /// Is ordered among all canvases of its layer, not inside its parent.
    public bool OverrideSorting { get; set; }

    /// Off: nothing below is ever hit.
    public bool TakesHits { get; set; } = true;

    /// Off: scroll views above don't cut it.
    public bool Clipped { get; set; } = true;
    public string SortingLayer { get; set; } = "Default";
    public int SortingOrder { get; set; }

    /// Pixels for one canvas unit.
    public float ScaleFactor => 1;
    public Vector2 Size => new(1920, 1080);

    /// Lays out at once what has changed.
    public static void ForceUpdate() => Layout.Run();
}

/// Fades and switches everything below it, across nested canvases too.
public class Group : Component
{
    public float Alpha { get; set; } = 1;
    public bool Interactable { get; set; } = true;
    public bool BlocksHits { get; set; } = true;
}
