using System.Numerics;

namespace Draskel.Engine;

/// <summary>Where a rectangle hangs in its parent: on a corner, an edge or the middle, or stretched between them. X and y lead from there to the rectangle's
/// pivot, which is its centre by default; x to the right, y up.</summary>
public readonly record struct At(Vector2 Min, Vector2 Max, Vector2 Anchored, Vector2 SizeDelta)
{
    public static At TopLeft(float x, float y, float width, float height) => On(Corner.TopLeft, x, y, width, height);
    public static At Top(float x, float y, float width, float height) => On(Corner.Top, x, y, width, height);
    public static At TopRight(float x, float y, float width, float height) => On(Corner.TopRight, x, y, width, height);
    public static At Left(float x, float y, float width, float height) => On(Corner.Left, x, y, width, height);
    public static At Middle(float x, float y, float width, float height) => On(Corner.Middle, x, y, width, height);
    public static At Right(float x, float y, float width, float height) => On(Corner.Right, x, y, width, height);
    public static At BottomLeft(float x, float y, float width, float height) => On(Corner.BottomLeft, x, y, width, height);
    public static At Bottom(float x, float y, float width, float height) => On(Corner.Bottom, x, y, width, height);
    public static At BottomRight(float x, float y, float width, float height) => On(Corner.BottomRight, x, y, width, height);

    /// <summary>In the middle of its parent, or wherever a row or grid puts it.</summary>
    public static At Size(float width, float height) => Middle(0, 0, width, height);

    public static At On(Vector2 corner, float x, float y, float width, float height) =>
        new(corner, corner, new(x, y), new(width, height));

    /// <summary>As large as its parent, but for these gaps.</summary>
    public static At Full(float gap = 0) => Full(gap, gap, gap, gap);

    public static At Full(float left, float top, float right, float bottom) =>
        new(Vector2.Zero, Vector2.One, new((left - right) / 2, (bottom - top) / 2), new(-left - right, -top - bottom));
}

/// <summary>Places in a rectangle, as shares of its size from the bottom left.</summary>
public static class Corner
{
    public static readonly Vector2
        TopLeft = new(0, 1), Top = new(.5f, 1), TopRight = new(1, 1),
        Left = new(0, .5f), Middle = new(.5f, .5f), Right = new(1, .5f),
        BottomLeft = new(0, 0), Bottom = new(.5f, 0), BottomRight = new(1, 0);
}
