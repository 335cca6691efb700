using System.Numerics;
using Draskel.Engine.Rendering;
using Draskel.Engine.Shapes;

namespace Draskel.Art;

public static class Lightning
{
    private const int Bends = 4;

    /// <summary>A jagged flash between two points. Its shape depends on <c>seed</c>: with about 18 new seeds a second it flickers.</summary>
    public static void Draw(Stage stage, Vector3 from, Vector3 to, float width, int seed)
    {
        var reach = Vector3.Distance(from, to) * .16f;
        Span<Vector3> bends = stackalloc Vector3[Bends + 1];
        bends[0] = from;
        var last = from;
        for (var i = 1; i <= Bends; i++)
        {
            var next = Vector3.Lerp(from, to, i / (float)Bends);
            if (i < Bends)
                next += reach * new Vector3(ValueNoise.At(seed, i) - .5f, ValueNoise.At(seed, i + 9) - .5f, ValueNoise.At(seed, i + 19) - .5f) * 2;
            stage.Effects.Line(EffectShape.Plain, last, next, width, new(0x3FA8FF));
            if (i < Bends) stage.Effects.Face(EffectShape.Disc, next, width / 2, new(0x3FA8FF));
            bends[i] = next;
            last = next;
        }
        for (var i = 0; i < Bends; i++) stage.Effects.Line(EffectShape.Plain, bends[i], bends[i + 1], width * .4f, new(0xF2FCFF));
    }
}
