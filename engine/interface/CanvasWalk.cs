using System.Numerics;
using System.Runtime.InteropServices;
using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// <summary>Finds what shows on the canvases, from the rearmost to the front. Each walk goes through the whole tree again, so that it can't miss anything that
/// moved, came or went. Dispose each walk in the method that made it, so that the next search can reuse it.</summary>
internal sealed class CanvasWalk : IDisposable
{
    private static readonly Stack<CanvasWalk> Free = [];

    private readonly List<CanvasLayer> _sheets = [];
    private readonly List<UiRect> _roots = [];
    private readonly List<Shown> _found = [], _inOrder = [];
    private int _used;

    // In pixels from the bottom left. Null: the walk finds everything that shows.
    private Vector2? _finger;

    /// <summary>All canvases that are switched on, also those inside other canvases.</summary>
    public static List<Canvas> Canvases { get; } = [];

    /// <summary>All that the walk has found, from the rearmost to the front.</summary>
    public ReadOnlySpan<Shown> Shown => CollectionsMarshal.AsSpan(_inOrder);

    /// <summary><c>finger</c>: finds only what takes fingers and lies under this one. Null: everything that shows.</summary>
    public static CanvasWalk Go(Vector2? finger = null)
    {
        var walk = Free.TryPop(out var known) ? known : new();
        walk._finger = finger;
        walk.Search();
        return walk;
    }

    public void Dispose()
    {
        foreach (var sheet in CollectionsMarshal.AsSpan(_sheets)[.._used]) sheet.Clear();
        _used = 0;
        _found.Clear();
        _inOrder.Clear();
        Free.Push(this);
    }

    private void Search()
    {
        foreach (var canvas in Canvases)
            if (canvas.Node is UiRect { IsTop: true } root) _roots.Add(root);
        _roots.Sort(TreeOrder.Compare);
        foreach (var root in _roots)
            if (root.Get<Canvas>() is { } canvas) Visit(root, new(Open(canvas, canvas.World ? canvas : null, around: null)));
        _roots.Clear();
        PutInOrder();
    }

    /// <summary>Puts what was found into drawing order, sheet by sheet. This is needed because the walk may find one sheet in the middle of another.</summary>
    private void PutInOrder()
    {
        var opened = CollectionsMarshal.AsSpan(_sheets)[.._used];
        var next = 0;
        opened.Sort(CanvasLayer.Compare);
        foreach (var sheet in opened) (sheet.Next, next) = (next, next + sheet.Count);
        CollectionsMarshal.SetCount(_inOrder, next);
        var places = CollectionsMarshal.AsSpan(_inOrder);
        foreach (ref readonly var shown in CollectionsMarshal.AsSpan(_found)) places[shown.Around.Sheet.Next++] = shown;
    }

    private void Add(in Shown shown)
    {
        shown.Around.Sheet.Count++;
        _found.Add(shown);
    }

    private void Visit(Node node, InheritedState around)
    {
        if (!node.Active) return;
        var rect = node as UiRect;
        if (rect != null)
        {
            foreach (var component in rect.Components)
                if (component.IsOn) around = Enter(component, around);
            if (_finger is { } point && IsBeside(point, rect, around)) return;
            if (_finger == null) around = Show(rect, around);
            else if (around.TakesHits && around.BlocksHits && TakesFingers(rect) && IsUnder(_finger.Value, rect, around))
                Add(new(null, rect, around));
            if (rect.Clips) around.Clip = Cut(around.Clip, rect, around.Sheet.InWorld);
        }
        foreach (var child in node.Below)
        {
            if (_finger == null && child is { Active: true } and not UiRect) ShowHung(child, rect, around);
            Visit(child, around);
        }
    }

    /// <summary>Whether the rectangle and everything in it are clipped at the finger's place, so that the finger can't hit them. False if a canvas in the
    /// rectangle ignores the clipping, because the finger could still hit that canvas.</summary>
    private static bool IsBeside(Vector2 finger, UiRect rect, in InheritedState around)
    {
        if (around.Clip is not { } clip || clip.Contains(finger with { Y = Device.Window.Y - finger.Y })) return false;
        foreach (var canvas in Canvases)
            if (!canvas.Clipped && canvas.Node.IsBelow(rect)) return false;
        return true;
    }

