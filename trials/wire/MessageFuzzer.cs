using System.Buffers.Binary;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Wire;

/// <summary>Damages commands, players' data and raid configurations, and reads them as other machines do. Damaged data must either be refused, or be read
/// without an error and without taking much memory.</summary>
public sealed class MessageFuzzer(int seed)
{
    /// <summary>At most how many bytes of memory reading may take for each byte on the wire: far more than honest values need.</summary>
    private const int MostMemoryPerByte = 64;

    private static readonly int[] Commands = [.. GameSchema.Commands.Numbers.Order()];
    private static readonly int[] OddValues = [int.MinValue, -1, 0, 1, 255, 65535, 1_000_000, int.MaxValue];

    private readonly Random _random = new(seed);
    private readonly Samples _samples = new(seed);

    public int Understood { get; private set; }
    public int Refused { get; private set; }

    /// <summary>Damages and reads <c>count</c> messages. Throws an exception for the first one that does harm.</summary>
    public void Run(int count, CancellationToken end = default)
    {
        for (var i = 0; i < count && (Refused == 0 || !end.IsCancellationRequested); i++)
        {
            var kind = _random.Next(Commands.Length + 2) - 2;
            var bytes = kind switch
            {
                -2 => _samples.Config().ToByteArray(),
                -1 => _samples.Player().ToByteArray(),
                _ => GameSchema.Commands.Encode(_samples.Command(Commands[kind])),
            };
            for (var damages = _random.Next(1, 4); damages > 0; damages--) bytes = Damage(bytes);
            try
            {
                var allocated = GC.GetAllocatedBytesForCurrentThread();
                var understood = kind switch
                {
                    -2 => Read(new RuntimeConfig(), bytes),
                    -1 => Read(new RuntimePlayer(), bytes),
                    _ => ReadCommand(bytes),
                };
                allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
                if (allocated > (bytes.Length + 1000) * MostMemoryPerByte)
                    throw new InvalidDataException($"Reading took {allocated} bytes of memory.");
                if (understood) Understood++;
                else Refused++;
            }
            catch (Exception error)
            {
                throw new InvalidDataException($"Mutation {i} of seed {seed} does harm: {Convert.ToHexString(bytes)}", error);
            }
        }
    }

    private static bool Read(PackedData data, byte[] bytes)
    {
        if (!data.TryRead(bytes)) return false;
        data.ToByteArray();
        return true;
    }

    private static bool ReadCommand(byte[] bytes)
    {
        var lines = 0;
        var command = GameSchema.Commands.Decode(bytes, new SimulationLog { Written = (_, _) => lines++ });
        if (lines != (command == null ? 1 : 0)) throw new InvalidDataException($"{lines} lines were logged.");

        // The command must also be writable again: recordings write the commands that they have read.
        if (command != null) GameSchema.Commands.Encode(command);
        return command != null;
    }

    private byte[] Damage(byte[] bytes)
    {
        var place = _random.Next(bytes.Length + 1);
        switch (_random.Next(5))
        {
            case 0:
                return bytes[..place];
            case 1:
                return [.. bytes, .. Noise(_random.Next(1, 100))];
            case 2:
                return [.. bytes[..place], .. Noise(_random.Next(1, 20)), .. bytes[place..]];
            case 3 when bytes.Length > 2:
                // Keeps the command's number in the first two bytes: without it the rest wouldn't be read.
                return [.. bytes[..2], .. Noise(bytes.Length - 2)];
            default:
                if (place + 4 <= bytes.Length)
                    BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(place),
                        OddValues[_random.Next(OddValues.Length)] << _random.Next(8));
                return bytes;
        }
    }

    private byte[] Noise(int length)
    {
        var noise = new byte[length];
        _random.NextBytes(noise);
        return noise;
    }
}
