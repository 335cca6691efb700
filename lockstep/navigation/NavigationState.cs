namespace Draskel.Lockstep;

/// <summary>What navigation remembers from tick to tick.</summary>
[Record, NotInPrototype]
public partial struct NavigationState
{
    /// <summary>Only a few ways around corners are searched in each tick. The next tick continues with the first waiting agent whose entity index is at least
    /// this.</summary>
    public int NextToAnswer;
    private readonly int _gap;
}
