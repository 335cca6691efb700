using System.Numerics;
using Draskel.Engine.Rendering;
using Draskel.Engine.Shapes;
using Raylib_cs;

namespace Draskel.Engine.Effects;

/// <summary>Solid pieces of explosions and smoke: balls and clods, each with its own colour.</summary>
public sealed class SolidParticleList : IDisposable
{
    readonly GpuMesh ball = White().Ball(1, .94f, 1, 14).Upload(), clod = White().Box(1.3f, 1, 1.1f, .2f).Upload();
    readonly InstanceBatch balls, clods;

    public SolidParticleList() => (balls, clods) = (new(ball), new(clod));

    public void Clear()
    {
        balls.Clear();
        clods.Clear();
    }

    public void Ball(Vector3 at, float radius, Vector3 color, float glow = 0) =>
        balls.Add(Place.At(at, scale: radius).Painted(new(color, glow)));

    public void Clod(Vector3 at, float size, Vector3 color, float turn) =>
        clods.Add(Place.At(at, turn, turn * 1.4f, turn * .8f, size).Painted(new(color, 0)));

    public void Dispose()
    {
        balls.Dispose();
        clods.Dispose();
        Raylib.UnloadMesh(ball);
        Raylib.UnloadMesh(clod);
    }

    internal void Draw(WorldProgram program, ref DrawCount count)
    {
        balls.Draw(program, ref count);
        clods.Draw(program, ref count);
    }

    static ShapeBuilder White() => new ShapeBuilder { Shade = .08f }.Paint(0xFFFFFF, 0);
}
