namespace Draskel.Simulation;

/// Rings once, after a certain tick.
[Component]
public partial struct Timer
{
    [NotInPrototype] public int Tick;
}
