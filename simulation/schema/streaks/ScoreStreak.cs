namespace Draskel.Simulation;

/// <summary>What a team gets when its score reaches a mark.</summary>
public enum TypeScoreStreak { DropPod, DropPodKey, Extract, RandomPerk }

[AssetReference(typeof(ScoreStreakConfig))] public partial struct AssetRefScoreStreakConfig;

/// <summary>The score to reach, and what happens then.</summary>
public struct ScoreStreakConfigStruct
{
    [Allowed(0, 1000)] public int Score;
    public AssetRefScoreStreakConfig Action;
}

/// <summary>A team's score reached a mark.</summary>
[Event(199)] public partial class EventScoreReach { public int TeamId; public TypeScoreStreak Type; }
