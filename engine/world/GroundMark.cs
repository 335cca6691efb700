using System.Numerics;
using Draskel.Engine.Effects;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

public enum MarkShape { Disc, Ring, DashedRing, Glow, Square }

/// <summary>A sign or stain that lies flat on the ground below its node. The node's scale is its radius.</summary>
public class GroundMark : DrawnShape
{
    // How high marks lie, which is above rugs and paving, and how much higher each layer lies than the one before.
    private const float Height = .09f, LayerHeight = .003f;

    private static readonly EffectShape[] Shapes =
    [
        EffectShape.Disc, EffectShape.Ring, EffectShape.DashedRing, EffectShape.Glow, EffectShape.Plain,
    ];

    public MarkShape Shape { get; set; }
    public Color Color { get; set; } = Color.White;

    /// <summary>Where several marks lie at one place, the one with the highest layer is on top.</summary>
    public int Layer { get; set; }

    protected internal override void Draw(Stage stage)
    {
        var at = AxisConversion.Of(Node.Position) with { Y = Height + Layer * LayerHeight };
        Vector3 ahead = AxisConversion.Of(Node.Forward), right = Vector3.Normalize(new(-ahead.Z, 0, ahead.X));
        var size = Node.Scale;
        stage.Effects.Quad(Shapes[(int)Shape], at, right * size.X, Vector3.Cross(Vector3.UnitY, right) * size.Z, Color);
    }
}
