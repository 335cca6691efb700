using System.Numerics;
using Draskel.Engine.Rendering;
using Draskel.Engine.Shapes;
using Raylib_cs;

namespace Draskel.Engine.Effects;

/// <summary>Solid pieces of explosions and smoke: balls and clods, each with its own colour.</summary>
public sealed class SolidParticleList : IDisposable
{
    private readonly GpuMesh _ball = White().Ball(1, .94f, 1, 14).Upload(), _clod = White().Box(1.3f, 1, 1.1f, .2f).Upload();
    private readonly InstanceBatch _balls, _clods;

    public SolidParticleList() => (_balls, _clods) = (new(_ball), new(_clod));

    public void Clear()
    {
        _balls.Clear();
        _clods.Clear();
    }

    public void Ball(Vector3 at, float radius, Vector3 color, float glow = 0) =>
        _balls.Add(Place.At(at, scale: radius).Painted(new(color, glow)));

    public void Clod(Vector3 at, float size, Vector3 color, float turn) =>
        _clods.Add(Place.At(at, turn, turn * 1.4f, turn * .8f, size).Painted(new(color, 0)));

    public void Dispose()
    {
        _balls.Dispose();
        _clods.Dispose();
        Raylib.UnloadMesh(_ball);
        Raylib.UnloadMesh(_clod);
    }

    internal void Draw(WorldProgram program, ref DrawCount count)
    {
        _balls.Draw(program, ref count);
        _clods.Draw(program, ref count);
    }

    private static ShapeBuilder White() => new ShapeBuilder { Shade = .08f }.Paint(0xFFFFFF, 0);
}
