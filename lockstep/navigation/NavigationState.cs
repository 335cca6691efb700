namespace Draskel.Lockstep;

/// <summary>What navigation remembers from tick to tick.</summary>
[Record, NotInPrototype]
public partial struct NavigationState
{
    /// <summary>The entity index at which the next tick goes on answering agents that wait for their way.</summary>
    public int NextToAnswer;
    private readonly int _gap;
}
