namespace Draskel.Lockstep;

/// <summary>An action of a player, such as moving an item. It is sent to every peer and exists for one tick.</summary>
public abstract class Command
{
    /// <summary>Identifies the kind of command in the serialised bytes.</summary>
    public abstract int Number { get; }

    public abstract Sender Sender { get; }

    public abstract void Serialize(BitStream stream);
}
