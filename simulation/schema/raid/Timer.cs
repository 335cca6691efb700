namespace Draskel.Simulation;

/// Runs out once, after `Tick`.
[Component]
public partial struct Timer
{
    [NotInPrototype] public int Tick;
}
