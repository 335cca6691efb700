using Draskel.Engine.Figures;

namespace Draskel.Client;

/// <summary>Makes hands and feet reach for their targets, and the head look at its own. Disabled, it leaves the figure to its clips.</summary>
public sealed partial class IKController : IKPass
{
    /// <summary>If this is given as a speed or a duration, the change happens at once.</summary>
    public const float AtOnce = -1;

    private const float BlendSeconds = .1f;

    public required LookAtIKSetting LookAt { get; init; }
    public List<IKSetting> IKSettings { get; init; } = [];

    /// <summary>Makes a controller for the limbs and the head of a figure. All weights are 0 at first, and the targets are put below the figure's
    /// node.</summary>
    public static IKController For(Node figure, Skeleton skeleton)
    {
        return new()
        {
            LookAt = new() { Bone = skeleton[Part.Head], Target = NewTarget("Look", skeleton[Part.Head]) },
            IKSettings = [.. Enum.GetValues<IKGoal>().Select(NewLimb)],
        };

        IKSetting NewLimb(IKGoal goal) => new(goal, skeleton.End(goal), NewTarget($"{goal}", skeleton.End(goal)));

        Node NewTarget(string name, Node bone)
        {
            var target = new Node($"{name} target") { LocalPosition = figure.ToLocal(bone.Position) };
            figure.Add(target);
            return target;
        }
    }

    public IKSetting? GetIKSetting(IKGoal goal)
    {
        foreach (var setting in IKSettings)
            if (setting.AvatarIKGoal == goal) return setting;
        return null;
    }

    /// <summary>Moves all targets. The figure's view calls this in each frame, before the figure is posed.</summary>
    public void UpdateIKTargets()
    {
        foreach (var setting in IKSettings) setting.Update(Node.Up);
        LookAt.Update();
    }

    public override void OnPose(LimbGoals goals)
    {
        foreach (var setting in IKSettings)
        {
            var weights = Eased(ref setting.ShownWeights, setting.PositionWeight, setting.RotationWeight);
            goals.Limb(setting.AvatarIKGoal, setting.Goal, weights.X, setting.Target.Rotation, weights.Y);
        }
        var look = Eased(ref LookAt.ShownWeights, LookAt.HeadWeight, LookAt.BodyWeight);
        goals.LookAt(LookAt.Goal, look.X, look.Y);
    }

    protected override void OnDisabled()
    {
        foreach (var setting in IKSettings) setting.ShownWeights = default;
        LookAt.ShownWeights = default;
    }

    private static Vector3 Towards(Vector3 from, Vector3 to, float speed)
    {
        var step = speed * Clock.Delta;
        return speed == AtOnce || Vector3.Distance(from, to) <= step ? to : from + (to - from).SetMagnitude(step);
    }

    /// <summary><c>speed</c>: degrees a second.</summary>
    private static Quaternion Towards(Quaternion from, Quaternion to, float speed) =>
        speed == AtOnce ? to : ViewPieces.RotateTowards(from, to, speed * Clock.Delta);

    /// <summary>Moves the shown weights towards the wanted ones, so that limbs don't jump when a weight changes at once.</summary>
    private static Vector2 Eased(ref Vector2 shown, float first, float second)
    {
        var step = Clock.Delta / BlendSeconds;
        return shown = new(ViewPieces.MoveTowards(shown.X, first, step), ViewPieces.MoveTowards(shown.Y, second, step));
    }

    private static Vector3 Mixed(Vector3 wanted, Vector3 other, bool otherX, bool otherY, bool otherZ) =>
        new(otherX ? other.X : wanted.X, otherY ? other.Y : wanted.Y, otherZ ? other.Z : wanted.Z);
}
