namespace Draskel.Simulation;

/// <summary>Gives items their ids. Players' commands name items by them, so no two items of a raid may share one.</summary>
internal static class ItemIds
{
    /// <summary>The greatest id that an item from outside keeps. After greater ones the raid would run out of ids.</summary>
    private const int Greatest = int.MaxValue / 2;

    /// <summary>Prepares an item that comes into the raid. It keeps the id by which its player knows it, unless another item of the raid has the same
    /// one.</summary>
    public static InventoryItem Admit(Frame frame, InventoryItem item)
    {
        if (item.InstanceId is 0 or > Greatest || IsTaken(frame, item.InstanceId)) item.InstanceId = frame.NextItemId();
        else frame.Global.InventoryItemIndex = Math.Max(frame.Global.InventoryItemIndex, item.InstanceId + 1);
        item.StackSize = Math.Max(item.StackSize, (ushort)1);
        return item;
    }

    private static bool IsTaken(Frame frame, int id)
    {
        foreach (var entity in frame.Each<Inventory>())
        {
            if (frame.Ref<Inventory>(entity).PlaceOf(frame, id) >= 0) return true;
        }

        foreach (var entity in frame.Each<Pickable>())
        {
            if (frame.Ref<Pickable>(entity).InventoryItem.InstanceId == id) return true;
        }

        foreach (var entity in frame.Each<PlayerCharacter>())
        {
            foreach (var slot in SlotOrders.All.Values)
            {
                if (slot.ItemOf(frame, entity) is var worn && !worn.IsNull() && worn.InstanceId == id) return true;
            }
        }

        return false;
    }
}
