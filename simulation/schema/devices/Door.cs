namespace Draskel.Simulation;

/// <summary>One end of a passage into or out of a building.</summary>
[Component]
public partial struct Door
{
    public Bool32 CanUse;
    public Bool32 IsInside;         // leads out of the building
    public EntityHandle DoorLink;   // the other end
    public Fixed DelayEntry;        // seconds
}

/// <summary>A character goes through a door.</summary>
[Event(161)] public partial class EventPlayerEnterDoor { public EntityHandle Source; }
