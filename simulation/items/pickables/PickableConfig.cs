namespace Draskel.Simulation;

/// <summary>How a kind of item behaves on the ground: what happens when a character touches it, and when a player asks for it.</summary>
[AssetFolder("pickables"), ByName]
public abstract class PickableConfig : Asset
{
    /// <summary>True: a character that touches the item carries it from then on.</summary>
    public virtual bool IsKept => false;

    /// <summary>Runs when a character touches the item, or when a drone touches a coin.</summary>
    public abstract void PickableAction(Frame frame, EntityHandle entity, ref Pickable pickable);

    /// <summary>Runs when a player asks for the item to be put into his backpack.</summary>
    public virtual void TryPickUpAndLoot(Frame frame, EntityHandle entity, ref Pickable pickable) { }

    /// <summary>Runs when a player asks to wear the item.</summary>
    public virtual void TryPickUpAndEquip(Frame frame, EntityHandle entity, ref Pickable pickable) { }

    protected static void Loot(Frame frame, EntityHandle entity, ref Pickable pickable)
    {
        var toucher = pickable.TargetCharacter;
        if (!frame.Has<Inventory>(toucher)) return;

        var item = pickable.InventoryItem;
        if (frame.Ref<Inventory>(toucher).AddWhole(frame, ref item))
        {
            TellPickedUp(frame, entity, pickable, isWorn: false);
        }
        else if (item.StackSize == pickable.InventoryItem.StackSize)
        {
            frame.Events.PickablePickUpAttemptFailed(entity, toucher, pickable, "No room for it");
        }
        else
        {
            pickable.InventoryItem.StackSize = item.StackSize;
            frame.Events.OnPickablePickedUp(entity, toucher, false, true, pickable, false);
        }
    }

    protected static void TellPickedUp(Frame frame, EntityHandle entity, Pickable pickable, bool isWorn)
    {
        frame.Destroy(entity);
        frame.Events.OnPickablePickedUp(entity, pickable.TargetCharacter, isWorn, false, pickable, isWorn);
    }

    /// <summary>Drops what the slot holds and puts the item there.</summary>
    protected static void Exchange<T>(Frame frame, EntityHandle entity, ref Pickable pickable) where T : unmanaged, IEquipmentSlot<T>
    {
        var toucher = pickable.TargetCharacter;
        if (!frame.Has<T>(toucher)) return;
        if (T.WhyKept(frame, toucher, pickable.InventoryItem) is { } reason)
        {
            frame.Events.PickablePickUpAttemptFailed(entity, toucher, pickable, reason);
            return;
        }

        frame.Ref<T>(toucher).Drop(frame);
        frame.Ref<T>(toucher).TryEquip(frame, pickable.InventoryItem, EntityHandle.None);
        TellPickedUp(frame, entity, pickable, isWorn: true);
    }

    /// <summary>Puts the item into the first free slot that the skills have opened, or else into the first one.</summary>
    protected static void ExchangeInTwo<T1, T2>(Frame frame, EntityHandle entity, ref Pickable pickable, int unlocked)
        where T1 : unmanaged, IEquipmentSlot<T1> where T2 : unmanaged, IEquipmentSlot<T2>
    {
        var toucher = pickable.TargetCharacter;
        if (unlocked < 1 || !frame.Has<T1>(toucher)) return;
        var isFirstFree = T1.ItemOf(ref frame.Ref<T1>(toucher)).IsNull();
        if (!isFirstFree && unlocked >= 2 && frame.Has<T2>(toucher) && T2.ItemOf(ref frame.Ref<T2>(toucher)).IsNull())
            Exchange<T2>(frame, entity, ref pickable);
        else
            Exchange<T1>(frame, entity, ref pickable);
    }
}
