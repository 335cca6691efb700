namespace Draskel.Engine;

public enum IKGoal { LeftFoot, RightFoot, LeftHand, RightHand }

/// <summary>Stands beside an animator and says, after each pose and while enabled, where hands, feet and head should be.</summary>
public abstract class IKPass : Component
{
    public abstract void OnPose(LimbGoals goals);
}
