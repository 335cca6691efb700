using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Effects;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

public enum LineStyle
{
    Plain,

    /// <summary>Thick at its end, thin at its start, with a bright core: a shot on its way.</summary>
    Shot,
}

/// <summary>A ribbon through points.</summary>
public class Line : DrawnShape
{
    /// <summary>Points after these aren't drawn.</summary>
    private const int MostPoints = 128;

    /// <summary>True: the points are places in the world. False: they are relative to the node.</summary>
    public bool World { get; set; } = true;
    public List<Vector3> Points { get; set; } = [];
    public Gradient Gradient { get; set; } = new(new(0, Color.White), new(1, Color.White));

    /// <summary>The gradient's first colour. Setting <c>Start</c> or <c>End</c> replaces the gradient by one with only these two colours.</summary>
    public Color Start { get => Gradient.At(0); set => Gradient = new(new(0, value), new(1, End)); }
    public Color End { get => Gradient.At(1); set => Gradient = new(new(0, Start), new(1, value)); }

    public LineStyle Style { get; set; }

    /// <summary>In units, times <c>WidthFactor</c>.</summary>
    public float Width { get; set; } = .06f;
    public float WidthFactor { get; set; } = 1;

    /// <summary>Fades a plain line as a whole, without a new gradient in each frame.</summary>
    public float Alpha { get; set; } = 1;

    protected internal override void Draw(Stage stage)
    {
        if (Points.Count < 2) return;
        if (Style == LineStyle.Shot)
        {
            stage.Effects.Tracer(At(0), At(Points.Count - 1), Width * WidthFactor, End);
            return;
        }

        Span<RibbonPoint> ribbon = stackalloc RibbonPoint[Math.Min(Points.Count, MostPoints)];
        for (var i = 0; i < ribbon.Length; i++)
            ribbon[i] = new(At(i), Width * WidthFactor, Gradient.At(i / (ribbon.Length - 1f)).Fade(Alpha));
        stage.Effects.Ribbon(ribbon);
    }

    private Vector3 At(int point) => AxisConversion.Of(World ? Points[point] : Node.ToWorld(Points[point]));
}
