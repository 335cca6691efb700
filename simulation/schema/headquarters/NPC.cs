namespace Draskel.Simulation;

/// A character of the headquarters that walks about and doesn't fight.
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
    public FixedVector3 position;
    public EntityHandle entity;
}

/// A character of the headquarters appeared.
[Event(22)] public partial class EventNPCSpawned { public EntityHandle Entity; }

/// A character of the headquarters arrived where it was sent.
[Event(23)] public partial class EventNPCReachedItsDestination { public EntityHandle Entity; }
