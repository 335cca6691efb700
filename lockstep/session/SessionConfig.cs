namespace Draskel.Lockstep;

/// <summary>Data that is packed into one block of bytes: a session's configuration, what a player brings into a session, or what he keeps after it.</summary>
public abstract class PackedData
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

    /// <summary>Reads the data. False: the bytes aren't exactly such data, and the fields can't be used.</summary>
    public bool TryRead(ReadOnlySpan<byte> bytes)
    {
        if (bytes.Length > MostBytes) return false;
        var stream = BitStream.Read(bytes);
        Serialize(stream);
        return !stream.IsCorrupt && stream.BytesLeft == 0 && IsSound;
    }
}

/// <summary>The configuration with which a session starts. It is the same on every peer. Games add their own fields.</summary>
public abstract class SessionConfig : PackedData
{
    /// <summary>The greatest size of a configuration. It is larger than <c>MaxBytes</c>, since a recording also contains the fields that each machine has
    /// filled in by itself.</summary>
    public const int MostRecordedBytes = 1 << 17;

    public int Seed;   // from the relay, if there is one
    public AssetGuid Map;
    public AssetGuid SimulationConfig;

    protected override int MostBytes => MostRecordedBytes;
}

/// <summary>What a player brings into a session. All fields are declared by the game.</summary>
public abstract class PlayerData : PackedData
{
    /// <summary>Sets the player's id, name and squad as the relay has checked them. They replace what his own machine has sent. Empty texts and 0: nobody has
    /// checked them.</summary>
    public virtual void Identify(string userId, string name, int squad) { }
}

/// <summary>A player's input for one tick. The game packs it into 56 bits, so that all machines use exactly what was sent.
/// <para>Only bytes that have changed are sent, so values that change together should be in the same byte.</para></summary>
public readonly record struct PlayerInput(ulong Bits, bool Repeatable = false, bool Absent = false)
{
    private const int BitCount = 56;

    /// <summary>The input of a slot without a player.</summary>
    public static PlayerInput Nobody => new(0, Absent: true);

    /// <summary>False: no player is in this slot, or nothing has come from his machine for a while, and the relay has sent an empty input for him.</summary>
    public bool IsHeard => Repeatable;

    /// <summary>The input to use for the next tick if the player's own doesn't arrive in time.</summary>
    public PlayerInput Repeated => Repeatable || Absent ? this : default;

    internal ulong Packed =>
        (Bits & ((1UL << BitCount) - 1)) | (Repeatable ? 1UL << BitCount : 0) | (Absent ? 2UL << BitCount : 0);

    internal static PlayerInput Unpack(ulong packed) =>
        new(packed & ((1UL << BitCount) - 1), (packed & (1UL << BitCount)) != 0, (packed & (2UL << BitCount)) != 0);

    /// <summary>The <c>ToString</c> that C# generates would print <c>Repeated</c>, which is a <c>PlayerInput</c> again, and so never end.</summary>
    public override string ToString() => $"{Packed:X}";
}
