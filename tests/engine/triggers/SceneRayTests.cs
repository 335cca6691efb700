using System.Numerics;
using Draskel.Lockstep;

namespace Draskel.Engine.Tests.Triggers;

public sealed class SceneRayTests : FrameTest
{
    private static readonly StaticCollider[] Parts =
    [
        new() { Position = new(0, 1, 5), Extents = new(1, 1, 1), Layer = Layers.Walls },
        new() { Position = new(0, 1, 8), Extents = new(1, 1, 1), Layer = Layers.IgnoreRaycast },
        new() { Position = new(0, 1, 11), Type = ColliderShape.Sphere, Radius = 1, Layer = Layers.Props },
    ];

    [Fact]
    public void Without_a_session_there_is_nothing_to_hit()
    {
        Assert.False(SceneRays.Cast(Vector3.UnitY, -Vector3.UnitY, 5, out _));
        Assert.Empty(SceneRays.Overlap(default, 100));
    }

    [Theory]
    [InlineData("forward", 4, Layers.Walls)]
    [InlineData("down", 1, Layers.Floor)]
    [InlineData("up", -1, 0)]
    [InlineData("forward, wall open", 10, Layers.Props)]
    [InlineData("forward, layer 2 only", 7, Layers.IgnoreRaycast)]
    public void Rays_see_the_map_as_the_raid_has_it(string what, float distance, int layer)
    {
        Yard.Start(frame => frame.Physics.SetStaticEnabled(0, what != "forward, wall open"), Parts);
        Frame(5, 1f / 60);
        var direction = what == "down" ? -Vector3.UnitY : what == "up" ? Vector3.UnitY : Vector3.UnitZ;
        var mask = what.EndsWith("only") ? 1 << 2 : SceneRays.UsualMask;

        Assert.Equal(distance >= 0, SceneRays.Cast(new(0, 1, 0), direction, 20, out var hit, mask));
        if (distance < 0) return;
        Assert.Equal((distance, layer), (MathF.Round(hit.Distance, 2), hit.Layer));
        Assert.True(Vector3.Distance(-direction, hit.Normal) < .01f);
        Assert.Equal(layer != Layers.Floor, hit.Collider.Alive());
    }

    [Fact]
    public void Overlap_finds_the_parts_of_the_map_around_a_place()
    {
        Yard.Start(_ => { }, Parts);
        Frame(5, 1f / 60);
        Assert.Equal([5, 11], SceneRays.Overlap(new(0, 1, 7), 3.5f).Select(found => found.Node.Position.Z));
        Assert.Same(SceneRays.Overlap(new(0, 1, 5), 1)[0], SceneRays.Overlap(new(0, 1, 4), 1)[0]);
    }
}
