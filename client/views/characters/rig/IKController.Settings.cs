namespace Draskel.Client;

public sealed partial class IKController
{
    /// <summary>Moves one hand or foot to its target. The target of a hand that holds a weapon is turned like the weapon: its forward axis is the
    /// barrel.</summary>
    public sealed class IKSetting(IKGoal goal, Node bone, Node target)
    {
        public float PositionWeight, RotationWeight;

        /// <summary>True: along this axis, the hand or foot stays where its clip has moved it.</summary>
        public bool IgnorePosX, IgnorePosY, IgnorePosZ;

        internal Vector2 ShownWeights;

        public IKGoal AvatarIKGoal => goal;

        /// <summary>The bone at the end of the limb: the hand or the foot.</summary>
        public Node Bone => bone;
        public Node Target { get; private set; } = target;
        public Node? TransformToMimic { get; private set; }
        public Node? TransformToLookAt { get; private set; }
        public Vector3 MimicOffset { get; private set; }
        public Vector3 LookAtOffset { get; private set; }

        /// <summary>How fast the target follows <c>TransformToMimic</c>: in units a second, and in degrees a second for its rotation.</summary>
        public float MimicSpeed { get; private set; } = AtOnce;
        public float LookAtSpeed { get; private set; } = AtOnce;

        internal Vector3 Goal => Mixed(Target.Position, bone.Position, IgnorePosX, IgnorePosY, IgnorePosZ);

        public void SetWeight(float position, float rotation) => (PositionWeight, RotationWeight) = (position, rotation);
        public void SetTarget(Node to) => Target = to;
        public void SetTransformToMimic(Node? node, Vector3 offset = default) => (TransformToMimic, MimicOffset) = (node, offset);
        public void SetTransformToLookAt(Node? node, Vector3 offset = default) => (TransformToLookAt, LookAtOffset) = (node, offset);
        public void SetMimicSpeed(float speed) => MimicSpeed = speed;
        public void SetLookAtSpeed(float speed) => LookAtSpeed = speed;

        /// <summary>Moves the target. <c>shallOverride</c>: earlier tweens of the target jump to their end first.</summary>
        public Tween? SetTargetPosition(Vector3 position, bool isLocal, float transitionDelay = AtOnce, bool shallOverride = false)
        {
            if (transitionDelay == AtOnce)
            {
                if (isLocal) Target.LocalPosition = position;
                else Target.Position = position;
                return null;
            }
            if (shallOverride) Tweens.Kill(Target, complete: true);
            return (isLocal ? Target.LocalMove(position, transitionDelay) : Target.Move(position, transitionDelay)).Ease(Ease.InOutSine);
        }

        public Tween? SetTargetRotation(Quaternion rotation, bool isLocal, float transitionDelay = AtOnce)
        {
            if (transitionDelay == AtOnce)
            {
                if (isLocal) Target.LocalRotation = rotation;
                else Target.Rotation = rotation;
                return null;
            }
            var euler = Angles.Of(rotation);
            return (isLocal ? Target.LocalRotate(euler, transitionDelay) : Target.Rotate(euler, transitionDelay)).Ease(Ease.InOutSine);
        }

        /// <summary>Moves the target to the nodes that it follows. <c>TransformToLookAt</c> comes last, so its rotation replaces the one of
        /// <c>TransformToMimic</c>.</summary>
        internal void Update(Vector3 up)
        {
            if (TransformToMimic.OrNone() is { } mimicked)
            {
                Target.Position = Towards(Target.Position, mimicked.Position + MimicOffset, MimicSpeed);
                Target.Rotation = Towards(Target.Rotation, mimicked.Rotation, MimicSpeed);
            }
            if (TransformToLookAt.OrNone() is { } seen)
                Target.Rotation = Towards(Target.Rotation, Angles.Looking(seen.Position + LookAtOffset - bone.Position, up), LookAtSpeed);
        }
    }

    /// <summary>Turns the head to its target, and the upper body with it.</summary>
    public sealed class LookAtIKSetting
    {
        public float HeadWeight, BodyWeight;
        public bool IgnorePosX, IgnorePosY, IgnorePosZ;

        internal Vector2 ShownWeights;

        public required Node Bone { get; init; }
        public required Node Target { get; init; }
        public Node? TransformToFollow { get; private set; }
        public Vector3 FollowOffset { get; private set; }
        public float FollowSpeed { get; init; } = AtOnce;

        internal Vector3 Goal => Mixed(Target.Position, Bone.Forward, IgnorePosX, IgnorePosY, IgnorePosZ);

        public void SetWeight(float head, float body) => (HeadWeight, BodyWeight) = (head, body);
        public void SetTransformToFollow(Node? node, Vector3 offset = default) => (TransformToFollow, FollowOffset) = (node, offset);

        public void SetTargetPosition(Vector3 position, bool isLocal)
        {
            if (isLocal) Target.LocalPosition = position;
            else Target.Position = position;
        }

        internal void Update()
        {
            if (TransformToFollow.OrNone() is { } followed)
                Target.Position = Towards(Target.Position, followed.Position + FollowOffset, FollowSpeed);
        }
    }
}
