using System.Numerics;
using Draskel.Engine.Effects;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

/// A ribbon through points.
public class Line : Component, IDrawnShape
{
    /// Whether the points are places in the world or in the node.
    public bool World { get; set; } = true;
    public List<Vector3> Points { get; set; } = [];
    public Gradient Gradient { get; set; } = new(new(0, Color.White), new(1, Color.White));

    /// Setting one rewrites the gradient to two keys.
    public Color Start { get => Gradient.At(0); set => Gradient = new(new(0, value), new(1, End)); }
    public Color End { get => Gradient.At(1); set => Gradient = new(new(0, Start), new(1, value)); }

    /// In units, times the factor.
    public float Width { get; set; } = .06f;
    public float WidthFactor { get; set; } = 1;

    /// 0 covers what is behind, 1 only adds light.
    public float Adds { get; set; }

    internal override void SwitchedOn() => Drawn.Shapes.Add(this);
    internal override void SwitchedOff() => Drawn.Shapes.Remove(this);

    void IDrawnShape.Draw(Stage stage)
    {
        var steps = Points.Count - 1;
        for (var i = 0; i < steps; i++)
            stage.Effects.Ribbon(At(i), At(i + 1), Width * WidthFactor, Width * WidthFactor,
                Gradient.At((float)i / steps), Gradient.At((i + 1f) / steps), Adds);
    }

    Vector3 At(int point) => Mirror.Of(World ? Points[point] : Node.ToWorld(Points[point]));
}
