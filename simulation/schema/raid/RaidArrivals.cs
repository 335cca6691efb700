namespace Draskel.Simulation;

/// Who and what comes while a raid goes on, as its mode has it. The raid's own chance draws from it, so that nobody can choose.
public sealed class RaidArrivals
{
    public List<RaidModifier> Modifiers = [];   // by their places in the mode's list
    public List<EnemyWave> Waves = [];
    public List<FPWeightedValue<AssetRefEntityPrototype>> Groups = [];          // how those who come together stand
    public List<List<FPWeightedValue<AssetRefEntityPrototype>>> Enemies = [];   // who is in them, for each of the mode's tables
    public int AmbushesFrom, AmbushesTo;        // seconds between two; 0: none come
    public int SuppliesFrom, SuppliesTo;
    public int GroupsForNoise;                  // that come for a safe or a helicopter
    public int HelicopterRate;                  // percent of those that bring enemies
    public bool AlsoForBots;                    // they stand for people, and enemies come for what they do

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

/// What makes one raid different from the next.
public struct RaidModifier
{
    public bool IsFriendly;             // players don't hurt each other
    public Fixed SprintBonus;           // everybody runs faster
    public AssetRefEntityPrototype Boss;
    public int BossItems;
    public int BossGold;
    public Fixed SecondsBetweenPacks;   // one for each team; 0: none come
    public List<FPWeightedValue<AssetRefEntityPrototype>> Packs;   // how they stand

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

/// Enemies who fall from the sky around somebody. Of two numbers the second is never reached.
public sealed class EnemyWave
{
    public int From, To;                   // seconds of raid time
    public Fixed EveryFrom, EveryTo;       // seconds; 0: they come once
    public int CountFrom, CountTo;
    public int DistanceFrom, DistanceTo;
    public bool IsClump;                   // all on one side of him
    public List<AssetRefEntityPrototype> Always = [];                     // each of them comes
    public List<FPWeightedValue<AssetRefEntityPrototype>> Enemies = [];   // else they are drawn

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
