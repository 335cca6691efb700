namespace Draskel.Client;

/// Small things that the player carries beside his backpack.
public static class Pocket
{
    /// None without a pocket.
    public static List<InventoryItem>? GetPocketInventory()
    {
        if (!Q.IsRunning || !Q.FP.TryGet(Q.Me, out PlayerCharacter me) || !Q.FP.TryGet(me.PocketSlots, out Inventory pocket)) return null;
        var items = new List<InventoryItem>();
        foreach (ref var item in Q.FP.Heap.List(pocket.InventoryItems)) items.Add(item);
        return items;
    }
}
