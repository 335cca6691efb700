using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// An item in a grid. Its marks stay upright when it is turned by a quarter.
public class ItemTile : Control
{
    double movedAt = double.NegativeInfinity;

    public ItemLook Look { get; set; }

    /// Floats a little up and left of where it is.
    public bool Held
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            movedAt = Clock.Now;
        }
    }

    public bool Chosen { get; set; }

    private protected override bool IsFocused => Chosen || base.IsFocused;

    protected internal override void Paint(Painter paint, Rect area)
    {
        var age = (float)(Clock.Now - movedAt);
        var held = Held ? Tile.Lift(age) : Tile.Settle(age);
        var right = Node.Right;
        var turned = MathF.Atan2(right.Y, right.X);
        using var upright = paint.Turned(area.Centre, turned);
        Tile.Draw(paint, area, Look, NextState(), held, turned / (MathF.PI / 2));
    }
}
