namespace Draskel.Simulation;

/// <summary>Links a character to its player. Bots have one too, without a player. So has a wall that a character has set up: it says whose wall it is.</summary>
[Component]
public partial struct PlayerLink
{
    /// <summary>How much gold a character can carry: far more than any raid holds. On the ground, gold lies in piles of a thousand at most.</summary>
    public const int MostGold = 50_000;

    public short TeamId;
    private readonly short _gap;
    [Most(MostGold)] public int Gold;
    public int Kills;
    public PlayerHandle Player;             // empty: a bot
    public HeapList<AssetGuid> ListPerks;   // passed on to the player's next character
    public EntityHandle Character;          // the entity that has this
    public EntityHandle Interior;           // the door of the building that the player is in
    public QString64 Username;
    public QString128 UserId;

    /// <summary>Whether the player leads the session. Bots never do, not even while there is no leader.</summary>
    public readonly bool IsLeader(Frame frame) => !Player.IsNone && frame.Global.Leader == Player;
}

/// <summary>A dead player or bot needs a new character.</summary>
[Signal] public interface ISignalOnPlayerSpawnRequest { void OnPlayerSpawnRequest(Frame frame, ref PlayerLink playerLink); }

/// <summary>A player's or a bot's character came into the raid, for the first time or again.</summary>
[Signal] public interface ISignalOnPlayerSpawned { void OnPlayerSpawned(Frame frame, EntityHandle player); }

/// <summary>The session has a new leader. Also raised for its first one.</summary>
[Event(0, Synced = true)] public partial class EventLeaderChanged { public PlayerHandle Leader; }

[Event(1, Silent = true)] public partial class EventPickedLeader;

/// <summary>A character is about to be removed: its player has left the session, or it is a bot that makes room for a player.</summary>
[Event(2)] public partial class EventPlayerDisconnect { public EntityHandle Player; }

/// <summary>The character's player is back.</summary>
[Event(3)] public partial class EventPlayerConnect { public EntityHandle Player; }
