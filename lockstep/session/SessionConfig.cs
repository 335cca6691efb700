namespace Draskel.Lockstep;

/// What a session is started with, alike on every peer. Games add their own fields.
public abstract class SessionConfig
{
    public int Seed;
    public AssetGuid Map;
    public AssetGuid SimulationConfig;

    /// Writes or reads all fields, in an order that every build shares.
    public abstract void Serialize(BitStream stream);
}

/// What a player brings into a session. Games add all of its fields.
public abstract class PlayerData
{
    public abstract void Serialize(BitStream stream);
}

/// What one player's hands do in one tick, packed by the game, so that everybody steps with exactly what was sent.
public readonly record struct PlayerInput(ulong Bits, bool Repeatable = false, bool Absent = false)
{
    /// The input of a slot without a player.
    public static PlayerInput Nobody => new(0, Absent: true);
}
