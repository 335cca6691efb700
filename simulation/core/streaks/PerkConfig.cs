namespace Draskel.Simulation;

/// Something that a player may choose as a reward.
public abstract class PerkConfig : Asset
{
    public TierPerk Tier { get; init; }

    /// Works from the moment in which it is chosen.
    public bool ActivateOnCollect { get; init; } = true;
}
