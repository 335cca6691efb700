namespace Draskel.Client;

/// <summary>A rank among players, and the rating from which it applies.</summary>
public sealed class EloTier
{
    public int requiredElo { get; init; }
    public string tier { get; init; } = "";
    public Sprite? icon { get; init; }
}
