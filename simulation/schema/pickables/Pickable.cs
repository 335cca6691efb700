namespace Draskel.Simulation;

/// An item on the ground.
[Component]
public partial struct Pickable
{
    public AssetRefPickableConfig Config;
    public EntityHandle Source;            // the entity that dropped it
    public EntityHandle TargetCharacter;   // the character that came near last
    public InventoryItem InventoryItem;
}

/// Meant to draw items nearer. No rule does so.
[Component]
public partial struct PickableMagnet
{
    [WithoutRule] public Bool32 CanMagnetGold;
    [WithoutRule] public Bool32 CanMagnetItems;
    [WithoutRule] public Fixed Radius;
    [WithoutRule] public FixedVector2 Strength;
}

[AssetReference(typeof(PickableConfig))] public partial struct AssetRefPickableConfig;

/// The player takes an item that `EventPickableItemEncountered` has offered.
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
    public EntityHandle pickableEntity;
    public EntityHandle playerEntity;
}

[Command(52, Sender.Anybody)]
public partial class TryPickUpAndLootCommand
{
    public EntityHandle pickableEntity;
    public EntityHandle playerEntity;
}

/// A character picked coins up. Raised on verified frames only.
[Signal] public interface ISignalOnGoldPickup { void OnGoldPickup(Frame frame, EntityHandle picker, ushort amount); }

/// A character took an item from the ground, or used it on the spot.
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

/// A character can't take the item. `reason` is shown to its player.
[Event(78)]
public partial class EventPickablePickUpAttemptFailed
{
    public EntityHandle PickableEntity;
    public EntityHandle Picker;
    public Pickable Pickable;
    public string reason = "";
}

/// A character came near an item, or a drone near a coin.
[Event(79)]
public partial class EventPickableTriggerEnter
{
    public EntityHandle PickableEntity;
    public EntityHandle Picker;
    public Pickable Pickable;
}

/// A character went away from an item.
[Event(80)]
public partial class EventPickableTriggerExit
{
    public EntityHandle PickableEntity;
    public EntityHandle Picker;
    public Pickable Pickable;
}

/// A character picked coins up. `newTotal` is what it has now.
[Event(93)] public partial class EventGoldPickup { public EntityHandle Source; public int Amount; public int newTotal; }

/// A character came near an item that is taken on request only.
[Event(121)]
public partial class EventPickableItemEncountered
{
    public EntityHandle owner;
    public InventoryItem inventoryItem;
    public EntityHandle Pickable;
}
