namespace Draskel.Engine.Tests.World;

public sealed class CameraRigTests : FrameTest
{
    private readonly Node _game;

    public CameraRigTests() => _game = InScene(new Node("Game") { new Camera() });

    private static VirtualCamera At(float x, int priority) =>
        InScene(new Node { LocalPosition = new(x, 0, 0), Components = { new VirtualCamera { Priority = priority, FieldOfView = 40 + x } } })
            .Get<VirtualCamera>()!;

    [Fact]
    public void The_picture_glides_from_where_it_is_to_the_new_camera_wherever_that_goes()
    {
        var first = At(0, 10);
        var second = At(10, 0);
        Frame();
        CameraRig.BlendSeconds = 1;
        first.Priority = 0;
        second.Priority = 10;

        Frame(16);
        Assert.Equal(10 * .15625f, _game.Position.X, .01f);
        second.Node.Position = new(20, 0, 0);
        Frame(16);
        Assert.Equal((10, 45), (MathF.Round(_game.Position.X), MathF.Round(_game.Get<Camera>()!.FieldOfView)));
        Frame(32);
        Assert.Equal(20, _game.Position.X);
    }

    [Fact]
    public void On_a_tie_the_camera_raised_last_is_live()
    {
        var first = At(1, 10);
        At(2, 10);
        Frame();
        Assert.Equal(2, _game.Position.X);
        first.Priority = 10;
        Frame();
        Assert.Equal(1, _game.Position.X);
    }

    [Fact]
    public void A_camera_without_its_target_stays_where_it_is()
    {
        var target = InScene(new Node());
        var camera = At(0, 10);
        camera.Follow = target;
        camera.LookAt = target;
        camera.Offset = new(0, 10, -10);
        target.Position = new(5, 0, 5);
        Frame();
        Assert.Equal(new(5, 10, -5), _game.Position);
        Assert.Equal(45, _game.Euler.X, .01f);

        camera.Follow = null;
        camera.LookAt = null;
        target.Position = new(50, 0, 5);
        Frame();
        Assert.Equal(new(5, 10, -5), _game.Position);
    }

    [Fact]
    public void A_group_stands_at_its_weighted_middle_and_stays_there_when_nobody_counts()
    {
        Node one = InScene(new Node()), other = InScene(new Node { LocalPosition = new(4, 0, 0) });
        var group = InScene(new Node { new TargetGroup() }).Get<TargetGroup>()!;
        group.Members.Add(new() { Node = one, Weight = 1 });
        group.Members.Add(new() { Node = other, Weight = 3 });
        Frame();
        Assert.Equal(3, group.Node.Position.X);

        foreach (var member in group.Members) member.Weight = 0;
        other.Position = new(90, 0, 0);
        Frame();
        Assert.Equal(3, group.Node.Position.X);
    }

    [Fact]
    public void A_shake_begins_with_its_velocity_and_leaves_the_picture_where_it_was()
    {
        At(0, 10);
        var impulse = InScene(new Node { new CameraShake() }).Get<CameraShake>()!;
        Frame();
        impulse.Generate(new(.2f, 0, 0));
        impulse.Generate(new(.1f, 0, 0));
        Frame();
        Assert.Equal(.3f, _game.Position.X, .001f);
        Frame(40);
        Assert.Equal(0, _game.Position.X);
    }
}
