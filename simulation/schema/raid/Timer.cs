namespace Draskel.Simulation;

/// <summary>Runs out once, after <c>Tick</c>.</summary>
[Component]
public partial struct Timer
{
    [NotInPrototype] public int Tick;
}
