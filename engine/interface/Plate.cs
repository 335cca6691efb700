using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

public enum PlateStyle
{
    /// <summary>Floats over the screen with a shadow.</summary>
    Panel,

    /// <summary>A dark, slightly transparent background for texts and buttons that lie directly over the game's world.</summary>
    Glass,

    /// <summary>A darker field in a panel, for a row or a group.</summary>
    Field,

    /// <summary>Between two screens: everything behind it goes dark.</summary>
    Dim,

    /// <summary>Like <c>Dim</c>, but hardly anything shows through. For texts that lie on it without a panel.</summary>
    Dark,
}

/// <summary>A ground on which other things lie.</summary>
public class Plate(PlateStyle ground = PlateStyle.Panel) : Graphic
{
    public PlateStyle Ground { get; set; } = ground;

    /// <summary>The radius of the corners of <c>Glass</c> and <c>Field</c>. At half the height, the plate has round ends.</summary>
    public float Radius { get; set; } = Theme.Round;

    protected internal override void Paint(Painter paint, Rect area)
    {
        switch (Ground)
        {
            case PlateStyle.Panel: paint.Panel(area); break;
            case PlateStyle.Glass: paint.Glass(area, Radius); break;
            case PlateStyle.Field: paint.Field(area, Radius); break;
            case PlateStyle.Dim: paint.Fill(area, 0, Theme.Dim); break;
            case PlateStyle.Dark: paint.Fill(area, 0, Theme.Dim with { A = 230 }); break;
        }
    }
}
