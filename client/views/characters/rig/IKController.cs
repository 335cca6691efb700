using Draskel.Engine.Figures;

namespace Draskel.Client;

/// Makes hands and feet reach for their targets, and the head look at its own. Disabled, it leaves the figure to its clips.
public sealed partial class IKController : IKPass
{
    /// As a speed or a duration.
    public const float AtOnce = -1;

    public required LookAtIKSetting LookAtIkSetting { get; init; }
    public List<IKSetting> _ikSettings { get; init; } = [];

    /// For all four limbs and the head of a figure, without any weight yet. The targets are put below the figure's node.
    public static IKController For(Node figure, Skeleton skeleton)
    {
        return new()
        {
            LookAtIkSetting = new() { Bone = skeleton[Part.Head], Target = NewTarget("Look", skeleton[Part.Head]) },
            _ikSettings = [.. Enum.GetValues<IKGoal>().Select(goal => new IKSetting(goal, skeleton.End(goal), NewTarget($"{goal}", skeleton.End(goal))))],
        };

        Node NewTarget(string name, Node bone)
        {
            var target = new Node($"{name} target") { LocalPosition = figure.ToLocal(bone.Position) };
            figure.Add(target);
            return target;
        }
    }

    public IKSetting? GetIKSetting(IKGoal goal)
    {
        foreach (var setting in _ikSettings)
            if (setting.AvatarIKGoal == goal) return setting;
        return null;
    }

    /// Its owner calls it once a frame, before the figure is posed.
    public void UpdateIKTargets()
    {
        foreach (var setting in _ikSettings) setting.Update(Node.Up);
        LookAtIkSetting.Update();
    }

    public override void OnPose(LimbGoals goals)
    {
        foreach (var setting in _ikSettings)
            goals.Limb(setting.AvatarIKGoal, setting.Goal, setting.positionWeight, setting.Target.Rotation, setting.rotationWeight);
        goals.LookAt(LookAtIkSetting.Goal, LookAtIkSetting.headWeight, LookAtIkSetting.bodyWeight);
    }

    static Vector3 Towards(Vector3 from, Vector3 to, float speed)
    {
        var step = speed * Clock.Delta;
        return speed == AtOnce || Vector3.Distance(from, to) <= step ? to : from + (to - from).SetMagnitude(step);
    }

    /// Speed: degrees a second.
    static Quaternion Towards(Quaternion from, Quaternion to, float speed)
    {
        var likeness = MathF.Abs(Quaternion.Dot(from, to));
        if (speed == AtOnce || likeness > .999999f) return to;
        return Quaternion.Slerp(from, to, MathF.Min(1, speed * Clock.Delta / float.RadiansToDegrees(2 * MathF.Acos(likeness))));
    }

    static Vector3 Mixed(Vector3 wanted, Vector3 other, bool otherX, bool otherY, bool otherZ) =>
        new(otherX ? other.X : wanted.X, otherY ? other.Y : wanted.Y, otherZ ? other.Z : wanted.Z);
}
