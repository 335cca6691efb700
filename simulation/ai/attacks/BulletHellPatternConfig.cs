namespace Draskel.Simulation;

/// <summary>A boss's attack in waves: projectiles fan out around it while it plays an animation.</summary>
[AssetFolder("patterns"), ByName]
public sealed class BulletHellPatternConfig : Asset, IChecked
{
    public AttackType AttackType { get; init; }

    /// <summary>Which animation the boss plays.</summary>
    public int Number { get; init; }

    [WithoutRule] public bool CanBeUsedInFirst { get; init; } = true;
    [WithoutRule] public Fixed LookAtSpeed { get; init; }
    [WithoutRule] public Fixed RotationSpeed { get; init; }
    [WithoutRule] public Fixed StartingDelay { get; init; }

    /// <summary>How many seconds the boss's animation takes at normal speed.</summary>
    [Allowed(0, 60)] public Fixed AnimationClipLength { get; init; } = 1;

    /// <summary>How many seconds of the pattern's clock pass in one second.</summary>
    [Allowed(0, 10)] public Fixed PlayBackSpeed { get; init; } = Fixed.Ratio(3, 2);

    /// <summary><c>Y</c>: how long the boss rests afterwards, on the pattern's clock.</summary>
    [Allowed(0, 60, IsRange = true)] public FixedVector2 RemissionDelayBounds { get; init; }

    public PatternStep[] PatternSteps { get; init; } = [];

    /// <summary>When the boss begins to rest, on the pattern's clock. Waves that are due later are never fired.</summary>
    public Fixed GetAnimationClipLength() => PlayBackSpeed == 0 ? 0 : AnimationClipLength / PlayBackSpeed;

    public Fixed GetPatternTimeAtIndex(int index)
    {
        Fixed time = 0;
        for (var i = 0; i <= index; i++) time += PatternSteps[i].StartingDelay;
        return time;
    }

    public void Check(CheckReport report)
    {
        if (PlayBackSpeed <= 0) report.Problem(nameof(PlayBackSpeed), "is 0 or less, so the pattern never ends. Write 1.");
        if (report.Assets.All.OfType<BulletHellPatternConfig>().Any(other => other != this && other.Number == Number))
            report.Problem(nameof(Number), $"is {Number}, as in another pattern. Give it one of its own.");
        if (PatternSteps.Length == 0) report.Problem(nameof(PatternSteps), "is empty: the boss would dance and do nothing.");
        else if (GetPatternTimeAtIndex(PatternSteps.Length - 1) >= GetAnimationClipLength())
            report.Problem(nameof(PatternSteps), "goes on after the animation has ended. What is left over is never fired.");
    }

    public sealed class PatternStep
    {
        /// <summary>Seconds since the step before, on the pattern's clock.</summary>
        [Allowed(0, 60)] public Fixed StartingDelay { get; init; }
        public SpawnData SpawnData { get; init; } = new();
    }

    /// <summary>One wave of projectiles. <c>Direction</c> is relative to where the boss looks. <c>PositionOffset</c> is measured from the boss, and turns with
    /// <c>Direction</c>.</summary>
    public sealed class SpawnData
    {
        public FixedVector3 PositionOffset { get; init; }

        /// <summary>How far from the middle the projectiles start.</summary>
        [Allowed(0, 10)] public Fixed Radius { get; init; }
        [Allowed(0, 100)] public Fixed Speed { get; init; }
        [Allowed(0, 100)] public int Count { get; init; }

        /// <summary><c>Y</c>: by how many degrees the wave is turned to the boss's right.</summary>
        public FixedVector3 Direction { get; init; }

        /// <summary>Degrees from the first projectile to the last.</summary>
        [Allowed(0, 360)] public Fixed Spread { get; init; }
    }
}
