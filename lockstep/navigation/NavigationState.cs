namespace Draskel.Lockstep;

/// What navigation remembers from tick to tick.
[Record, NotInPrototype]
public partial struct NavigationState
{
    /// The entity index at which the next tick goes on answering agents that wait for their way.
    public int NextToAnswer;
    private readonly int _gap;
}