    private InheritedState Enter(Component component, InheritedState around)
    {
        if (component is FadeGroup group)
        {
            around.Alpha *= Math.Clamp(group.Alpha, 0, 1);
            around.BlocksHits &= group.BlocksHits;
        }
        else if (component is Canvas canvas)
        {
            around.TakesHits = canvas.TakesHits;
            if (!canvas.Clipped) around.Clip = null;
            if (canvas.OverrideSorting && !((UiRect)canvas.Node).IsTop)
                around.Sheet = Open(canvas, around.Sheet.InWorld, around.Screen);
            if (canvas.IsScreen) around.Screen ??= around.Sheet;
        }
        return around;
    }

    private InheritedState Show(UiRect rect, InheritedState around)
    {
        foreach (var component in rect.Components)
        {
            if (component is not Graphic { IsOn: true } graphic) continue;
            Add(new(graphic, rect, around));
            around.Shift += graphic.ContentShift;
        }
        if (rect.MovesWhole) around.Nudge = ToWholePixel(rect, around.Sheet.InWorld);
        ShowEffects(rect, around);
        return around;
    }

    /// <summary>Adds the models and effects of a node that isn't a rectangle. If its parent is one, this adds all models in the tree below the node, so nodes
    /// further down add only their effects.</summary>
    private void ShowHung(Node node, UiRect? parent, in InheritedState around)
    {
        if (parent != null && UiModel.Of(node) is { } models) Add(new(models, parent, around));
        ShowEffects(node, around);
    }

    private void ShowEffects(Node node, in InheritedState around)
    {
        // Effects on a canvas in the world are drawn together with the world.
        if (around.Sheet.InWorld != null) return;
        foreach (var component in node.Components)
            if (component is ParticleEffect { IsOn: true } effect) Add(new(effect.OnCanvas, null, around));
    }

    /// <summary>Whether fingers can press this rectangle. It needs no picture: a component that follows fingers is enough, as for a touch stick.</summary>
    private static bool TakesFingers(UiRect rect)
    {
        if (rect.ShowsList) return true;
        foreach (var component in rect.Components)
            if (component.IsOn && (component is Graphic graphic ? graphic.HitTarget : component is IPointerHandler)) return true;
        return false;
    }

    private static bool IsUnder(Vector2 finger, UiRect rect, in InheritedState around)
    {
        if (around.Clip is { } clip && !clip.Contains(finger with { Y = Device.Window.Y - finger.Y })) return false;

        // The inverse of `toPixels`, written out for speed, because this runs very often.
        var toPixels = UiCamera.ToPixels(rect, around.Sheet.InWorld);
        var way = finger - toPixels.Translation;
        var area = toPixels.M11 * toPixels.M22 - toPixels.M12 * toPixels.M21;
        var size = rect.Size;
        var pivot = rect.Pivot;
        var x = (way.X * toPixels.M22 - way.Y * toPixels.M21) / area + size.X * pivot.X;
        var y = (way.Y * toPixels.M11 - way.X * toPixels.M12) / area + size.Y * pivot.Y;
        return x >= 0 && y >= 0 && x < size.X && y < size.Y;
    }

    private CanvasLayer Open(Canvas canvas, Canvas? inWorld, CanvasLayer? around)
    {
        if (_used == _sheets.Count) _sheets.Add(new());
        var sheet = _sheets[_used];
        var isWithin = around != null && !canvas.LeavesScreen && canvas.Layer == around.Place.Layer;
        sheet.InWorld = inWorld;
        sheet.Place = isWithin
            ? around!.Place with { OrderWithin = canvas.SortingOrder, FoundWithin = _used }
            : (canvas.Layer, canvas.SortingOrder, _used, 0, 0);
        _used++;
        return sheet;
    }

