namespace Draskel.Lockstep;

/// <summary>The commands that a game knows, by their numbers. 1 and 2 are the framework's.</summary>
public sealed class CommandRegistry(IReadOnlyDictionary<int, Func<Command>> factories)
{
    /// <summary>No command of a raid comes near it, and a longer one would stall every peer.</summary>
    public const int MaxBytes = 1 << 20;

    public IEnumerable<int> Numbers => factories.Keys;

    /// <summary>Makes an empty command. Null: the number is unknown.</summary>
    public Command? Create(int number) => factories.TryGetValue(number, out var make) ? make() : null;

    public bool Knows(Command command) => factories.ContainsKey(command.Number);

    public byte[] Encode(Command command)
    {
        var stream = BitStream.Write();
        var number = (ushort)command.Number;
        stream.Serialize(ref number);
        command.Serialize(stream);
        return stream.ToArray();
    }

    /// <summary>Null for bytes that aren't exactly one known command: every peer refuses the same ones.</summary>
    public Command? Decode(ReadOnlySpan<byte> bytes, SimulationLog? log = null)
    {
        var stream = BitStream.Read(bytes);
        ushort number = 0;
        stream.Serialize(ref number);
        var command = bytes.Length > MaxBytes ? null : Create(number);
        command?.Serialize(stream);
        if (command != null && !stream.IsCorrupt && stream.BytesLeft == 0) return command;

        log?.Warning($"A command of {bytes.Length} bytes with number {number} can't be read. It is left out.");
        return null;
    }
}
