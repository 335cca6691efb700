namespace Draskel.Simulation;

/// <summary>The state of a quick-action item, which is used at the press of a button.</summary>
[Record]
public partial struct QuickActionItem
{
    public int CurrentCharges;
    public Bool32 IsInUse;
    public Bool32 IsInitialized;
    private readonly int _gap;
    public AssetRefQuickActionItemConfig Config;
    public EntityHandle Owner;
    public Fixed ActionTimer;
    public Fixed AnticipationTimer;
    public Fixed RecoveryTimer;   // above 0 once the item has worked
    public Fixed TimeSinceLastUse;
    public FixedVector3 TargetDestination;
}

[AssetReference(typeof(QuickActionItemConfig))] public partial struct AssetRefQuickActionItemConfig;

/// <summary>An item was taken out of quick-action slot 1 or 2 and put into a grid, such as the backpack's.</summary>
[Signal]
public interface ISignalOnQuickActionItemUnequipped
{
    void OnQuickActionItemUnequipped(Frame frame, EntityHandle owner, int slotIndex, ref QuickActionItem quickActionItem);
}

/// <summary>An item that can be switched on and off is on now. Its wind-up, if it has one, is over.</summary>
[Signal]
public interface ISignalOnQuickActionItemActivated
{
    void OnQuickActionItemActivated(Frame frame, EntityHandle owner, AssetGuid config, QuickActionItem quickActionItem, int slotIndex);
}

/// <summary>An item was used up. If the backpack has another quick item, that one moves into the slot.</summary>
[Signal]
public interface ISignalOnQuickActionItemConsumed
{
    void OnQuickActionItemConsumed(
        Frame frame, EntityHandle owner, QuickActionItemConfig config, QuickActionItem quickActionItem, int slotIndex);
}
