using System.Numerics;

namespace Draskel.Engine;

/// Draws the rectangles below it, ordered by sorting layer, then order, then place in the tree.
/// On the outermost rectangle it fills the window. Further down it changes the order, or how fingers and edges are treated.
public class Canvas : Component
{
    /// From the rearmost to the front.
    static readonly string[] layers = ["Default", "Warning"];

    static Vector2 fitted;

    /// Stands in the world instead of on the screen.
    public bool World { get; set; }

    /// In the world: always turned to the player, and as large as on the screen, for names and life bars.
    public bool Upright { get; set; }

    /// Is ordered among all canvases of its layer, not inside its parent.
    public bool OverrideSorting { get; set; }

    /// A screen of its own: whatever is lifted in it stays under the next screen, and the wheel turns only the front-most one.
    public bool IsScreen { get; set; }

    /// Is ordered among the canvases around its screen too: a button that a lesson lifts over its blocker.
    public bool LeavesScreen { get; set; }

    /// Off: nothing below is ever hit.
    public bool TakesHits { get; set; } = true;

    /// Off: scroll views above don't cut it.
    public bool Clipped { get; set; } = true;

    /// "Default", or "Warning" in front of everything else.
    public string SortingLayer
    {
        get => layers[Layer];
        set => Layer = Array.IndexOf(layers, value) is >= 0 and var layer
            ? layer
            : throw new ArgumentException($"There is no sorting layer \"{value}\", only {string.Join(" and ", layers)}.");
    }

    public int SortingOrder { get; set; }

    /// Pixels for one canvas unit. No window makes the canvas smaller than 1920 x 1080 units.
    public float ScaleFactor => Scale;

    /// Lays out at once what has changed.
    public static void ForceUpdate() => Layout.Run();

    internal static float Scale { get; private set; } = 1;

    /// Of the window, in canvas units.
    internal static Vector2 WindowSize => Device.Window / Scale;

    /// Everything that hangs on an edge of the window moves with it.
    internal static void FitWindow()
    {
        if (Device.Window == fitted) return;
        fitted = Device.Window;
        Scale = MathF.Min(fitted.X / 1920, fitted.Y / 1080);
        foreach (var canvas in CanvasWalk.Canvases)
            if (canvas.Node is UiRect { Screen: not null } rect) rect.Resized();
    }

    internal int Layer { get; private set; }

    /// Where the ring of the keys was last, for when it comes back from another screen.
    internal Control? Ringed { get; set; }

    /// The screen that a node stands on, or else its outermost canvas.
    internal static Canvas? Around(Node? node)
    {
        Canvas? around = null;
        for (; node != null && around is not { IsScreen: true }; node = node.Parent) around = node.Get<Canvas>() ?? around;
        return around;
    }

    internal override void SwitchedOn()
    {
        if (Node is UiRect) CanvasWalk.Canvases.Add(this);
        else Log.Error("A canvas needs a UiRect as its node.", Node);
    }

    internal override void SwitchedOff()
    {
        CanvasWalk.Canvases.Remove(this);
        Ringed = null;
    }
}

/// Fades and switches everything below it, across nested canvases too.
public class Group : Component
{
    float built;

    public float Alpha { get; set; } = 1;
    public bool Interactable { get; set; } = true;
    public bool BlocksHits { get; set; } = true;

    internal override void RememberPose() => built = Alpha;
    internal override void RestorePose() => Alpha = built;

    protected internal override void CopyFrom(Component original)
    {
        if (original is Group group) (Alpha, Interactable, BlocksHits) = (group.Alpha, group.Interactable, group.BlocksHits);
    }
}
