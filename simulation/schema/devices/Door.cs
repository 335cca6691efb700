namespace Draskel.Simulation;

/// <summary>One end of a passage into or out of a building.</summary>
[Component]
public partial struct Door
{
    public Bool32 canUse;
    public Bool32 isInside;         // leads out of the building
    public EntityHandle doorLink;   // the other end
    public Fixed delayEntry;        // seconds
}

/// <summary>A character goes through a door.</summary>
[Event(161)] public partial class EventPlayerEnterDoor { public EntityHandle Source; }
