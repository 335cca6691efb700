namespace Draskel.Accounts;

/// <summary>A command that was sent to the session and isn't done yet. <c>Sent</c>: its bytes.</summary>
internal readonly record struct PendingCommand(Command Command, byte[] Sent)
{
    /// <summary>The slot or the item that the command changes. Both null: it could change any. Two commands with the same subject could collide.</summary>
    private (EquipmentSlotType? Slot, int? Item) Subject => Command switch
    {
        EquipNewInventoryItemCommand equip => (equip.SlotType, null),
        RemoveEquippedItemCommand remove => (remove.SlotType, null),
        RemoveInventoryItemCommand remove => (null, remove.InstanceId),
        _ => default,
    };

    /// <summary>Whether the command may only be sent if no pending command can collide with it. That is so if it brings an item into the session, takes one
    /// out, or was paid for.</summary>
    public bool IsDelicate => Command is EquipNewInventoryItemCommand or RemoveEquippedItemCommand or RemoveInventoryItemCommand
        or AddNewInventoryItemCommand or DropNewInventoryItemCommand or UpgradeInventoryItemCommand;

    /// <summary>Whether the command puts an item into a slot, removes one from there, or upgrades one. The player can also do this without a session, on his
    /// way home from a raid.</summary>
    public bool IsAboutSlots => Command is EquipNewInventoryItemCommand or RemoveEquippedItemCommand or UpgradeInventoryItemCommand;

    public bool CollidesWith(PendingCommand other) => Subject == default || other.Subject == default || Subject == other.Subject;

    /// <summary>Changes the player's items as the session will, if the command brings an item into the session, takes one out or upgrades one. Commands that
    /// only move items within the session change nothing here.</summary>
    public void ApplyTo(LoadoutInfo loadout, List<InventoryItem> loose)
    {
        switch (Command)
        {
            case EquipNewInventoryItemCommand equip:
                loadout[equip.SlotType] = equip.InventoryItem;
                break;
            case RemoveEquippedItemCommand remove:
                loadout[remove.SlotType] = default;
                break;
            case RemoveInventoryItemCommand remove:
                loadout.Backpack = [.. loadout.Backpack.Where(item => item.InstanceId != remove.InstanceId)];
                loose.RemoveAll(item => item.InstanceId == remove.InstanceId);
                break;
            case UpgradeInventoryItemCommand upgrade:
                foreach (var slot in LoadoutSlot.All)
                {
                    if (loadout[slot.Slot].InstanceId == upgrade.InstanceId) loadout[slot.Slot] = loadout[slot.Slot].Improved();
                }

                loadout.Backpack = [.. loadout.Backpack.Select(item => item.InstanceId == upgrade.InstanceId ? item.Improved() : item)];
                break;
            case AddNewInventoryItemCommand add:
                loose.Add(add.InventoryItem);
                break;
            case DropNewInventoryItemCommand drop:
                loose.Add(drop.InventoryItem);
                break;
        }
    }
}
