namespace Draskel.Simulation;

/// Ties a character to its player. Bots have one too, without a player, and so has a wall that somebody has set up: it tells whose it is.
[Component]
public partial struct PlayerLink
{
    /// Far more than any raid holds. On the ground it is a heap for each thousand.
    public const int MostGold = 50_000;

    public short TeamID;
    private readonly short _gap;
    [Most(MostGold)] public int Gold;
    public int Kills;
    public PlayerHandle Player;             // none: a bot
    public HeapList<AssetGuid> listPerks;   // goes on with the player's next character
    public EntityHandle Character;          // the entity that has this
    public EntityHandle Interior;           // the door of the building that the player is in
    public QString64 Username;
    public QString128 UserID;

    /// Nobody leads, bots least of all, while no leader is set.
    public readonly bool IsLeader(Frame frame) => !Player.IsNone && frame.Global.Leader == Player;
}

/// A dead player's character is wanted again.
[Signal] public interface ISignalOnPlayerSpawnRequest { void OnPlayerSpawnRequest(Frame frame, ref PlayerLink playerLink); }

/// A player's or a bot's character came into the raid, for the first time or again.
[Signal] public interface ISignalOnPlayerSpawned { void OnPlayerSpawned(Frame frame, EntityHandle player); }

/// Another player leads the session now.
[Event(0, Synced = true)] public partial class EventLeaderChanged { public PlayerHandle Leader; }

[Event(1, Silent = true)] public partial class EventPickedLeader;

/// The character's player is gone, and takes it along.
[Event(2)] public partial class EventPlayerDisconnect { public EntityHandle Player; }

/// The character's player is back.
[Event(3)] public partial class EventPlayerConnect { public EntityHandle Player; }
