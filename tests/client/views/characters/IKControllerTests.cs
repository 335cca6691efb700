using System.Numerics;

namespace Draskel.Client.Tests;

public sealed class IKControllerTests : ClientTest
{
    private readonly IKController _controller = CharacterView.Build().IKController;
    private readonly Node _other = new() { LocalPosition = new(4, 1, 0), LocalEuler = new(0, 90, 0) };

    public IKControllerTests()
    {
        Scenes.Add(_controller.Node);
        Scenes.Add(_other);
        Frame(seconds: 1f / 16);
    }

    private IKController.IKSetting Hand => _controller.GetIKSetting(IKGoal.RightHand)!;

    [Theory]
    [InlineData(-1, 4, 90)]
    [InlineData(0, 0, 0)]
    [InlineData(32, 2, 2)]   // the same number counts units and degrees
    public void A_target_mimics_at_its_speed_and_stays_when_it_is_let_go(float speed, float x, float yaw)
    {
        Hand.SetTargetPosition(new(0, 2, 0), isLocal: false);
        Hand.SetMimicSpeed(speed);
        Hand.SetTransformToMimic(_other, Vector3.UnitY);
        _controller.UpdateIKTargets();

        Hand.SetTransformToMimic(null);
        _other.Position = default;
        _controller.UpdateIKTargets();
        Assert.Equal(0, Vector3.Distance(new(x, 2, 0), Hand.Target.Position), .001f);
        Assert.Equal(yaw, Hand.Target.Euler.Y, .1f);
    }

    [Fact]
    public void Looking_wins_over_a_mimicked_turn_and_keeps_the_hand_upright()
    {
        var seen = new Node { LocalPosition = Hand.Bone.Position - 5 * Vector3.UnitX };
        Hand.SetTransformToMimic(_other);
        Hand.SetTransformToLookAt(seen);
        _controller.UpdateIKTargets();
        Assert.Equal(0, Vector3.Distance(-Vector3.UnitX, Hand.Target.Forward), .001f);
        Assert.Equal(1, Hand.Target.Up.Y, .001f);
    }

    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 60)]
    public void A_move_that_overrides_ends_a_running_turn(bool shallOverride, float yaw)
    {
        Hand.SetTargetRotation(Angles.Rotation(0, 60, 0), isLocal: true, 1);
        Hand.SetTargetPosition(Vector3.One, isLocal: true, 1, shallOverride);
        Assert.Equal(yaw, Hand.Target.LocalEuler.Y, .1f);
    }
}
