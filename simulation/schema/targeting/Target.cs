namespace Draskel.Simulation;

/// <summary>Marks an entity that can be aimed at.</summary>
[Component]
public partial struct Target
{
    public ushort Priority;
    private readonly short _gap;
    public Bool32 IsActive;
    public HeapList<InvisibilityStack> PartialInvisibilityStacks;
    public HeapList<InvisibilityStack> TotalInvisibilityStacks;
    public Fixed Radius;
    public Fixed TimeUntilActive;   // seconds
    public FixedVector3 Offset;     // from the entity to the point that is aimed at
}

/// <summary>One reason why an entity can't be seen.</summary>
[Record]
public partial struct InvisibilityStack
{
    public EntityHandle Source;
    public QString64 Id;   // what it comes from
}

public enum InvisibilityType { Total, Partial }

/// <summary>An entity is hidden now. <c>InvisibilityType</c> says in which way.</summary>
[Event(81)] public partial class EventEntityTurnedInvisible { public EntityHandle Entity; public InvisibilityType InvisibilityType; }

/// <summary>The last reason for being invisible is gone.</summary>
[Event(82)] public partial class EventEntityTurnedVisible { public EntityHandle Entity; }
