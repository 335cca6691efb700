namespace Draskel.Simulation;

public enum TierPerk { Tier1, Tier2, Tier3, Tier4, Tier5, Tier6 }

[AssetReference(typeof(PerkConfig))] public partial struct AssetRefPerkConfig;

/// <summary>The player chose one of the perks on offer.</summary>
[Command(53, Sender.Anybody)]
public partial class CollectPerkScoreStreakCommand
{
    public EntityHandle PlayerEntity;
    public AssetRefPerkConfig PerkScoreStreakRef;
}

/// <summary>Each player of a team may choose a perk of this tier.</summary>
[Event(200)] public partial class EventScorePerkReach { public int TeamId; public TierPerk SelectTierPeak; }
