using System.Numerics;

namespace Draskel.Engine;

/// Places its children in cells, in reading order.
public class Grid : Component
{
    public Vector2 CellSize { get; set; } = new(100);
    public Vector2 Spacing { get; set; }

    /// Zero: as many as fit.
    public int Columns { get; set; }
}

/// Places its children beside or below each other.
public class Row : Component
{
    public bool Vertical { get; set; }
    public float Spacing { get; set; }
    public float PaddingLeft { get; set; }
}

/// Makes its rectangle as large as what is in it. Switching it off and on measures anew.
public class Fitter : Component;

/// Says how the layout above treats this rectangle.
public class LayoutItem : Component
{
    public bool Ignore { get; set; }
}
