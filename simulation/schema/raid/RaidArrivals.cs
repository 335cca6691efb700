namespace Draskel.Simulation;

/// <summary>The enemies and supplies that can come during a raid, as its mode describes them. The raid draws from them with random numbers of its own, so that
/// no player can choose what comes.</summary>
public sealed class RaidArrivals
{
    public List<RaidModifier> Modifiers = [];   // in the order of the mode's list
    public List<EnemyWave> Waves = [];
    public List<FPWeightedValue<AssetRefEntityPrototype>> Groups = [];          // formations of enemies that come together
    public List<List<FPWeightedValue<AssetRefEntityPrototype>>> Enemies = [];   // the enemies in them, for each of the mode's tables
    public int AmbushesFrom, AmbushesTo;        // seconds between two; 0: none come
    public int SuppliesFrom, SuppliesTo;
    public int GroupsForNoise;                  // how many come when a safe is opened or a helicopter is called
    public int HelicopterRate;                  // percent of all calls that bring enemies
    public bool AlsoForBots;                    // bots count as players: enemies come for what they do, too

    public void Serialize(BitStream stream)
    {
        stream.Serialize(ref Modifiers);
        stream.Serialize(ref Waves);
        stream.Serialize(ref Groups);
        stream.Serialize(ref Enemies);
        stream.Serialize(ref AmbushesFrom);
        stream.Serialize(ref AmbushesTo);
        stream.Serialize(ref SuppliesFrom);
        stream.Serialize(ref SuppliesTo);
        stream.Serialize(ref GroupsForNoise);
        stream.Serialize(ref HelicopterRate);
        stream.Serialize(ref AlsoForBots);
    }
}

/// <summary>Special rules for a single raid.</summary>
public struct RaidModifier
{
    public bool IsFriendly;             // players don't hurt each other
    public Fixed SprintBonus;           // everybody runs faster
    public AssetRefEntityPrototype Boss;
    public int BossItems;
    public int BossGold;
    public Fixed SecondsBetweenPacks;   // each time, one comes for each team; 0: none come
    public List<FPWeightedValue<AssetRefEntityPrototype>> Packs;   // their formations

    public void Serialize(BitStream stream)
    {
        stream.Serialize(ref IsFriendly);
        stream.Serialize(ref SprintBonus);
        stream.Serialize(ref Boss);
        stream.Serialize(ref BossItems);
        stream.Serialize(ref BossGold);
        stream.Serialize(ref SecondsBetweenPacks);
        stream.Serialize(ref Packs);
    }
}

/// <summary>Enemies that fall from the sky around a character. Where a number is drawn between two, the second is exclusive.</summary>
public sealed class EnemyWave
{
    public int From, To;                   // seconds of raid time
    public Fixed EveryFrom, EveryTo;       // seconds; 0: they come once
    public int CountFrom, CountTo;
    public int DistanceFrom, DistanceTo;
    public bool IsClump;                   // all on one side of the character
    public List<AssetRefEntityPrototype> Always = [];                     // each of them comes
    public List<FPWeightedValue<AssetRefEntityPrototype>> Enemies = [];   // drawn if `Always` is empty

    public void Serialize(BitStream stream)
    {
        stream.Serialize(ref From);
        stream.Serialize(ref To);
        stream.Serialize(ref EveryFrom);
        stream.Serialize(ref EveryTo);
        stream.Serialize(ref CountFrom);
        stream.Serialize(ref CountTo);
        stream.Serialize(ref DistanceFrom);
        stream.Serialize(ref DistanceTo);
        stream.Serialize(ref IsClump);
        stream.Serialize(ref Always);
        stream.Serialize(ref Enemies);
    }
}
