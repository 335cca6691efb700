namespace Draskel.Simulation;

/// A box with loot, or what a dead character leaves behind. The items are in the entity's `Inventory`.
[Component]
public partial struct Container
{
    public LootPointType type;
    public Bool32 alreadyOpen;
    public Bool32 isSolo;        // for one player only
    public Bool32 triggeredOpening;
    public ItemType kind;        // of its first item, also when that is gone
    private readonly int _gap;
    public EntityHandle Owner;
    public Fixed openingTimer;   // seconds left
    [Allowed(0, 600)] public Fixed timeToOpen;
}

/// A character looks into a container that was open already.
[Event(113)] public partial class EventInventoryOpened { public EntityHandle owner; public Inventory openedInventory; }

/// A character began to open a container.
[Event(115)] public partial class EventContainerStartOpening { public EntityHandle container; public EntityHandle opener; }

/// A container was placed. `Context` says what for, if anything.
[Event(116)]
public partial class EventContainerSpawned
{
    public EntityHandle container;
    public LootPointType type;
    public QString64 Context;
}

/// A container is open.
[Event(117)] public partial class EventContainerOpened { public EntityHandle container; }

/// Somebody took the last item.
[Event(118)] public partial class EventContainerEmpty { public EntityHandle container; }
