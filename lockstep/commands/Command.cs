namespace Draskel.Lockstep;

/// A player's wish that travels to every peer and is there for one tick.
public abstract class Command
{
    /// Its number on the stream.
    public abstract int Number { get; }

    public abstract Sender Sender { get; }

    public abstract void Serialize(BitStream stream);
}
