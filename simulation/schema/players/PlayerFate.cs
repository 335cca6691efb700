namespace Draskel.Simulation;

/// What a raid leaves a player, as the relay that steps it sees it. He reads it when he was away at its end.
public sealed class PlayerFate : StartData
{
    public enum Way { Goes, Extracted, Fallen, Left, Alone }

    public Way End;

    /// All that he wears and carries, worn things first, each with the type of its place.
    public List<InventoryItem> Items = [];

    public override void Serialize(BitStream stream)
    {
        stream.Serialize(ref End);
        stream.Serialize(ref Items);
    }
}
