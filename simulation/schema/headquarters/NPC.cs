namespace Draskel.Simulation;

/// Somebody of the headquarters who walks about and fights nobody.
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

/// Somebody of the headquarters is there.
[Event(22)] public partial class EventNPCSpawned { public EntityHandle Entity; }

/// Somebody arrived where they were sent.
[Event(23)] public partial class EventNPCReachedItsDestination { public EntityHandle Entity; }
