namespace Draskel.Simulation;

/// <summary>A box with loot. The items are in the entity's <c>Inventory</c>.</summary>
[Component]
public partial struct Container
{
    public LootPointType type;
    public Bool32 alreadyOpen;
    public Bool32 isSolo;        // for one player only
    public Bool32 triggeredOpening;
    public ItemType kind;        // type of its first item, kept when that is gone
    private readonly int _gap;
    public EntityHandle Owner;
    public Fixed openingTimer;   // seconds left
    [Allowed(0, 600)] public Fixed timeToOpen;
}

/// <summary>A character looks into a shared container.</summary>
[Event(113)] public partial class EventInventoryOpened { public EntityHandle owner; public Inventory openedInventory; }

/// <summary>A character began to open a container.</summary>
[Event(115)] public partial class EventContainerStartOpening { public EntityHandle container; public EntityHandle opener; }

/// <summary>A container was placed. <c>Context</c> is a text that players are shown with this news, such as "25 kills reward". Usually it is empty.</summary>
[Event(116)]
public partial class EventContainerSpawned
{
    public EntityHandle container;
    public LootPointType type;
    public QString64 Context;
}

/// <summary>A container is open.</summary>
[Event(117)] public partial class EventContainerOpened { public EntityHandle container; }

/// <summary>A character took the last item.</summary>
[Event(118)] public partial class EventContainerEmpty { public EntityHandle container; }
