namespace Draskel.Lockstep;

/// <summary>A player's wish that travels to every peer and is there for one tick.</summary>
public abstract class Command
{
    /// <summary>Its number on the stream.</summary>
    public abstract int Number { get; }

    public abstract Sender Sender { get; }

    public abstract void Serialize(BitStream stream);
}
