namespace Draskel.Simulation;

/// <summary>A character of the headquarters that walks about and doesn't fight.</summary>
[Component]
public partial struct NPC
{
    public Bool32 IsMoving;
    public EntityHandle EntityRef;
    private readonly int _gap;
    public FixedVector3 Destination;
}

[Command(44, Sender.Headquarters)]
public partial class MoveNPCToPositionCommand
{
    public FixedVector3 Position;
    public EntityHandle Entity;
}

/// <summary>A character of the headquarters appeared.</summary>
[Event(22)] public partial class EventNPCSpawned { public EntityHandle Entity; }

/// <summary>A character of the headquarters arrived where it was sent.</summary>
[Event(23)] public partial class EventNPCReachedItsDestination { public EntityHandle Entity; }