    private static Vector2 ToWholePixel(UiRect rect, Canvas? inWorld)
    {
        var corner = UiCamera.FromTopLeft(rect, inWorld).Translation;
        return Vector2.Round(corner) - corner;
    }

    private static Rect Cut(Rect? outer, UiRect rect, Canvas? inWorld)
    {
        var toPixels = UiCamera.FromTopLeft(rect, inWorld);
        Vector2 one = Vector2.Transform(default, toPixels), other = Vector2.Transform(rect.Size, toPixels);
        Vector2 from = Vector2.Min(one, other), to = Vector2.Max(one, other);
        var inner = new Rect(from.X, from.Y, to.X - from.X, to.Y - from.Y);
        return outer?.Common(inner) ?? inner;
    }
}

/// <summary>A layer of the interface, also called a sheet: a canvas that sets its own drawing order, with all that is on it except for other such
/// canvases.</summary>
internal sealed class CanvasLayer
{
    /// <summary>The canvas in the world on which it lies. Null: it lies on the screen.</summary>
    public Canvas? InWorld;

    /// <summary>Sheets are sorted by this: first by the place of the sheet's screen, then by the sheet's own place in that screen.</summary>
    public (int Layer, int Order, int Found, int OrderWithin, int FoundWithin) Place;

    /// <summary><c>Count</c>: how many things show on this sheet. <c>Next</c>: at which index of the sorted list the next of them is put.</summary>
    public int Count, Next;

    /// <summary>Sheets are reused. Without this, the sheet of a life bar would keep its whole enemy in memory.</summary>
    public void Clear()
    {
        Count = 0;
        InWorld = null;
    }

    /// <summary>Compares the drawing order of two sheets. Those in the world lie behind all those on the screen.</summary>
    public static int Compare(CanvasLayer one, CanvasLayer other)
    {
        var isInWorld = one.InWorld != null;
        if (isInWorld == (other.InWorld != null)) return one.Place.CompareTo(other.Place);
        return isInWorld ? -1 : 1;
    }
}

/// <summary>A graphic in its surroundings. <c>Rect</c> is null for effects, which fly over the whole window instead of filling a rectangle. <c>Graphic</c> is
/// null in a search for what lies under a finger, which needs only rectangles.</summary>
internal readonly record struct Shown(Graphic? Graphic, UiRect? Rect, InheritedState Around);

/// <summary>What a rectangle inherits from the rectangles that contain it.</summary>
internal record struct InheritedState(CanvasLayer Sheet)
{
    public float Alpha = 1;
    public bool TakesHits = true, BlocksHits = true;

    /// <summary>The sheet of the screen that contains the rectangle. Null: there is no such screen.</summary>
    public CanvasLayer? Screen;

    /// <summary>The area outside of which nothing shows, in pixels from the top left. Null: nothing is clipped.</summary>
    public Rect? Clip;

    /// <summary>How far the rectangle is moved when it is drawn, in canvas units with y down: things on a button move with its face.</summary>
    public Vector2 Shift;

    /// <summary>How many pixels the content of a list is moved when it is drawn, so that it lies on whole pixels.</summary>
    public Vector2 Nudge;
}

/// <summary>Compares nodes by their places in the scene.</summary>
internal static class TreeOrder
{
    public static int Compare(Node one, Node other)
    {
        if (one == other) return 0;
        int depth = Depth(one), otherDepth = Depth(other);
        Node a = one, b = other;
        for (; depth > otherDepth; depth--) a = a.Parent!;
        for (; otherDepth > depth; otherDepth--) b = b.Parent!;
        if (a == b) return Depth(one).CompareTo(Depth(other));
        while (a.Parent != b.Parent) (a, b) = (a.Parent!, b.Parent!);
        return a.Index.CompareTo(b.Index);
    }

    private static int Depth(Node node)
    {
        var depth = 0;
        for (var above = node.Parent; above != null; above = above.Parent) depth++;
        return depth;
    }
}
