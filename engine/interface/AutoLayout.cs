using System.Numerics;

namespace Draskel.Engine;

/// <summary>Sets the places or sizes of rectangles. Destroyed and inactive rectangles take no room.</summary>
public abstract class AutoLayout : Component
{
    internal override void SwitchedOn()
    {
        if (Node is not UiRect rect) return;
        rect.Arrangers++;
        Layout.Add(rect);
    }

    internal override void SwitchedOff()
    {
        if (Node is UiRect rect) rect.Arrangers--;
    }

    internal abstract void Arrange(UiRect rect);

    /// <summary>The size that the content needs. 0: on this axis the rectangle's own size counts.</summary>
    internal abstract Vector2 Needs(UiRect rect);

    private protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsOn && Node is UiRect rect) Layout.Add(rect);
    }

    private protected static bool TakesRoom(Node child) => child is UiRect { Active: true };

    /// <summary>Puts the child's top left corner at this distance from its parent's: <c>corner</c> counts to the right and down.</summary>
    private protected static void Put(UiRect child, Vector2 corner)
    {
        child.AnchorMin = child.AnchorMax = Corner.TopLeft;
        var size = child.SizeDelta;
        child.Anchored = new(corner.X + size.X * child.Pivot.X, -corner.Y - size.Y * (1 - child.Pivot.Y));
    }
}

/// <summary>Places its children in cells, in reading order.</summary>
public class Grid : AutoLayout
{
    public Vector2 CellSize { get; set => Set(ref field, value); } = new(100);
    public Vector2 Spacing { get; set => Set(ref field, value); }

    /// <summary>Zero: as many as fit.</summary>
    public int Columns { get; set => Set(ref field, value); }

    internal override void Arrange(UiRect rect)
    {
        var place = 0;
        var columns = ColumnsIn(rect);
        foreach (var child in rect.Below)
        {
            if (!TakesRoom(child)) continue;
            var cell = (UiRect)child;
            cell.SizeDelta = CellSize;
            Put(cell, new Vector2(place % columns, place / columns) * (CellSize + Spacing));
            place++;
        }
    }

    internal override Vector2 Needs(UiRect rect)
    {
        var count = 0;
        foreach (var child in rect.Below) if (TakesRoom(child)) count++;
        var columns = ColumnsIn(rect);
        var cells = new Vector2(Columns, (count + columns - 1) / columns);
        return Vector2.Max(Vector2.Zero, cells * (CellSize + Spacing) - Spacing);
    }

    private int ColumnsIn(UiRect rect) =>
        Columns > 0 ? Columns : Math.Max(1, (int)((rect.Size.X + Spacing.X + .01f) / MathF.Max(1, CellSize.X + Spacing.X)));
}

/// <summary>Places its children beside each other or, if <c>Vertical</c> is true, below each other. It sets only where they stand in this direction. In the
/// other direction, each child keeps its own place.</summary>
public class Row : AutoLayout
{
    public bool Vertical { get; set => Set(ref field, value); }
    public float Spacing { get; set => Set(ref field, value); }

    /// <summary>Room before the first child, on the left or on top.</summary>
    public float PaddingLeft { get; set => Set(ref field, value); }

    /// <summary>Where the children stand if there is more room than they need: 0 at the beginning, 1 at the end.</summary>
    public float Align { get; set => Set(ref field, value); }

    internal override void Arrange(UiRect rect)
    {
        var size = Length(rect.Size);
        var pen = PaddingLeft + MathF.Max(0, size - Length(Needs(rect))) * Align;
        foreach (var child in rect.Below)
        {
            if (!TakesRoom(child)) continue;
            pen = Put((UiRect)child, pen) + Spacing;
        }
    }

    internal override Vector2 Needs(UiRect rect)
    {
        var length = PaddingLeft - Spacing;
        foreach (var child in rect.Children)
            if (TakesRoom(child)) length += Length(((UiRect)child).SizeDelta) + Spacing;
        length = MathF.Max(PaddingLeft, length);
        return Vertical ? new(0, length) : new(length, 0);
    }

    private float Length(Vector2 size) => Vertical ? size.Y : size.X;

    /// <summary>Puts the child at <c>pen</c>, and returns where it ends.</summary>
    private float Put(UiRect child, float pen)
    {
        var size = child.SizeDelta;
        if (Vertical)
        {
            child.AnchorMin = child.AnchorMin with { Y = 1 };
            child.AnchorMax = child.AnchorMax with { Y = 1 };
            child.Anchored = child.Anchored with { Y = -pen - size.Y * (1 - child.Pivot.Y) };
            return pen + size.Y;
        }
        child.AnchorMin = child.AnchorMin with { X = 0 };
        child.AnchorMax = child.AnchorMax with { X = 0 };
        child.Anchored = child.Anchored with { X = pen + size.X * child.Pivot.X };
        return pen + size.X;
    }
}

/// <summary>Makes its rectangle as large as what is in it: a row, a grid or a text. Switching it off and on measures again.
/// Where the rectangle is stretched between its anchors it stays as it is.</summary>
public class Fitter : AutoLayout
{
    /// <summary>Room on each side of the content.</summary>
    public Vector2 Padding { get; set => Set(ref field, value); }

    internal override void Arrange(UiRect rect)
    {
        var needs = Needs(rect);
        var size = rect.SizeDelta;
        if (needs.X > 0 && rect.AnchorMin.X == rect.AnchorMax.X) size.X = needs.X + 2 * Padding.X;
        if (needs.Y > 0 && rect.AnchorMin.Y == rect.AnchorMax.Y) size.Y = needs.Y + 2 * Padding.Y;
        rect.SizeDelta = size;
    }

    internal override Vector2 Needs(UiRect rect)
    {
        Vector2 needs = default;
        foreach (var component in rect.Components)
            if (component is AutoLayout { IsOn: true } and not Fitter) needs = Vector2.Max(needs, ((AutoLayout)component).Needs(rect));
            else if (component is Text { IsOn: true } text)
                needs = Vector2.Max(needs, text.Wraps ? new(0, text.NaturalSize.Y) : text.NaturalSize);
        return needs;
    }
}
