namespace Draskel.Client;

/// <summary>A rank among players, and the rating from which it applies.</summary>
public sealed class EloTier
{
    public int RequiredElo { get; init; }
    public string Tier { get; init; } = "";
    public Sprite? Icon { get; init; }
}
