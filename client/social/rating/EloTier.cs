namespace Draskel.Client;

/// A rank among players, and the rating from which it applies.
public sealed class EloTier
{
    public int requiredElo { get; init; }
    public string tier { get; init; } = "";
    public Sprite? icon { get; init; }
}
