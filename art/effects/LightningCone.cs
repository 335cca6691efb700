using System.Numerics;
using Draskel.Engine.Rendering;
using Draskel.Engine.Shapes;

namespace Draskel.Art;

/// <summary>Lightning that strikes ahead of its node while it is enabled.</summary>
public class LightningCone : DrawnShape
{
    private const int Bolts = 7, StrikesASecond = 16;

    public float Range { get; set; } = 5;

    /// <summary>Half of the cone's angle, in degrees.</summary>
    public float Angle { get; set; } = 25;

    /// <summary>Gets the direction and full length of a flash, and returns how far the flash comes before an obstacle stops it. Null: nothing stops the
    /// flashes.</summary>
    public Func<Vector3, float, float>? FreeLength { get; set; }

    protected override void Draw(Stage stage)
    {
        var strike = (int)(Clock.Time * StrikesASecond);
        var from = AxisConversion.Of(Node.Position);
        for (var i = 0; i < Bolts; i++)
        {
            float aside = ((i + ValueNoise.At(strike, i)) / Bolts * 2 - 1) * Angle, length = Range * (.7f + .3f * ValueNoise.At(strike, i + 20));
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(aside));
            var direction = Node.Forward * cos + Node.Right * sin;
            var to = AxisConversion.Of(Node.Position + direction * (FreeLength?.Invoke(direction, length) ?? length));
            Lightning.Draw(stage, from, to, .11f, strike * 10 + i);
            stage.Effects.Face(EffectShape.Star, to, .22f, new(0xD8F4FF), ValueNoise.At(strike, i + 40) * MathF.Tau);
        }
        var end = AxisConversion.Of(Node.Position + Node.Forward * Range);
        stage.Lamps.Add(Vector3.Lerp(from, end, .4f), Range * .8f, new(.5f, 1.1f, 1.8f));
    }
}
