using System.Numerics;

namespace Draskel.Engine;

/// <summary>A rectangle of the interface. Anchors are shares of its parent's rectangle; with both equal it keeps its size,
/// with two apart it grows with its parent. It is measured in canvas units, of which 100 are one unit of the world.</summary>
public class UiRect : Node
{
    internal const float PerUnit = 100;

    private readonly Vector3[] _corners = new Vector3[4];
    private float _depth;
    private (Vector2 Min, Vector2 Max, Vector2 Pivot, Vector2 Anchored, Vector2 SizeDelta, float Depth) _built;

    public UiRect(string name = "") : base(name) { }

    /// <summary>Makes a rectangle at this place, as in <c>new UiRect("Timer", At.Top(0, -36, 200, 48)) { new Plate(), new Text { Value = "4:37" }
    /// }</c>.</summary>
    public UiRect(string name, At at) : base(name) => Place(at);

    public UiRect(At at) => Place(at);

    public Vector2 AnchorMin { get; set => Resize(ref field, value); } = Corner.Middle;
    public Vector2 AnchorMax { get; set => Resize(ref field, value); } = Corner.Middle;

    /// <summary>The point of the rectangle that stands at its place and around which it turns. Setting it moves the rectangle.</summary>
    public Vector2 Pivot { get; set => Resize(ref field, value); } = Corner.Middle;

