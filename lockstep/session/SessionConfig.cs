namespace Draskel.Lockstep;

/// Said once, before anybody plays, in one small message.
public abstract class StartData
{
    public const int MaxBytes = 8192;

    protected virtual int MostBytes => MaxBytes;

    /// Writes or reads all fields, in an order that every build shares.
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

    /// Whether a session can go by it.
    protected virtual bool IsSound => true;

    /// False for bytes that aren't exactly such data: the fields mean nothing then.
    public bool TryRead(ReadOnlySpan<byte> bytes)
    {
        if (bytes.Length > MostBytes) return false;
        var stream = BitStream.Read(bytes);
        Serialize(stream);
        return !stream.IsCorrupt && stream.BytesLeft == 0 && IsSound;
    }
}

/// What a session is started with, alike on every peer. Games add their own fields.
public abstract class SessionConfig : StartData
{
    /// Recordings also hold what each machine has added by itself.
    public const int MostRecordedBytes = 1 << 17;

    public int Seed;   // the relay's own, where there is one
    public AssetGuid Map;
    public AssetGuid SimulationConfig;

    protected override int MostBytes => MostRecordedBytes;
}

/// What a player brings into a session. Games add all of its fields.
public abstract class PlayerData : StartData
{
    /// Who the player is, how he is called and to which squad he belongs, from somebody who has checked it. It counts in place of what he
    /// says himself. Empty and 0: nobody has.
    public virtual void Identify(string userId, string name, int squad) { }
}

/// What one player's hands do in one tick, packed by the game into 56 bits, so that everybody steps with exactly what was sent.
/// Only bytes that change travel: what changes together should stand in one byte.
public readonly record struct PlayerInput(ulong Bits, bool Repeatable = false, bool Absent = false)
{
    private const int BitCount = 56;

    /// The input of a slot without a player.
    public static PlayerInput Nobody => new(0, Absent: true);

    /// False where nobody plays, and for whoever has said nothing for a while: the relay writes zeroes for him.
    public bool IsHeard => Repeatable;

    /// What stands in for this input in the next tick when that one's own doesn't come in time.
    public PlayerInput Repeated => Repeatable || Absent ? this : default;

    internal ulong Packed =>
        (Bits & ((1UL << BitCount) - 1)) | (Repeatable ? 1UL << BitCount : 0) | (Absent ? 2UL << BitCount : 0);

    internal static PlayerInput Unpack(ulong packed) =>
        new(packed & ((1UL << BitCount) - 1), (packed & (1UL << BitCount)) != 0, (packed & (2UL << BitCount)) != 0);

    /// A record's own text would print every property, and so itself without end.
    public override string ToString() => $"{Packed:X}";
}
