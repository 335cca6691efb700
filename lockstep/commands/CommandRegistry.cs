namespace Draskel.Lockstep;

/// <summary>The kinds of commands that a game knows, by their numbers.</summary>
public sealed class CommandRegistry(IReadOnlyDictionary<int, Func<Command>> factories)
{
    /// <summary>The longest command that is read. No command of a raid comes near this size, and reading a longer one would hold up every peer.</summary>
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

    /// <summary>Reads a command. Null: the bytes aren't exactly one known command, or there are more of them than <c>MaxBytes</c>. Every peer decides this
    /// alike.</summary>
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
