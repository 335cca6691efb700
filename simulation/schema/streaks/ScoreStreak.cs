namespace Draskel.Simulation;

/// What a team gets when its score passes a mark.
public enum TypeScoreStreak { DropPod, DropPodKey, Extract, RandomPerk }

[AssetReference(typeof(ScoreStreakConfig))] public partial struct AssetRefScoreStreakConfig;

/// The score to reach, and what happens then.
public struct ScoreStreakConfigStruct
{
    [Allowed(0, 1000)] public int Score;
    public AssetRefScoreStreakConfig Action;
}

/// A team's score passed a mark.
[Event(199)] public partial class EventScoreReach { public int teamID; public TypeScoreStreak type; }
