namespace Draskel.Simulation;

/// How a raid ended for its player.
public enum RaidEnd
{
    /// The helicopter has left with him.
    Won,
    Fallen,

    /// He went while it was running.
    Left,

    /// Through nobody's doing: what he had brought comes back, and nothing else counts.
    CalledOff,
}

/// What a raid leaves a player, and all that is told of its end. `RaidEnds` says it: to his own game, or to the relay, from which he hears it at home.
public sealed class PlayerFate : StartData
{
    /// Many more wouldn't fit into `MaxBytes`.
    public const int MostLaidDown = 100;

    public RaidEnd End;

    /// Nobody can have taken anything: he has all that he had brought, whatever of it he still has there.
    public bool HasAll;

    public int Gold;

    /// For so long the raid had gone on.
    public int Seconds;

    /// In a match. A raid's are counted where they are seen.
    public int Kills;

    /// The character's when the player got out, or while it waits for him. None: it lies on the ground.
    public int Health, MostHealth;

    /// Where it was played, and which of its mode's tables were drawn for it.
    public AssetGuid Map;
    public ushort EnemyTable, LootTable;

    /// The other player who has felled him. Empty for enemies, who cost no rating.
    public string BeatenBy = "";

    /// What he has there, if it is his: at the place of each slot what he wears in it, and all that he carries.
    public List<InventoryItem> Worn = [], Carried = [];

    /// For a better one, say, and nobody has taken it. Who gets out leaves it there.
    public List<InventoryItem> LaidDown = [];

    public static PlayerFate CalledOff => new() { End = RaidEnd.CalledOff, HasAll = true };

    /// Saves hold these bytes, too (`UnfinishedRaid.Seen`): with another field here, those of an open raid can't be read, and its player has his whole kit back
    /// if the relay stays silent.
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
