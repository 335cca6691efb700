namespace Draskel.Simulation;

// In all events about quick items, `SlotIndex` is 1 or 2.

/// <summary>An item went into a quick-action slot.</summary>
[Event(126)]
public partial class EventQuickActionItemEquipped
{
    public EntityHandle Owner;
    public int SlotIndex;
    public QuickActionItem QuickActionItem;
}

/// <summary>An item went from its quick-action slot into a grid or onto the ground, or was used up.</summary>
[Event(127)]
public partial class EventQuickActionItemUnequipped
{
    public EntityHandle Owner;
    public int SlotIndex;
    public QuickActionItem QuickActionItem;
}

/// <summary>An item can't be used now. <c>Reason</c> is shown to its player.</summary>
[Event(148)] public partial class EventQuickActionFailed { public EntityHandle Owner; public string Reason = ""; }

/// <summary>A quick-action item begins to wind up. It takes effect only afterwards.</summary>
[Event(149)]
public partial class EventQuickActionItemAnticipation
{
    public EntityHandle Owner;
    public AssetGuid Config;
    public QuickActionItem QuickActionItem;
    public int SlotIndex;
}

/// <summary>An item that can be switched on and off is on now.</summary>
[Event(150)]
public partial class EventQuickActionItemActivated
{
    public EntityHandle Owner;
    public AssetGuid Config;
    public QuickActionItem QuickActionItem;
    public int SlotIndex;
}

/// <summary>The item was switched off, whether it has done its work or not.</summary>
[Event(151)]
public partial class EventQuickActionItemDeactivated
{
    public EntityHandle Owner;
    public AssetGuid Config;
    public QuickActionItem QuickActionItem;
    public int SlotIndex;
}

/// <summary>The use of an item was interrupted, by a hit, a dash, a shot or an open backpack, for example. Also raised when the player switches the item
/// off.</summary>
[Event(152)]
public partial class EventQuickActionItemCancelled
{
    public EntityHandle Owner;
    public AssetGuid Config;
    public QuickActionItem QuickActionItem;
    public int SlotIndex;
}

/// <summary>The item took effect.</summary>
[Event(153)]
public partial class EventQuickActionItemUsed
{
    public EntityHandle Owner;
    public AssetGuid Config;
    public QuickActionItem QuickActionItem;
    public int SlotIndex;
}

/// <summary>An item that works over time took effect, for the first time or again.</summary>
[Event(154)]
public partial class EventQuickActionItemUsedOverTime
{
    public EntityHandle Owner;
    public AssetGuid Config;
    public QuickActionItem QuickActionItem;
    public int SlotIndex;
}

/// <summary>The recovery after a use is over. The item's cooldown may still run.</summary>
[Event(155)] public partial class EventQuickActionItemRecovery { public EntityHandle Owner; public AssetGuid Config; public int SlotIndex; }

[Event(156, Silent = true)]
public partial class EventQuickActionTrajectoryUpdated
{
    public EntityHandle Owner;
    public FixedVector3 TrajectoryEndNormal;
    public QuickActionItem QuickActionItem;
    public List<FixedVector3> TrajectoryPoints = [];
}

/// <summary>The item created an entity.</summary>
[Event(157)]
public partial class EventQuickActionItemSubEntitySpawned
{
    public EntityHandle Owner;
    public AssetGuid Config;
    public QuickActionItem PassiveItem;
    public int SlotIndex;
    public EntityHandle SubEntity;
}
