namespace Draskel.Simulation;

/// <summary>What a player brings into a session. An item without a config is an empty slot.</summary>
public sealed class RuntimePlayer : PlayerData
{
    public AssetRefEntityPrototype CharacterPrototype;
    public string? Username;
    public string? UserID;
    public bool Gender;
    public bool HideHelmet;
    public int SkinToneIndex;
    public int HairColorIndex;
    public int HairStyleIndex;
    public InventoryItem weapon;
    public InventoryItem armor;
    public InventoryItem passive_1;
    public InventoryItem passive_2;
    public InventoryItem quickAction_1;
    public InventoryItem quickAction_2;
    public InventoryItem outfit;
    public List<InventoryItem> backpack = [];
    public UpgradeStats statsUpgrade;
    public List<string> Teammates = [];   // user ids
    public int Squad;                     // the same for all members of a squad, as the server has checked it; 0: not checked
    public bool SeeksKeyCard;             // the next map is still locked

    public override void Identify(string userId, string name, int squad)
    {
        if (userId != "")
        {
            UserID = userId;
            Username = name;
        }

        Squad = squad;
    }

    public override void Serialize(BitStream stream)
    {
        stream.Serialize(ref Username);
        stream.Serialize(ref UserID);
        stream.Serialize(ref Gender);
        stream.Serialize(ref HideHelmet);
        stream.Serialize(ref SkinToneIndex);
        stream.Serialize(ref HairColorIndex);
        stream.Serialize(ref HairStyleIndex);
        stream.Serialize(ref CharacterPrototype);
        stream.Serialize(ref weapon);
        stream.Serialize(ref armor);
        stream.Serialize(ref passive_1);
        stream.Serialize(ref passive_2);
        stream.Serialize(ref quickAction_1);
        stream.Serialize(ref quickAction_2);
        stream.Serialize(ref outfit);
        stream.Serialize(ref backpack);
        stream.Serialize(ref Teammates);
        stream.Serialize(ref Squad);
        stream.Serialize(ref statsUpgrade);
        stream.Serialize(ref SeeksKeyCard);
    }
}
