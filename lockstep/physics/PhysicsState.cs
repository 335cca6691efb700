namespace Draskel.Lockstep;

/// What physics remembers from tick to tick.
[Record, NotInPrototype]
public partial struct PhysicsState
{
    public long Reserved;
}
