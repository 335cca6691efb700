namespace Draskel.Simulation;

/// <summary>How a raid ended for its player.</summary>
public enum RaidEnd
{
    /// <summary>The player got out by helicopter, or his team won the match.</summary>
    Won,
    Fallen,

    /// <summary>The player left while the raid was running.</summary>
    Left,

    /// <summary>The raid ended for the player without a result, for example because it hadn't begun yet or his connection broke. He gets back what he had
    /// brought, or what is left of it, but nothing that he has found.</summary>
    CalledOff,
}

/// <summary>How a raid ended for a player, and what it leaves him. While he is in the raid, <c>RaidEnds</c> creates this in his own game. While he is away,
/// <c>RaidEnds</c> creates it at the relay, and his game asks the relay for it at home.</summary>
public sealed class PlayerFate : PackedData
{
    /// <summary>How many items <c>LaidDown</c> can hold. Many more wouldn't fit into <c>MaxBytes</c>.</summary>
    public const int MostLaidDown = 100;

    public RaidEnd End;

    /// <summary>The player gets back all that he had brought, even what he no longer has in the raid: no other player can have taken it.</summary>
    public bool HasAll;

    public int Gold;

    /// <summary>How long the raid had gone on.</summary>
    public int Seconds;

    /// <summary>How many characters the player has killed in a match. Kills in raids are counted by his own game.</summary>
    public int Kills;

    /// <summary>The character's health, and its greatest health. <c>Health</c> is 0 while the character lies on the ground.</summary>
    public int Health, MostHealth;

    /// <summary>The raid's map, and the numbers of the mode's enemy table and loot table that were drawn for it.</summary>
    public AssetGuid Map;
    public ushort EnemyTable, LootTable;

    /// <summary>The name of the player or bot that hurt this player last, if he has fallen. Empty: an enemy did, or nobody, and he loses no rating.</summary>
    public string BeatenBy = "";

    /// <summary>What the player has in the raid, if he keeps it. <c>Worn</c> has one item for each <c>EquipmentSlotType</c>, in that order. <c>Carried</c> has all
    /// others.</summary>
    public List<InventoryItem> Worn = [], Carried = [];

    /// <summary>What the player has dropped, for a better item perhaps, and nobody has taken. Empty if he got out: he left it there.</summary>
    public List<InventoryItem> LaidDown = [];

    public static PlayerFate CalledOff => new() { End = RaidEnd.CalledOff, HasAll = true };

    /// <summary>Saves hold these bytes, too (<c>UnfinishedRaid.Seen</c>). Once another field is added here, the saved bytes of a raid that is still open can't
    /// be read any more. If the relay doesn't answer either, the player gets his whole kit back.</summary>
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
