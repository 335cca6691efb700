using System.Numerics;

namespace Draskel.Engine;

/// Gives rectangles their places or sizes. Dead and inactive ones take no room.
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

    /// The size that the content needs. Zero on an axis where the rectangle decides.
    internal abstract Vector2 Needs(UiRect rect);

    private protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsOn && Node is UiRect rect) Layout.Add(rect);
    }

    private protected static bool TakesRoom(Node child) => child is UiRect { Active: true };

    /// Puts the child's top left corner at this distance from its parent's: `corner` counts to the right and down.
    private protected static void Put(UiRect child, Vector2 corner)
    {
        child.AnchorMin = child.AnchorMax = Corner.TopLeft;
        var size = child.SizeDelta;
        child.Anchored = new(corner.X + size.X * child.Pivot.X, -corner.Y - size.Y * (1 - child.Pivot.Y));
    }
}

/// Places its children in cells, in reading order.
public class Grid : AutoLayout
{
    public Vector2 CellSize { get; set => Set(ref field, value); } = new(100);
    public Vector2 Spacing { get; set => Set(ref field, value); }

    /// Zero: as many as fit.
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

    int ColumnsIn(UiRect rect) =>
        Columns > 0 ? Columns : Math.Max(1, (int)((rect.Size.X + Spacing.X + .01f) / MathF.Max(1, CellSize.X + Spacing.X)));
}

/// Places its children beside or below each other. Across the row each keeps the place that it gives itself.
public class Row : AutoLayout
{
    public bool Vertical { get; set => Set(ref field, value); }
    public float Spacing { get; set => Set(ref field, value); }

    /// Room before the first child, on the left or on top.
    public float PaddingLeft { get; set => Set(ref field, value); }

    /// Where the children stand if there is more room than they need: 0 at the beginning, 1 at the end.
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

    float Length(Vector2 size) => Vertical ? size.Y : size.X;

    /// Puts the child at `pen`, and returns where it ends.
    float Put(UiRect child, float pen)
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

/// Makes its rectangle as large as what is in it: a row, a grid or a text. Switching it off and on measures again.
/// Where the rectangle is stretched between its anchors it stays as it is.
public class Fitter : AutoLayout
{
    /// Room on each side of the content.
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