    /// <summary>The way from the anchors to the rectangle's pivot, in canvas units. If the anchors are apart, it begins at a point between them.</summary>
    public Vector2 Anchored
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            PoseChanged();
        }
    }

    /// <summary>How much larger it is than the room between its anchors.</summary>
    public Vector2 SizeDelta { get; set => Resize(ref field, value); } = new(100);

    /// <summary>From the lower anchor to the lower left corner.</summary>
    public Vector2 OffsetMin
    {
        get => Anchored - SizeDelta * Pivot;
        set => Span(value, OffsetMax);
    }

    /// <summary>From the upper anchor to the upper right corner.</summary>
    public Vector2 OffsetMax
    {
        get => Anchored + SizeDelta * (Vector2.One - Pivot);
        set => Span(OffsetMin, value);
    }

    public Vector2 Size
    {
        get
        {
            if (Screen != null) return Canvas.WindowSize;
            return AnchorMax == AnchorMin ? SizeDelta : SizeDelta + (AnchorMax - AnchorMin) * Room;
        }
        set => SizeDelta = value - (AnchorMax - AnchorMin) * Room;
    }

    /// <summary>Whether things that reach over the rectangle's edges are cut off there: they are neither seen nor hit.</summary>
    public bool Clips { get; set; }

    /// <summary>The way from the parent's pivot to this rectangle's. Its z doesn't change which rectangle is in front.</summary>
    public override Vector3 LocalPosition
    {
        get => Screen != null ? Vector3.Zero : new(Anchored + Origin(Parent as UiRect), _depth);
        set => MoveIn(Parent, value);
    }

    public void Place(At at)
    {
        AnchorMin = at.Min;
        AnchorMax = at.Max;
        Anchored = at.Anchored;
        SizeDelta = at.SizeDelta;
    }

    /// <summary>Puts the rectangle behind its siblings.</summary>
    public void SetFirst() => Index = 0;

    /// <summary>Puts the rectangle in front of its siblings.</summary>
    public void SetLast() => Index = int.MaxValue;

    /// <summary>The corners in the world: bottom left, top left, top right, bottom right, turned with the rectangle. The next call reuses the array.</summary>
    public Vector3[] Corners()
    {
        var (from, to) = (-Size * Pivot, Size * (Vector2.One - Pivot));
        _corners[0] = ToWorld(new(from, 0));
        _corners[1] = ToWorld(new(from.X, to.Y, 0));
        _corners[2] = ToWorld(new(to, 0));
        _corners[3] = ToWorld(new(to.X, from.Y, 0));
        return _corners;
    }

    /// <summary>Converts a pixel to a place in this rectangle, relative to its pivot. False: there is no such place, for example because the rectangle is seen
    /// from its edge or is behind the camera.</summary>
    public bool ScreenToLocal(Vector2 screen, out Vector2 local)
    {
        var isFlat = Matrix3x2.Invert(UiCamera.ToPixels(this, InWorld), out var back);
        local = isFlat ? Vector2.Transform(screen, back) : default;
        return isFlat;
    }

    /// <summary>Converts a place in this rectangle, relative to its pivot, to a pixel.</summary>
    public Vector2 LocalToScreen(Vector2 local) => Vector2.Transform(local, UiCamera.ToPixels(this, InWorld));

    /// <summary>True: a list scrolls in it, and fingers can take hold of its gaps, too.</summary>
    internal bool ShowsList { get; set; }

    /// <summary>True: all in it moves together by whole pixels. Otherwise, its parts would jostle while it scrolls.</summary>
    internal bool MovesWhole { get; set; }

    /// <summary>How many components of this rectangle set its size or the places of its children.</summary>
    internal int Arrangers { get; set; }
    internal bool AwaitsLayout { get; set; }

    /// <summary>The canvas, if this is the rectangle that fills the window.</summary>
    internal Canvas? Screen => IsTop && Get<Canvas>() is { World: false } canvas ? canvas : null;

    private protected override float Unit => IsTop ? 1 / PerUnit : 1;

    /// <summary>The canvas that it hangs on, if that stands in the world.</summary>
    internal Canvas? InWorld
    {
        get
        {
            Canvas? outermost = null;
            for (Node? above = this; above != null; above = above.Parent) outermost = above.Get<Canvas>() ?? outermost;
            return outermost is { World: true } ? outermost : null;
        }
    }

    private Vector2 Room => Parent is UiRect parent ? parent.Size : Vector2.Zero;

    /// <summary>Whether no other rectangle contains this one.</summary>
    internal bool IsTop
    {
        get
        {
            for (var above = Parent; above != null; above = above.Parent)
                if (above is UiRect) return false;
            return true;
        }
    }

    internal override void MoveIn(Node? parent, Vector3 local)
    {
        _depth = local.Z;
        Anchored = new Vector2(local.X, local.Y) - Origin(parent as UiRect);
        PoseChanged();
    }

    internal override void ArrangementChanged()
    {
        if (Arrangers > 0) Layout.Add(this);
    }

    /// <summary>Lays out again all that depends on its size.</summary>
    internal void Resized()
    {
        PoseChanged();
        if (!IsPlaced) return;
        if (Arrangers > 0) Layout.Add(this);
        if (Parent is UiRect { Arrangers: > 0 } parent) Layout.Add(parent);
        StretchChildren();
    }

    internal override void RememberPose()
    {
        base.RememberPose();
        if (Parent?.Get<ScrollArea>() is { } list && list.Content == this) list.HangContent();
        _built = (AnchorMin, AnchorMax, Pivot, Anchored, SizeDelta, _depth);
    }

    internal override void RestorePose()
    {
        base.RestorePose();
        (AnchorMin, AnchorMax, Pivot, Anchored, SizeDelta, _depth) = _built;
    }

    internal override void TakePose(Node original)
    {
        base.TakePose(original);
        if (original is not UiRect rect) return;
        AnchorMin = rect.AnchorMin;
        AnchorMax = rect.AnchorMax;
        Pivot = rect.Pivot;
        Anchored = rect.Anchored;
        SizeDelta = rect.SizeDelta;
        _depth = rect._depth;
    }

    private void StretchChildren()
    {
        foreach (var child in Children)
        {
            if (child is not UiRect rect || rect.AnchorMin == rect.AnchorMax) continue;
            if (rect.Arrangers > 0) Layout.Add(rect);
            rect.StretchChildren();
        }
    }

    /// <summary>The way from the parent's pivot to the point from which <c>Anchored</c> is measured. This point divides the room between the anchors as the
    /// pivot divides the rectangle.</summary>
    private Vector2 Origin(UiRect? parent) =>
        parent == null ? Vector2.Zero : (Vector2.Lerp(AnchorMin, AnchorMax, Pivot) - parent.Pivot) * parent.Size;

    private void Span(Vector2 from, Vector2 to)
    {
        SizeDelta = to - from;
        Anchored = from + SizeDelta * Pivot;
    }

    private void Resize(ref Vector2 field, Vector2 value)
    {
        if (value == field) return;
        field = value;
        Resized();
    }
}
