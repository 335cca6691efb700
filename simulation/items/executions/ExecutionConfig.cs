namespace Draskel.Simulation;

/// <summary>One way to finish off an opponent: the animations, where the two characters stand, and when it hurts.</summary>
[AssetFolder("executions"), ByName]
public class ExecutionConfig : Asset, IChecked
{
    public string Title { get; init; } = "";
    public int Number { get; init; }

    /// <summary>This name doesn't choose the animation: <c>Number</c> does.</summary>
    [WithoutRule] public string AggressorAnimationClipName { get; init; } = "";
    [WithoutRule] public Fixed AggressorStartingDelay { get; init; }
    public string VictimAnimationClipName { get; init; } = "";
    [WithoutRule] public Fixed VictimAnimationClipLength { get; init; }
    [WithoutRule] public Fixed VictimPlaybackSpeed { get; init; } = 1;

    /// <summary>How many seconds the aggressor's animation lasts at a playback speed of 1.</summary>
    [Allowed(0, 60)] public Fixed AggressorAnimationClipLength { get; init; }
    [Allowed(0, 10)] public Fixed AggressorPlaybackSpeed { get; init; } = 1;

    /// <summary>Where the aggressor stands, seen from the victim: right and forward.</summary>
    public FixedVector3 AggressorInitialOffset { get; init; }

    /// <summary>Seconds until the victim moves.</summary>
    [Allowed(0, 60)] public Fixed VictimStartingDelay { get; init; }

    /// <summary>How many degrees lie between the directions in which the aggressor and the victim look.</summary>
    [Allowed(-360, 360)] public Fixed AngleBetweenActors { get; init; }

    /// <summary>The hits of the animation. The last one kills.</summary>
    public ImpactAnimationEvent[] ImpactAnimationEvents { get; init; } = [];

    public Fixed GetAggressorAnimationClipLength() =>
        AggressorPlaybackSpeed == 0 ? 0 : AggressorAnimationClipLength / AggressorPlaybackSpeed;

    public void Check(CheckReport report)
    {
        if (ImpactAnimationEvents.Length == 0)
            report.Problem(nameof(ImpactAnimationEvents), "is empty: nobody would die. Add at least one.");
    }

    public sealed class ImpactAnimationEvent
    {
        /// <summary>The part of the aggressor's clip that has passed, from 0 to 1.</summary>
        [Allowed(0, 1)] public Fixed TriggerTimePercentage { get; init; }

        [WithoutRule] public Fixed CameraShakePower { get; init; }

        public HapticPresetKind VibrationType { get; init; } = HapticPresetKind.None;
        public bool ShallPlayImpactEffect { get; init; }
        public ImpactLimb ImpactEffectAvatarIkGoal { get; init; }
        public FixedVector3 ImpactEffectPositionOffset { get; init; }
        public FixedVector3 ImpactEffectRotationOffset { get; init; }
    }
}

public enum HapticPresetKind
{
    None = -1, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact, RigidImpact, SoftImpact,
}

public enum ImpactLimb { LeftFoot, RightFoot, LeftHand, RightHand }
