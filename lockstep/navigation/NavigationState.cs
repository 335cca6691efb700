namespace Draskel.Lockstep;

/// What navigation remembers from tick to tick.
[Record, NotInPrototype]
public partial struct NavigationState
{
    public long Reserved;
}
