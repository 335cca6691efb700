using System.Numerics;

namespace Draskel.Engine;

public enum IKGoal { LeftFoot, RightFoot, LeftHand, RightHand }

/// Says where hands, feet and head should be, after each pose and while enabled.
public abstract class IKPass : Component
{
    public abstract void OnPose(LimbGoals goals);
}

public sealed class LimbGoals
{
    public void Limb(IKGoal goal, Vector3 position, float weight, Quaternion rotation, float rotationWeight) { }
    public void LookAt(Vector3 point, float head, float body) { }
}
