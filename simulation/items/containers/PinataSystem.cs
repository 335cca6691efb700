namespace Draskel.Simulation;

/// <summary>Fills things that drop their loot bit by bit, and drops the next part of it when they have lost enough health.</summary>
public sealed class PinataSystem : SignalSystem, IAdded<Pinata>, ISignalOnDamage
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Pinata pinata)
    {
        if (!frame.Has<Inventory>(entity)) return;
        foreach (ref var stage in frame.Heap.List(pinata.HealthThresholdDrops))
        {
            foreach (ref var config in frame.Heap.List(stage.DropConfigs))
            {
                var item = new InventoryItem { Config = config, StackSize = (ushort)stage.StackSize, InstanceId = frame.NextItemId() };
                frame.Ref<Inventory>(entity).TryAddItem(frame, ref item, out _, ignoreStackSize: true);
            }
        }
    }

    /// <summary>Drops the loot of every stage that the hit has reached. One hard hit may reach several stages, and they leave the list, so the loop runs
    /// backwards.</summary>
    public void OnDamage(Frame frame, DamageInfo damageInfo)
    {
        var entity = damageInfo.Target;
        if (!frame.TryGet(entity, out Pinata pinata) || !frame.TryGet(entity, out Health health) || !frame.Has<Inventory>(entity)) return;

        var stages = frame.Heap.List(pinata.HealthThresholdDrops);
        for (var i = stages.Count - 1; i >= 0; i--)
        {
            var stage = stages[i];
            if (health.CurrentValue > stage.HealthThreshold) continue;
            foreach (ref var config in frame.Heap.List(stage.DropConfigs)) Drop(frame, entity, config, stage.StackSize);
            stages.RemoveAt(i);
        }
    }

    private static void Drop(Frame frame, EntityHandle entity, AssetRefItemConfig config, int stackSize)
    {
        ref var inventory = ref frame.Ref<Inventory>(entity);
        foreach (ref var listed in frame.Heap.List(inventory.InventoryItems))
        {
            if (listed.Config != config || listed.StackSize != stackSize) continue;
            var item = listed;
            inventory.DropItem(frame, item);
            frame.Events.InventoryItemDropped(inventory, item.InstanceId);
            return;
        }
    }
}
