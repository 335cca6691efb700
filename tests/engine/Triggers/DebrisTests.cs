using System.Numerics;

namespace Draskel.Engine.Tests.Triggers;

public sealed class DebrisTests : FrameTest
{
    static readonly Mesh lid = Mesh.Built(shape => shape.At(0, 0, 0).Box(1, .1f, .6f));

    [Fact]
    public void A_lid_flies_bounces_once_and_lies_flat()
    {
        var node = InScene(new Node("lid") { LocalPosition = new(.3f, 1, 0), Components = { new Renderer { Mesh = lid }, new Debris() } });
        Frame(30);
        Assert.Equal(new(.3f, 1, 0), node.Position);

        node.Get<Debris>()!.Explode(8, new(0, .5f, 0), 4, .5f);
        var (highest, bounces, speed) = (0f, 0, 0f);
        for (var i = 0; i < 300; i++)
        {
            var before = node.Position.Y;
            Frame();
            if (speed < 0 && node.Position.Y > before + .01f) bounces++;
            speed = node.Position.Y - before;
            highest = MathF.Max(highest, node.Position.Y);
            Assert.True(node.Get<Renderer>()!.Bounds.Min.Y > -.001f, "It sank into the ground.");
        }
        Assert.True(highest > 1.5f && node.Position.X > .8f, $"It flew to {node.Position}, {highest} high.");
        Assert.Equal(1, bounces);
        Assert.Contains(new[] { node.Up, node.Right, node.Forward }, axis => MathF.Abs(axis.Y) > .999f);

        var resting = node.World;
        Frame(30);
        Assert.Equal(resting, node.World);
    }

    [Fact]
    public void What_lies_too_far_away_stays()
    {
        var node = InScene(new Node("lid") { LocalPosition = new(9, 1, 0), Components = { new Debris() } });
        node.Get<Debris>()!.Explode(8, default, 4, 1);
        Frame(30);
        Assert.Equal(new(9, 1, 0), node.Position);
    }
}
