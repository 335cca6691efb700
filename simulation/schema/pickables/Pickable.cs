namespace Draskel.Simulation;

/// <summary>An item on the ground.</summary>
[Component]
public partial struct Pickable
{
    public AssetRefPickableConfig Config;
    public EntityHandle Source;            // the entity that dropped it
    public EntityHandle TargetCharacter;   // the character that came near last
    public InventoryItem InventoryItem;
}

/// <summary>Meant to draw items nearer. No rule does so.</summary>
[Component]
public partial struct PickableMagnet
{
    [WithoutRule] public Bool32 CanMagnetGold;
    [WithoutRule] public Bool32 CanMagnetItems;
    [WithoutRule] public Fixed Radius;
    [WithoutRule] public FixedVector2 Strength;
}

[AssetReference(typeof(PickableConfig))] public partial struct AssetRefPickableConfig;

/// <summary>The player takes an item that <c>EventPickableItemEncountered</c> has offered.</summary>
[Command(30, Sender.Anybody)]
public partial class PickableItemEncounteredActionResultCommand
{
    public EntityHandle Owner;
    public EntityHandle Pickable;
    public InventoryItem InventoryItem;
    public bool Equip;
}

[Command(51, Sender.Anybody)]
public partial class TryPickUpAndEquipCommand
{
    public EntityHandle PickableEntity;
    public EntityHandle PlayerEntity;
}

[Command(52, Sender.Anybody)]
public partial class TryPickUpAndLootCommand
{
    public EntityHandle PickableEntity;
    public EntityHandle PlayerEntity;
}

/// <summary>A character or a drone picked coins up. Raised on verified frames only.</summary>
[Signal] public interface ISignalOnGoldPickup { void OnGoldPickup(Frame frame, EntityHandle picker, ushort amount); }

/// <summary>A character took an item from the ground or used it on the spot, or a drone picked coins up.</summary>
[Event(77)]
public partial class EventOnPickablePickedUp
{
    public EntityHandle PickableEntity;
    public EntityHandle Picker;
    public Bool32 InstantEquipped;
    public Bool32 PartialPickup;
    public Pickable Pickable;
    public Bool32 Equipped;
}

/// <summary>A character can't take the item. <c>Reason</c> is shown to its player.</summary>
[Event(78)]
public partial class EventPickablePickUpAttemptFailed
{
    public EntityHandle PickableEntity;
    public EntityHandle Picker;
    public Pickable Pickable;
    public string Reason = "";
}

/// <summary>A character came near an item, or a drone near a coin.</summary>
[Event(79)]
public partial class EventPickableTriggerEnter
{
    public EntityHandle PickableEntity;
    public EntityHandle Picker;
    public Pickable Pickable;
}

/// <summary>A character went away from an item.</summary>
[Event(80)]
public partial class EventPickableTriggerExit
{
    public EntityHandle PickableEntity;
    public EntityHandle Picker;
    public Pickable Pickable;
}

/// <summary>A character or a drone picked coins up. A drone's coins go to its owner, and a bot's coins to the player who leads it, if there is one.
/// <c>NewTotal</c>: how much gold the receiver has now.</summary>
[Event(93)] public partial class EventGoldPickup { public EntityHandle Source; public int Amount; public int NewTotal; }

/// <summary>A player's character came near an item that is taken on request only.</summary>
[Event(121)]
public partial class EventPickableItemEncountered
{
    public EntityHandle Owner;
    public InventoryItem InventoryItem;
    public EntityHandle Pickable;
}
