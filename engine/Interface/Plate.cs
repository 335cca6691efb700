using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

public enum Ground
{
    /// Floats over the screen with a shadow.
    Panel,

    /// The ground of what is shown over the world.
    Glass,

    /// A darker field in a panel, for a row or a group.
    Field,

    /// Between two screens: everything behind it goes dark.
    Dim,
}

/// A ground on which other things lie.
public class Plate(Ground ground = Ground.Panel) : Graphic
{
    public Ground Ground { get; set; } = ground;

    /// Half the height makes a pill.
    public float Radius { get; set; } = Theme.Round;

    protected internal override void Paint(Painter paint, Rect area)
    {
        switch (Ground)
        {
            case Ground.Panel: paint.Panel(area); break;
            case Ground.Glass: paint.Glass(area, Radius); break;
            case Ground.Field: paint.Field(area, Radius); break;
            case Ground.Dim: paint.Fill(area, 0, Theme.Dim); break;
        }
    }
}
