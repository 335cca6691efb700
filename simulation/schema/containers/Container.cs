namespace Draskel.Simulation;

/// <summary>A box with loot. The items are in the entity's <c>Inventory</c>.</summary>
[Component]
public partial struct Container
{
    public LootPointType Type;
    public Bool32 AlreadyOpen;
    public Bool32 IsSolo;        // for one player only
    public Bool32 TriggeredOpening;
    public ItemType Kind;        // type of its first item, kept when that is gone
    private readonly int _gap;
    public EntityHandle Owner;
    public Fixed OpeningTimer;   // seconds left
    [Allowed(0, 600)] public Fixed TimeToOpen;
}

/// <summary>A character looks into a shared container.</summary>
[Event(113)] public partial class EventInventoryOpened { public EntityHandle Owner; public Inventory OpenedInventory; }

/// <summary>A character began to open a container.</summary>
[Event(115)] public partial class EventContainerStartOpening { public EntityHandle Container; public EntityHandle Opener; }

/// <summary>A container was placed. <c>Context</c> is a text that players are shown with this news, such as "25 kills reward". Usually it is empty.</summary>
[Event(116)]
public partial class EventContainerSpawned
{
    public EntityHandle Container;
    public LootPointType Type;
    public QString64 Context;
}

/// <summary>A container is open.</summary>
[Event(117)] public partial class EventContainerOpened { public EntityHandle Container; }

/// <summary>A character took the last item.</summary>
[Event(118)] public partial class EventContainerEmpty { public EntityHandle Container; }
