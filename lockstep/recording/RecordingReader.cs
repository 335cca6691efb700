using System.IO.Compression;
using System.IO.Hashing;
using System.Reflection;
using System.Text;

namespace Draskel.Lockstep;

/// <summary>Reads a recorded session tick by tick.</summary>
public sealed class RecordingReader : IDisposable
{
    internal const string Mark = "Draskel recording 2";

    private readonly BinaryReader _in;
    private readonly FrameDeltas? _trail;
    private readonly PlayerInput[] _inputs;
    private readonly byte[] _config;
    private bool _hasStarted;

    /// <summary>Throws <c>InvalidDataException</c> for a file that is no recording.</summary>
    public RecordingReader(Stream file)
    {
        _in = new BinaryReader(new GZipStream(file, CompressionMode.Decompress));
        try
        {
            var mark = Encoding.UTF8.GetBytes(Mark);
            Demand(_in.ReadByte() == mark.Length && _in.ReadBytes(mark.Length).AsSpan().SequenceEqual(mark));
            SchemaHash = _in.ReadUInt64();
            ContentHash = _in.ReadUInt64();
            var slots = _in.ReadInt32();
            var updateRate = _in.ReadInt32();
            Demand(slots is > 0 and <= TickRecord.MaxSlots && updateRate is > 0 and <= byte.MaxValue);
            _inputs = [.. Enumerable.Repeat(PlayerInput.Nobody, slots)];
            UpdateRate = updateRate;
            _config = ReadBytes(SessionConfig.MostRecordedBytes);
            _trail = _in.ReadBoolean() ? new() : null;
        }
        catch (EndOfStreamException end)
        {
            throw new InvalidDataException("The file ends before the first tick.", end);
        }
    }

    /// <summary>The hash of all component types. Builds with other components have another hash, and can't read these frames.</summary>
    public ulong SchemaHash { get; }
    public ulong ContentHash { get; }
    public int Slots => _inputs.Length;
    public int UpdateRate { get; }

    /// <summary>Says what the entry is that was read last. Null: a tick. Empty: the start of a session that began with its configuration. Otherwise: the
    /// snapshot of another machine's frame, from which the session continued.</summary>
    internal byte[]? Start { get; private set; }

    /// <summary>The checksum of the frame after the tick or start that was read last.</summary>
    public ulong Checksum { get; private set; }

    /// <summary>The frame after the tick or start that was read last. Empty: only checksums were recorded.</summary>
    public ReadOnlySpan<byte> FrameBytes => _trail == null ? [] : _trail.Bytes;

    public bool HasFrames => _trail != null;

    /// <summary>True: the recording was read up to its end mark. If the program that recorded it crashed, there is none.</summary>
    public bool IsWhole { get; private set; }

    /// <summary>True: the recording is damaged, and can't be read any further.</summary>
    public bool IsDamaged { get; internal set; }

    public bool TryReadConfig(SessionConfig config) => config.TryRead(_config);

    /// <summary>Reads a tick or a start. False at the end, also if the file is cut or damaged there.</summary>
    public bool Read(TickData data, SessionContext context)
    {
        try
        {
            var parts = (TickParts)_in.ReadByte();
            Demand(_hasStarted || (parts & TickParts.Start) != 0);
            if (parts == TickParts.End)
            {
                IsWhole = true;
                return false;
            }

            Start = (parts & TickParts.Start) != 0 ? ReadBytes(FrameSnapshot.MostBytes) : null;
            _hasStarted = true;
            data.Clear();
            for (var slot = 0; slot < Slots; slot++)
            {
                if ((parts & TickParts.Inputs) != 0) _inputs[slot] = PlayerInput.Unpack(_in.ReadUInt64());
                data.Inputs[slot] = _inputs[slot];
                if ((parts & TickParts.Commands) != 0 && ReadBytes(CommandRegistry.MaxBytes) is { Length: > 0 } command)
                    data.Commands[slot] = context.Definition.Commands.Decode(command, context.Log);
                if ((parts & TickParts.Players) != 0 && ReadBytes(PackedData.MaxBytes) is { Length: > 0 } player)
                    data.Players[slot] = context.DecodePlayer(player);
            }

            Checksum = _in.ReadUInt64();
            _trail?.Read(_in);
            return true;
        }
        catch (EndOfStreamException)
        {
            return false;
        }
        catch (InvalidDataException)
        {
            IsDamaged = true;
            return false;
        }
    }

    public void Dispose() => _in.Dispose();

    /// <summary>The hash of the components' names, sizes and fields, and of the size of the globals. Frames with another hash may be laid out
    /// differently.</summary>
    public static ulong HashOf(Schema schema)
    {
        var text = new StringBuilder().Append(schema.GlobalsSize);
        foreach (var type in schema.Components)
        {
            if (type == null) continue;
            text.Append(type.Index).Append(type.Name).Append(type.Size);
            foreach (var field in type.Type.GetFields(BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance))
                text.Append(field);
        }

        return XxHash3.HashToUInt64(Encoding.UTF8.GetBytes(text.ToString()));
    }

    internal static void Demand(bool isTrue)
    {
        if (!isTrue) throw new InvalidDataException("The file is no recording of this version, or damaged.");
    }

    /// <summary>Reads a length. It is checked, since a damaged file may contain any number.</summary>
    internal static int ReadLength(BinaryReader from, int most)
    {
        try
        {
            var length = from.Read7BitEncodedInt();
            Demand(length >= 0 && length <= most);
            return length;
        }
        catch (FormatException)
        {
            Demand(false);
            return 0;
        }
    }

    private byte[] ReadBytes(int most)
    {
        var length = ReadLength(_in, most);
        var bytes = _in.ReadBytes(length);
        return bytes.Length == length ? bytes : throw new EndOfStreamException();
    }
}
