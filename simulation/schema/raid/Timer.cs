namespace Draskel.Simulation;

/// <summary>Waits for a moment of the raid: the timer has run out once <c>frame.Clock</c> is greater than <c>Tick</c>.</summary>
[Component]
public partial struct Timer
{
    [NotInPrototype] public int Tick;
}
