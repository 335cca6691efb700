namespace Draskel.Simulation;

public enum TierPerk { Tier1, Tier2, Tier3, Tier4, Tier5, Tier6 }

[AssetReference(typeof(PerkConfig))] public partial struct AssetRefPerkConfig;

/// The player chose one of the perks on offer.
[Command(53, Sender.Anybody)]
public partial class CollectPerkScoreStreakCommand
{
    public EntityHandle playerEntity;
    public AssetRefPerkConfig perkScoreStreakRef;
}

/// A team may choose a perk of this tier.
[Event(200)] public partial class EventScorePerkReach { public int teamID; public TierPerk selectTierPeak; }
