namespace Draskel.Simulation;

/// What the raid's mode lets its leader's client bring in while others play. Everybody makes it from the mode that he has chosen, and
/// stays away from a room that has another one.
public sealed class RaidLimits
{
    public List<AssetRefEntityPrototype> Enemies = [];
    public int BoxGold;                 // in one find
    public List<ModifierLimits> Modifiers = [];   // by their places in the mode's list
    public List<WaveLimits> Waves = [];
    public int SecondsBetweenAmbushes;  // near the leader; 0: none come
    public int SecondsBetweenDrops;     // 0: none come
    public int GroupsForNoise;          // that come for a safe or a helicopter

    public void Serialize(BitStream stream)
    {
        stream.Serialize(ref Enemies);
        stream.Serialize(ref BoxGold);
        stream.Serialize(ref Modifiers);
        stream.Serialize(ref Waves);
        stream.Serialize(ref SecondsBetweenAmbushes);
        stream.Serialize(ref SecondsBetweenDrops);
        stream.Serialize(ref GroupsForNoise);
    }
}

/// What the leader's client sends for one of the mode's modifiers.
public struct ModifierLimits
{
    public bool IsFriendly;
    public Fixed SprintBonus;
    public AssetRefEntityPrototype Boss;
    public int BossItems;
    public int BossGold;
    public Fixed SecondsBetweenPacks;   // one for each team; 0: none come

    public void Serialize(BitStream stream)
    {
        stream.Serialize(ref IsFriendly);
        stream.Serialize(ref SprintBonus);
        stream.Serialize(ref Boss);
        stream.Serialize(ref BossItems);
        stream.Serialize(ref BossGold);
        stream.Serialize(ref SecondsBetweenPacks);
    }
}

/// Enemies who fall from the sky.
public struct WaveLimits
{
    public int From, To;   // seconds of raid time
    public Fixed Every;    // seconds; 0: they come once
    public int Most;
    public int Distance;   // from the player around whom they come

    public void Serialize(BitStream stream)
    {
        stream.Serialize(ref From);
        stream.Serialize(ref To);
        stream.Serialize(ref Every);
        stream.Serialize(ref Most);
        stream.Serialize(ref Distance);
    }
}
