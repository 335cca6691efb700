namespace Draskel.Simulation;

/// How a raid ended for its player.
public enum RaidEnd
{
    /// The player got out by helicopter, or his team won the match.
    Won,
    Fallen,

    /// The player left while the raid was running.
    Left,

    /// The raid ended through no fault of the player: he gets back what he had brought, and nothing else counts.
    CalledOff,
}

/// How a raid ended for a player, and what it leaves him. `RaidEnds` makes it: in the player's own game, or at the relay, which his game asks at home.
public sealed class PlayerFate : StartData
{
    /// How many items `LaidDown` can hold. Many more wouldn't fit into `MaxBytes`.
    public const int MostLaidDown = 100;

    public RaidEnd End;

    /// The player gets back all that he had brought, even what he no longer has in the raid: no other player can have taken it.
    public bool HasAll;

    public int Gold;

    /// How long the raid had gone on.
    public int Seconds;

    /// How many characters the player has killed in a match. Kills in raids are counted by his own game.
    public int Kills;

    /// The character's health, and its greatest health. `Health` is 0 while the character lies on the ground.
    public int Health, MostHealth;

    /// The raid's map, and which of its mode's tables were drawn for it.
    public AssetGuid Map;
    public ushort EnemyTable, LootTable;

    /// The name of the player or bot that killed this player. Empty for enemies, which cost no rating.
    public string BeatenBy = "";

    /// What the player has in the raid, if he keeps it. `Worn` has one item for each `EquipmentSlotType`, in that order. `Carried` has all others.
    public List<InventoryItem> Worn = [], Carried = [];

    /// What the player has dropped, for a better item perhaps, and nobody has taken. Empty if he got out: he left it there.
    public List<InventoryItem> LaidDown = [];

    public static PlayerFate CalledOff => new() { End = RaidEnd.CalledOff, HasAll = true };

    /// Saves hold these bytes, too (`UnfinishedRaid.Seen`). Once another field is added here, those of a raid that is still open can't be read: if the relay
    /// stays silent, its player gets his whole kit back.
    public override void Serialize(BitStream stream)
    {
        stream.Serialize(ref End);
        stream.Serialize(ref HasAll);
        stream.Serialize(ref Gold);
        stream.Serialize(ref Seconds);
        stream.Serialize(ref Kills);
        stream.Serialize(ref Health);
        stream.Serialize(ref MostHealth);
        stream.Serialize(ref Map);
        stream.Serialize(ref EnemyTable);
        stream.Serialize(ref LootTable);
        stream.Serialize(ref BeatenBy!);
        stream.Serialize(ref Worn);
        stream.Serialize(ref Carried);
        stream.Serialize(ref LaidDown);
    }
}
