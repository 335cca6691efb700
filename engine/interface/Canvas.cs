using System.Numerics;

namespace Draskel.Engine;

/// <summary>Draws the rectangles below it, ordered by sorting layer, then order, then place in the tree. On the outermost rectangle it fills the window, or
/// stands in the world. Further down it can change the drawing order, let fingers reach through to what lies behind (<c>TakesHits</c>), or keep scroll views
/// from clipping it (<c>Clipped</c>).</summary>
public class Canvas : Component
{
    /// <summary>The sorting layers, from the rearmost to the front.</summary>
    private static readonly string[] Layers = ["Default", "Warning"];

    private static Vector2 _fitted;

    /// <summary>Whether the canvas stands in the world. False: it lies on the screen.</summary>
    public bool World { get; set; }

    /// <summary>In the world: always turned to the player, and as large as on the screen, for names and life bars.</summary>
    public bool Upright { get; set; }

    /// <summary>Whether it is ordered among all canvases of its screen. False: it is drawn at its place in its parent.</summary>
    public bool OverrideSorting { get; set; }

    /// <summary>Whether this canvas is a screen of its own. What is on it isn't drawn over the screens in front of it, except for canvases with
    /// <c>LeavesScreen</c> or another <c>SortingLayer</c>. The wheel scrolls only in the front-most screen.</summary>
    public bool IsScreen { get; set; }

    /// <summary>Whether this canvas is also ordered among the canvases outside of its screen. A lesson uses this to lift a button over the cover that blocks
    /// all other controls.</summary>
    public bool LeavesScreen { get; set; }

    /// <summary>False: fingers reach through this canvas to what lies behind it. A canvas inside it decides for itself.</summary>
    public bool TakesHits { get; set; } = true;

    /// <summary>False: the scroll views that contain this canvas don't clip it.</summary>
    public bool Clipped { get; set; } = true;

    /// <summary>"Default", or "Warning" in front of everything else.</summary>
    public string SortingLayer
    {
        get => Layers[Layer];
        set => Layer = Array.IndexOf(Layers, value) is >= 0 and var layer
            ? layer
            : throw new ArgumentException($"There is no sorting layer \"{value}\", only {string.Join(" and ", Layers)}.");
    }

    public int SortingOrder { get; set; }

    /// <summary>Pixels for one canvas unit. No window makes the canvas smaller than 1920 x 1080 units.</summary>
    public float ScaleFactor => Scale;

    /// <summary>Lays out at once what has changed.</summary>
    public static void ForceUpdate() => Layout.Run();

    internal static float Scale { get; private set; } = 1;

    /// <summary>In canvas units.</summary>
    internal static Vector2 WindowSize => Device.Window / Scale;

    /// <summary>Takes over the window's size. Everything that hangs on an edge of the window moves with it.</summary>
    internal static void FitWindow()
    {
        if (Device.Window == _fitted) return;
        _fitted = Device.Window;
        Scale = MathF.Min(_fitted.X / 1920, _fitted.Y / 1080);
        foreach (var canvas in CanvasWalk.Canvases)
            if (canvas.Node is UiRect { Screen: not null } rect) rect.Resized();
    }

    internal int Layer { get; private set; }

    /// <summary>The control that had the focus ring last, to which the ring returns from another screen.</summary>
    internal Control? Ringed { get; set; }

    /// <summary>The screen that a node stands on, or else its outermost canvas.</summary>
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

/// <summary>Fades everything below it, and can make it ignore the player. This holds for nested canvases, too.</summary>
public class FadeGroup : Component
{
    private float _built;

    public float Alpha { get; set; } = 1;
    public bool Interactable { get; set; } = true;
    public bool BlocksHits { get; set; } = true;

    internal override void RememberPose() => _built = Alpha;
    internal override void RestorePose() => Alpha = _built;

    protected internal override void CopyFrom(Component original)
    {
        if (original is FadeGroup group) (Alpha, Interactable, BlocksHits) = (group.Alpha, group.Interactable, group.BlocksHits);
    }
}
