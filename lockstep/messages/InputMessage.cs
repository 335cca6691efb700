using System.Numerics;

namespace Draskel.Lockstep;

/// <summary>A player's newest inputs, which his machine sends to the relay. The message also says which confirmed ticks have arrived from the relay. It repeats
/// the two inputs before the newest one, so that a lost message does no harm.</summary>
public ref struct InputMessage
{
    public const int Repeated = 3;

    /// <summary>The newest tick that an input is for. 0: the inputs mean nothing, and the message only says which ticks have arrived.</summary>
    public int Tick;

    /// <summary>The player's machine has received all confirmed ticks up to this one.</summary>
    public int Have;

    /// <summary>How many ticks right after <c>Have</c> are missing although a later one has arrived. The relay sends these again.</summary>
    public int Missing;

    /// <summary>The newest confirmed tick that the player's machine has received.</summary>
    public int Newest;

    /// <summary>The input for <c>Tick</c>, then the ones before it.</summary>
    public Span<PlayerInput> Inputs;

    public readonly void Write(MessageWriter to)
    {
        to.Begin(MessageKind.Input).Tick(Tick).Tick(Have).Byte(Math.Min(Missing, 255)).Short(Newest - Have);
        var before = 0UL;
        foreach (var input in Inputs)
        {
            to.Shorten(9 - TickRecord.WriteChange(to.Room(9), before ^ input.Packed));
            before = input.Packed;
        }
    }

    /// <summary>Reads a message, and its inputs into <c>inputs</c>. False: the bytes aren't such a message.</summary>
    public static bool TryRead(MessageReader from, Span<PlayerInput> inputs, out InputMessage message)
    {
        message = new InputMessage { Tick = from.Tick(), Have = from.Tick(), Missing = from.Byte() };

        // Unsigned, so `Newest` is never older than `Have`. Otherwise, a changed client could pass off a future tick as one that it has.
        message.Newest = message.Have + (ushort)from.Short();
        message.Inputs = inputs[..Repeated];
        var before = 0UL;
        Span<byte> change = stackalloc byte[9];
        foreach (ref var input in message.Inputs)
        {
            change[0] = from.Byte();
            from.Bytes(BitOperations.PopCount(change[0])).CopyTo(change[1..]);
            TickRecord.ReadChange(change, out var bits);
            input = PlayerInput.Unpack(before ^= bits);
        }

        return !from.IsCorrupt && from.Rest().IsEmpty;
    }
}
