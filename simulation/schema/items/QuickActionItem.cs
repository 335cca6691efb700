namespace Draskel.Simulation;

/// The state of a quick-action item, which is used at the press of a button.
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
    public Fixed RecoveryTimer;   // seconds until it can be used again
    public Fixed TimeSinceLastUse;
    public FixedVector3 TargetDestination;
}

[AssetReference(typeof(QuickActionItemConfig))] public partial struct AssetRefQuickActionItemConfig;

/// An item is about to leave slot 1 or 2 for the backpack.
[Signal]
public interface ISignalOnQuickActionItemUnequipped
{
    void OnQuickActionItemUnequipped(Frame frame, EntityHandle owner, int slotIndex, ref QuickActionItem quickActionItem);
}

/// The wind-up is over: the item begins to work.
[Signal]
public interface ISignalOnQuickActionItemActivated
{
    void OnQuickActionItemActivated(Frame frame, EntityHandle owner, AssetGuid config, QuickActionItem quickActionItem, int slotIndex);
}

/// The last charge is gone: the next item of its kind moves from the backpack into the slot.
[Signal]
public interface ISignalOnQuickActionItemConsumed
{
    void OnQuickActionItemConsumed(
        Frame frame, EntityHandle owner, QuickActionItemConfig config, QuickActionItem quickActionItem, int slotIndex);
}
