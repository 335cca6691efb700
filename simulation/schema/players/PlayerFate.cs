namespace Draskel.Simulation;

/// How a raid ended for its player.
public enum RaidEnd
{
    /// The helicopter has left with him.
    Won,
    Fallen,

    /// He went while it was running.
    Left,

    /// Through nobody's doing: his kit comes back, and nothing else counts.
    CalledOff,
}

/// What a raid leaves a player, as the relay that steps it sees it. He reads it when he was away at its end.
public sealed class PlayerFate : StartData
{
    public RaidEnd End;
    public int Gold;

    /// All that he has carried out, and what he wears first.
    public List<InventoryItem> Items = [];

    public override void Serialize(BitStream stream)
    {
        stream.Serialize(ref End);
        stream.Serialize(ref Gold);
        stream.Serialize(ref Items);
    }
}
