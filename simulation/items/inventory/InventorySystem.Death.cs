namespace Draskel.Simulation;

public sealed partial class InventorySystem
{
    private const ushort Heap = 999;

    /// <summary>Lets a dead character drop its gold and all that is in its backpack, unless it is about to be revived.</summary>
    public void OnKilled(Frame frame, EntityHandle character, EntityHandle killer)
    {
        if (Revival.IsAtHand(frame, character)) return;
        if (frame.Has<Inventory>(character)) DropBackpack(frame, character);
        if (frame.Has<PlayerCharacter>(character) && frame.Has<PlayerLink>(character)) DropGold(frame, character);
    }

    private static void DropBackpack(Frame frame, EntityHandle character)
    {
        ref var inventory = ref frame.Ref<Inventory>(character);

        // The event gets a copy of the list: events are handled after the tick, when the backpack is empty. The copy is never freed.
        var copy = inventory;
        var items = frame.Heap.List(inventory.InventoryItems);
        if (items.Count > 0)
        {
            copy.InventoryItems = frame.Heap.Allocate<InventoryItem>(items.Count);
            foreach (ref var item in items) frame.Heap.List(copy.InventoryItems).Add(item);
        }

        frame.Events.InventoryBeforeKill(character, copy, frame.TryGet(character, out PlayerLink link) ? link.Gold : 0);
        inventory.DropAll(frame);
    }

    private static void DropGold(Frame frame, EntityHandle character)
    {
        var gold = frame.Ref<PlayerLink>(character).Gold;
        frame.Ref<PlayerLink>(character).Gold = 0;
        if (gold <= 0 || frame.GameplaySettings is not { } settings) return;

        // Large amounts fall in heaps. Otherwise, a rich character would cover the ground with thousands of coins.
        for (; gold > Heap * 2; gold -= Heap) PickableSystem.CreatePickable(frame, character, Coin(frame, settings, Heap));
        foreach (var part in FrameExtensions.Decompose(gold, PickableSystem.Coins, Fixed.Half, frame))
            Drop(frame, character, Coin(frame, settings, part));
    }

    private static InventoryItem Coin(Frame frame, GameplaySettings settings, ushort amount) =>
        new() { Config = settings.CoinConfig, StackSize = amount, InstanceId = frame.NextItemId() };
}
