namespace Draskel.Lockstep;

/// A player's wish that travels to every peer and is there for one tick.
public abstract class Command
{
    /// Its number on the stream.
    public abstract int Number { get; }

    public abstract Sender Sender { get; }

    /// It no longer counts once the raid is ready.
    public virtual bool BeforeRaid => false;

    public abstract void Serialize(BitStream stream);
}
