namespace Draskel.Simulation;

/// What happens when a team's score passes a mark.
[AssetFolder("streaks")]
public class ScoreStreakConfig : Asset
{
    public string NameDisplay { get; init; } = "";
    public TypeScoreStreak Type { get; init; }

    /// Announced, but nothing comes.
    public bool FakeAction { get; init; }
}
