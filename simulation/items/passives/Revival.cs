namespace Draskel.Simulation;

public static class Revival
{
    /// <summary>Whether something that the character wears would bring it back from death now.</summary>
    public static bool IsAtHand(Frame frame, EntityHandle character) =>
        (frame.TryGet(character, out PassiveItemSlot1 first) && CanRevive(frame, character, first.PassiveInventoryItem))
        || (frame.TryGet(character, out PassiveItemSlot2 second) && CanRevive(frame, character, second.PassiveInventoryItem));

    private static bool CanRevive(Frame frame, EntityHandle character, InventoryItem item) =>
        item.Config.Find(frame) is PassiveItemConfig config && config.CanRevive(frame, character, item.Data.PassiveItem);
}
