namespace Draskel.Engine.Tests.Triggers;

public sealed class DebrisTests : FrameTest
{
    private static readonly Mesh Lid = Mesh.Built(shape => shape.At(0, 0, 0).Box(1, .1f, .6f));

    [Theory]
    [InlineData(1)]
    [InlineData(301)]   // spins so that it lands on a corner
    public void A_lid_flies_bounces_once_and_lies_flat(int seed)
    {
        ClientRandom.Seed(seed);
        var node = InScene(new Node("lid") { LocalPosition = new(.3f, 1, 0), Components = { new Renderer { Mesh = Lid }, new Debris() } });
        Frame(30);
        Assert.Equal(new(.3f, 1, 0), node.Position);

        node.Get<Debris>()!.Explode(8, new(0, .5f, 0), 4, .5f);
        var (highest, bounces, isOnGround) = (0f, 0, false);
        for (var i = 0; i < 300; i++)
        {
            Frame();

            // Looks for bounces by the lid's lowest point. Its middle wouldn't show them: that also rises when a corner turns into the ground.
            var gap = node.Get<Renderer>()!.Bounds.Min.Y;
            Assert.True(gap > -.001f, "It sank into the ground.");
            if (isOnGround && gap > .001f) bounces++;
            isOnGround = gap <= .001f;
            highest = MathF.Max(highest, node.Position.Y);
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
