namespace Draskel.Lockstep;

/// <summary>Data that is sent once, before its player plays, in one small message.</summary>
public abstract class StartData
{
    public const int MaxBytes = 8192;

    protected virtual int MostBytes => MaxBytes;

    /// <summary>Writes or reads all fields, in an order that every build shares.</summary>
    public abstract void Serialize(BitStream stream);

    public byte[] ToByteArray()
    {
        var stream = BitStream.Write();
        Serialize(stream);
        var bytes = stream.ToArray();
        return bytes.Length <= MostBytes
            ? bytes
            : throw new InvalidOperationException(
                $"{GetType().Name} takes {bytes.Length} bytes. Leave something out: {MostBytes} are the most.");
    }

    /// <summary>Whether a session can be played with these values.</summary>
    protected virtual bool IsSound => true;

    /// <summary>False for bytes that aren't exactly such data: the fields mean nothing then.</summary>
    public bool TryRead(ReadOnlySpan<byte> bytes)
    {
        if (bytes.Length > MostBytes) return false;
        var stream = BitStream.Read(bytes);
        Serialize(stream);
        return !stream.IsCorrupt && stream.BytesLeft == 0 && IsSound;
    }
}

/// <summary>What a session is started with, alike on every peer. Games add their own fields.</summary>
public abstract class SessionConfig : StartData
{
    /// <summary>Recordings also hold what each machine has added by itself.</summary>
    public const int MostRecordedBytes = 1 << 17;

    public int Seed;   // from the relay, if there is one
    public AssetGuid Map;
    public AssetGuid SimulationConfig;

    protected override int MostBytes => MostRecordedBytes;
}

/// <summary>What a player brings into a session. Games add all of its fields.</summary>
public abstract class PlayerData : StartData
{
    /// <summary>Takes the player's id, name and squad as the relay has checked them. They count in place of what his own machine says.
    /// Empty and 0: nobody has checked them.</summary>
    public virtual void Identify(string userId, string name, int squad) { }
}

/// <summary>One player's input for one tick, packed by the game into 56 bits, so that all machines step with exactly what was sent.
/// Only bytes that change are sent: what changes together should stand in one byte.</summary>
public readonly record struct PlayerInput(ulong Bits, bool Repeatable = false, bool Absent = false)
{
    private const int BitCount = 56;

    /// <summary>The input of a slot without a player.</summary>
    public static PlayerInput Nobody => new(0, Absent: true);

    /// <summary>False where nobody plays, and for a player whose machine has been silent for a while: the relay writes zeros for him.</summary>
    public bool IsHeard => Repeatable;

    /// <summary>What takes the place of the next tick's input if that doesn't come in time.</summary>
    public PlayerInput Repeated => Repeatable || Absent ? this : default;

    internal ulong Packed =>
        (Bits & ((1UL << BitCount) - 1)) | (Repeatable ? 1UL << BitCount : 0) | (Absent ? 2UL << BitCount : 0);

    internal static PlayerInput Unpack(ulong packed) =>
        new(packed & ((1UL << BitCount) - 1), (packed & (1UL << BitCount)) != 0, (packed & (2UL << BitCount)) != 0);

    /// <summary>The <c>ToString</c> that C# generates would print <c>Repeated</c>, which is a <c>PlayerInput</c> again, and so never end.</summary>
    public override string ToString() => $"{Packed:X}";
}
