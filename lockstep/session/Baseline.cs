namespace Draskel.Lockstep;

/// <summary>What a machine needs in addition to a frame, to continue the session after that frame's tick: the players' inputs of that tick, and how many
/// commands and players' data each slot had sent until then. It is sent together with the frame.</summary>
public sealed record Baseline(int Tick, ulong Checksum, PlayerInput[] Inputs, int[] Commands, int[] Players)
{
    public static Baseline Empty(int slots) =>
        new(0, 0, [.. Enumerable.Repeat(PlayerInput.Nobody, slots)], new int[slots], new int[slots]);

    public void Write(MessageWriter to)
    {
        to.Tick(Tick).Long(Checksum);
        for (var slot = 0; slot < Inputs.Length; slot++) to.Long(Inputs[slot].Packed).Tick(Commands[slot]).Tick(Players[slot]);
    }

    public static Baseline Read(ref MessageReader from, int slots)
    {
        var read = Empty(slots) with { Tick = from.Tick(), Checksum = from.Long() };
        for (var slot = 0; slot < slots; slot++)
        {
            read.Inputs[slot] = PlayerInput.Unpack(from.Long());
            read.Commands[slot] = from.Tick();
            read.Players[slot] = from.Tick();
        }

        return read;
    }
}
