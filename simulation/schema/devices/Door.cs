namespace Draskel.Simulation;

/// One end of a passage into or out of a building.
[Component]
public partial struct Door
{
    public Bool32 canUse;
    public Bool32 isInside;         // leads out of the building
    public EntityHandle doorLink;   // the other end
    public Fixed delayEntry;        // seconds
}

/// A character goes through a door.
[Event(161)] public partial class EventPlayerEnterDoor { public EntityHandle Source; }
