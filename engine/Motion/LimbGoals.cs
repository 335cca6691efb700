using System.Numerics;
using Draskel.Engine.Figures;

namespace Draskel.Engine;

/// <summary>Where a figure's hands and feet should be, and where it should look, in the world. With a weight of 0 a limb stays where the pose has it; with 1 it
/// reaches its goal.</summary>
public sealed class LimbGoals
{
    // At most how many degrees a figure turns its head or body towards a goal.
    const float MostOfHead = 75, MostOfBody = 50;

    record struct Goal(Vector3 Position, float Weight, Quaternion Rotation, float RotationWeight);

    internal static readonly LimbGoals None = new();

    static readonly LimbGoals asked = new();

    readonly Goal[] limbs = new Goal[4];
    Skeleton skeleton = null!;
    Vector3 pointToSee;
    float head, body;
    bool isEmpty;

    /// <summary>Sets the goal of a hand or foot. If the hand holds the weapon, the weapon moves with it. <c>rotation</c> turns only the weapon, not the hand or
    /// foot: in the model, a hand is one part with its forearm, and a foot with its shin.</summary>
    public void Limb(IKGoal goal, Vector3 position, float weight, Quaternion rotation, float rotationWeight)
    {
        if (weight <= 0 && rotationWeight <= 0) return;
        limbs[(int)goal] =
            new(skeleton.Within(position), Math.Clamp(weight, 0, 1), skeleton.Within(rotation), Math.Clamp(rotationWeight, 0, 1));
        isEmpty = false;
    }

    public void LookAt(Vector3 point, float head, float body)
    {
        if (head <= 0 && body <= 0) return;
        pointToSee = skeleton.Within(point);
        this.head = Math.Clamp(head, 0, 1);
        this.body = Math.Clamp(body, 0, 1);
        isEmpty = false;
    }

    /// <summary>Lets each <c>IKPass</c> on the animator's node set its goals. It can read where the pose has put the bones.</summary>
    internal static void Ask(Node node, Skeleton skeleton, in Pose pose)
    {
        asked.Clear(skeleton);
        var components = node.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not IKPass { IsOn: true } pass) continue;
            try { pass.OnPose(asked); }
            catch (Exception e) { Log.Exception(e, node); }
        }
        if (!asked.isEmpty) skeleton.Stand(pose, asked);
    }

    internal Vector3 Reach(IKGoal goal, Vector3 posed, float share = 1) =>
        Vector3.Lerp(posed, limbs[(int)goal].Position, limbs[(int)goal].Weight * share);

    /// <summary>Moves and turns the weapon so that its grip is where the hand shall be.</summary>
    internal Matrix4x4 Carry(IKGoal hand, in Matrix4x4 weapon, Vector3 grip, float hold)
    {
        ref readonly var goal = ref limbs[(int)hand];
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
    internal Matrix4x4 TurnBody(in Matrix4x4 chest) => Turn(chest, Vector3.UnitZ, body, MostOfBody, new(1, 0, 1));
    internal Matrix4x4 TurnHead(in Matrix4x4 part) => Turn(part, new(part.M31, part.M32, part.M33), head, MostOfHead, Vector3.One);

    Matrix4x4 Turn(in Matrix4x4 part, Vector3 ahead, float weight, float most, Vector3 axes)
    {
        if (weight <= 0) return part;
        var joint = part.Translation;
        var wanted = (pointToSee - joint) * axes;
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

    void Clear(Skeleton of)
    {
        skeleton = of;
        isEmpty = true;
        head = 0;
        body = 0;
        limbs.AsSpan().Clear();
    }
}
