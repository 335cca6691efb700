namespace Draskel.Simulation;

/// <summary>What a player brings into a session. An item without a config is an empty slot.</summary>
public sealed class RuntimePlayer : PlayerData
{
    public AssetRefEntityPrototype CharacterPrototype;
    public string? Username;
    public string? UserId;
    public bool Gender;
    public bool HideHelmet;
    public int SkinToneIndex;
    public int HairColorIndex;
    public int HairStyleIndex;
    public InventoryItem Weapon;
    public InventoryItem Armor;
    public InventoryItem Passive1;
    public InventoryItem Passive2;
    public InventoryItem QuickAction1;
    public InventoryItem QuickAction2;
    public InventoryItem Outfit;
    public List<InventoryItem> Backpack = [];
    public UpgradeStats StatsUpgrade;
    public List<string> Teammates = [];   // user ids
    public int Squad;                     // the same for all members of a squad, as the server has checked it; 0: not checked
    public bool SeeksKeyCard;             // the next map is still locked

    public override void Identify(string userId, string name, int squad)
    {
        if (userId != "")
        {
            UserId = userId;
            Username = name;
        }

        Squad = squad;
    }

    public override void Serialize(BitStream stream)
    {
        stream.Serialize(ref Username);
        stream.Serialize(ref UserId);
        stream.Serialize(ref Gender);
        stream.Serialize(ref HideHelmet);
        stream.Serialize(ref SkinToneIndex);
        stream.Serialize(ref HairColorIndex);
        stream.Serialize(ref HairStyleIndex);
        stream.Serialize(ref CharacterPrototype);
        stream.Serialize(ref Weapon);
        stream.Serialize(ref Armor);
        stream.Serialize(ref Passive1);
        stream.Serialize(ref Passive2);
        stream.Serialize(ref QuickAction1);
        stream.Serialize(ref QuickAction2);
        stream.Serialize(ref Outfit);
        stream.Serialize(ref Backpack);
        stream.Serialize(ref Teammates);
        stream.Serialize(ref Squad);
        stream.Serialize(ref StatsUpgrade);
        stream.Serialize(ref SeeksKeyCard);
    }
}
