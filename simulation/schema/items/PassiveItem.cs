namespace Draskel.Simulation;

/// <summary>The state of a passive item, which works while it is worn.</summary>
[Record]
public partial struct PassiveItem
{
    public int EffectLastOccurrenceFrameNumber;   // a tick of `frame.Clock`
    public int LastTriggerFrameNumber;            // a tick of `frame.Clock`
    public Bool32 HasBeenTriggered;               // its effect comes after `EffectDelay`
    public Bool32 IsInitialized;                  // was put on
    public AssetRefPassiveItemConfig Config;
    public EntityHandle Source;                   // the character that wears it
}

[AssetReference(typeof(PassiveItemConfig))] public partial struct AssetRefPassiveItemConfig;

/// <summary>A passive item went from slot 1 or 2 into a grid.</summary>
[Signal]
public interface ISignalOnPassiveItemUnequipped
{
    void OnPassiveItemUnequipped(Frame frame, EntityHandle owner, int slotIndex, ref PassiveItem passiveItem);
}

// In all events about passive items, `SlotIndex` is 1 or 2.

/// <summary>A passive item went into its slot.</summary>
[Event(124)]
public partial class EventPassiveItemEquipped
{
    public EntityHandle Owner;
    public int SlotIndex;
    public PassiveItem PassiveItem;
}

/// <summary>A passive item went from its slot into a grid, or was used up by its effect.</summary>
[Event(125)]
public partial class EventPassiveItemUnequipped
{
    public EntityHandle Owner;
    public int SlotIndex;
    public PassiveItem PassiveItem;
}

/// <summary>A passive item took effect.</summary>
[Event(146)]
public partial class EventPassiveItemTriggered
{
    public EntityHandle Owner;
    public AssetGuid Config;
    public PassiveItem PassiveItem;
    public int SlotIndex;
}

/// <summary>A passive item's effect created an entity.</summary>
[Event(147)]
public partial class EventPassiveItemSubEntitySpawned
{
    public EntityHandle Owner;
    public AssetGuid Config;
    public PassiveItem PassiveItem;
    public int SlotIndex;
    public EntityHandle SubEntity;
}
