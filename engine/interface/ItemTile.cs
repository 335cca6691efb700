using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// <summary>An item in a grid. Its marks stay upright when it is turned by a quarter.</summary>
public class ItemTile : Control
{
    private double _movedAt = double.NegativeInfinity, _foundAt = double.NegativeInfinity;

    public ItemLook Look { get; set; }

    /// <summary>Whether the player is moving the item. Its tile then floats a little up and left of its place.</summary>
    public bool Held
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            _movedAt = Clock.Now;
        }
    }

    public bool Chosen { get; set; }

    /// <summary>Whether the player can't drop the item at the place where he holds it.</summary>
    public bool IsForbidden { get; set; }

    /// <summary>How far the player's search for this item has come, from 0 to 1. Below 1, a lid hides everything but the item's size. At 1, the lid
    /// lifts.</summary>
    public float Searched
    {
        get;
        set
        {
            if (field < 1 && value >= 1) _foundAt = Clock.Now;
            field = value;
        }
    } = 1;

    private protected override bool IsFocused => Chosen || base.IsFocused;

    protected internal override void Paint(Painter paint, Rect area)
    {
        var age = (float)(Clock.Now - _movedAt);
        var held = Held ? Tile.Lift(age) : Tile.Settle(age);
        var right = Node.Right;
        var turned = MathF.Atan2(right.Y, right.X);
        using var upright = paint.Turned(area.Centre, turned);
        var cells = MathF.Abs(right.Y) > .5f ? Rect.Around(area.Centre, area.Height, area.Width) : area;
        if (Searched < 1)
        {
            HiddenItemCover.Draw(paint, cells, Searched);
            PaintedButton.FocusRing(paint, cells.Inset(Slot.Gap), Theme.Round, NextState().Focused, 7);
            return;
        }
        Tile.Draw(paint, area, Look, NextState(), held, turned / (MathF.PI / 2));
        HiddenItemCover.DrawLifting(paint, cells, (float)(Clock.Now - _foundAt));
        if (!IsForbidden) return;
        var corner = new Vector2(cells.Right - Tile.HeldOffset * (1 + held), cells.Y + Tile.HeldOffset * (1 - held));
        paint.Icon(Icon.Ban, Theme.LargeIcon, corner, Theme.Danger.Lighter(.1f));
    }
}
