using System.Numerics;
using Draskel.Engine.Figures;

namespace Draskel.Engine;

/// <summary>Where a figure's hands and feet should be, and where it should look, in the world. With a weight of 0 a limb stays where the pose has it; with 1 it
/// reaches its goal.</summary>
public sealed class LimbGoals
{
    // At most how many degrees a figure turns its head or body towards a goal.
    private const float MostOfHead = 75, MostOfBody = 50;

    private record struct Goal(Vector3 Position, float Weight, Quaternion Rotation, float RotationWeight);

    internal static readonly LimbGoals None = new();

    private static readonly LimbGoals Asked = new();

    private readonly Goal[] _limbs = new Goal[4];
    private Skeleton _skeleton = null!;
    private Vector3 _pointToSee;
    private float _head, _body;
    private bool _isEmpty;

    /// <summary>Sets the goal of a hand or foot. If the hand holds the weapon, the weapon moves with it. <c>rotation</c> turns only the weapon, not the hand or
    /// foot: in the model, a hand is one part with its forearm, and a foot with its shin.</summary>
    public void Limb(IKGoal goal, Vector3 position, float weight, Quaternion rotation, float rotationWeight)
    {
        if (weight <= 0 && rotationWeight <= 0) return;
        _limbs[(int)goal] =
            new(_skeleton.Within(position), Math.Clamp(weight, 0, 1), _skeleton.Within(rotation), Math.Clamp(rotationWeight, 0, 1));
        _isEmpty = false;
    }

    public void LookAt(Vector3 point, float head, float body)
    {
        if (head <= 0 && body <= 0) return;
        _pointToSee = _skeleton.Within(point);
        _head = Math.Clamp(head, 0, 1);
        _body = Math.Clamp(body, 0, 1);
        _isEmpty = false;
    }

    /// <summary>Lets each <c>IKPass</c> on the animator's node set its goals. It can read where the pose has put the bones.</summary>
    internal static void Ask(Node node, Skeleton skeleton, in Pose pose)
    {
        Asked.Clear(skeleton);
        var components = node.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not IKPass { IsOn: true } pass) continue;
            try { pass.OnPose(Asked); }
            catch (Exception e) { Log.Exception(e, node); }
        }
        if (!Asked._isEmpty) skeleton.Stand(pose, Asked);
    }

    internal Vector3 Reach(IKGoal goal, Vector3 posed, float share = 1) =>
        Vector3.Lerp(posed, _limbs[(int)goal].Position, _limbs[(int)goal].Weight * share);

    /// <summary>Moves and turns the weapon so that its grip is where the hand shall be.</summary>
    internal Matrix4x4 Carry(IKGoal hand, in Matrix4x4 weapon, Vector3 grip, float hold)
    {
        ref readonly var goal = ref _limbs[(int)hand];
        if (hold <= 0 || goal.Weight <= 0 && goal.RotationWeight <= 0) return weapon;
        var size = new Vector3(weapon.M11, weapon.M12, weapon.M13).Length();
        var turn = Quaternion.CreateFromRotationMatrix(weapon * Matrix4x4.CreateScale(1 / size));
        turn = Quaternion.Slerp(turn, goal.Rotation, goal.RotationWeight * hold);
        var carried = Matrix4x4.CreateScale(size) * Matrix4x4.CreateFromQuaternion(turn);
        var at = Vector3.Lerp(Vector3.Transform(grip, weapon), goal.Position, goal.Weight * hold);
        carried.Translation = at - Vector3.Transform(grip, carried);
        return carried;
    }

    /// <summary>Turns the body to the left or right only: a figure that bent would seem to fall. The twist of its pose stays, as a hand couldn't reach the
    /// rifle without it.</summary>
    internal Matrix4x4 TurnBody(in Matrix4x4 chest) => Turn(chest, Vector3.UnitZ, _body, MostOfBody, new(1, 0, 1));
    internal Matrix4x4 TurnHead(in Matrix4x4 part) => Turn(part, new(part.M31, part.M32, part.M33), _head, MostOfHead, Vector3.One);

    private Matrix4x4 Turn(in Matrix4x4 part, Vector3 ahead, float weight, float most, Vector3 axes)
    {
        if (weight <= 0) return part;
        var joint = part.Translation;
        var wanted = (_pointToSee - joint) * axes;
        if (ahead.LengthSquared() < 1e-6f || wanted.LengthSquared() < 1e-6f) return part;

        ahead = Vector3.Normalize(ahead);
        wanted = Vector3.Normalize(wanted);
        var axis = Vector3.Cross(ahead, wanted);
        var angle = MathF.Atan2(axis.Length(), Vector3.Dot(ahead, wanted));
        if (angle < 1e-4f) return part;

        // For a point straight behind, both ways round are equally long. The figure then turns around the upright axis.
        axis = axis.LengthSquared() < 1e-8f ? Vector3.UnitY : Vector3.Normalize(axis);
        var turned = part * Matrix4x4.CreateFromAxisAngle(axis, MathF.Min(angle, float.DegreesToRadians(most)) * weight);
        turned.Translation = joint;
        return turned;
    }

    private void Clear(Skeleton of)
    {
        _skeleton = of;
        _isEmpty = true;
        _head = 0;
        _body = 0;
        _limbs.AsSpan().Clear();
    }
}
