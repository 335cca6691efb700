namespace Draskel.Simulation;

/// <summary>A boss's attack in waves: projectiles fan out around it while it plays an animation.</summary>
[AssetFolder("patterns"), ByName]
public sealed class BulletHellPatternConfig : Asset, IChecked
{
    public AttackType attackType { get; init; }

    /// <summary>Which animation the boss plays.</summary>
    public int ID { get; init; }

    [WithoutRule] public bool canBeUsedInFirst { get; init; } = true;
    [WithoutRule] public Fixed lookAtSpeed { get; init; }
    [WithoutRule] public Fixed rotationSpeed { get; init; }
    [WithoutRule] public Fixed startingDelay { get; init; }

    /// <summary>How many seconds the boss's animation takes at normal speed.</summary>
    [Allowed(0, 60)] public Fixed animationClipLength { get; init; } = 1;

    /// <summary>How many seconds of the pattern's clock pass in one second.</summary>
    [Allowed(0, 10)] public Fixed playBackSpeed { get; init; } = Fixed.Ratio(3, 2);

    /// <summary><c>Y</c>: how long the boss rests afterwards, on the pattern's clock.</summary>
    [Allowed(0, 60, IsRange = true)] public FixedVector2 remissionDelayBounds { get; init; }

    public PatternStep[] patternSteps { get; init; } = [];

    /// <summary>When the boss begins to rest, on the pattern's clock. Waves that are due later are never fired.</summary>
    public Fixed GetAnimationClipLength() => playBackSpeed == 0 ? 0 : animationClipLength / playBackSpeed;

    public Fixed GetPatternTimeAtIndex(int index)
    {
        Fixed time = 0;
        for (var i = 0; i <= index; i++) time += patternSteps[i].startingDelay;
        return time;
    }

    public void Check(CheckReport report)
    {
        if (playBackSpeed <= 0) report.Problem(nameof(playBackSpeed), "is 0 or less, so the pattern never ends. Write 1.");
        if (report.Assets.All.OfType<BulletHellPatternConfig>().Any(other => other != this && other.ID == ID))
            report.Problem(nameof(ID), $"is {ID}, as in another pattern. Give it one of its own.");
        if (patternSteps.Length == 0) report.Problem(nameof(patternSteps), "is empty: the boss would dance and do nothing.");
        else if (GetPatternTimeAtIndex(patternSteps.Length - 1) >= GetAnimationClipLength())
            report.Problem(nameof(patternSteps), "goes on after the animation has ended. What is left over is never fired.");
    }

    public sealed class PatternStep
    {
        /// <summary>Seconds since the step before, on the pattern's clock.</summary>
        [Allowed(0, 60)] public Fixed startingDelay { get; init; }
        public SpawnData spawnData { get; init; } = new();
    }

    /// <summary>One wave of projectiles. <c>direction</c> is relative to where the boss looks. <c>positionOffset</c> is measured from the boss, and turns with
    /// <c>direction</c>.</summary>
    public sealed class SpawnData
    {
        public FixedVector3 positionOffset { get; init; }

        /// <summary>How far from the middle the projectiles start.</summary>
        [Allowed(0, 10)] public Fixed radius { get; init; }
        [Allowed(0, 100)] public Fixed speed { get; init; }
        [Allowed(0, 100)] public int count { get; init; }

        /// <summary><c>Y</c>: by how many degrees the wave is turned to the boss's right.</summary>
        public FixedVector3 direction { get; init; }

        /// <summary>Degrees from the first projectile to the last.</summary>
        [Allowed(0, 360)] public Fixed spread { get; init; }
    }
}
