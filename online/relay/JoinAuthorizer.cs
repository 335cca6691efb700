using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>Says whether a player may enter a room. It is certain that he is this user. <c>game</c>: the key in his greeting. Null: he may not enter. The answer may take its
/// time, since the relay doesn't wait for it.</summary>
public delegate Task<Pass?> JoinAuthorizer(string userId, Guid game, string room);

/// <summary>Lets a player into a room. <c>Squad</c>: players with the same one belong together. <c>Name</c>: the player's name there.
/// <c>IsLed</c>: the player may not enter before his squad's leader, after whom the room is named. Otherwise, a player who was sent away from a squad could wait
/// there for its next raid. <c>Leader</c>: the squad's.
/// <c>IsMatch</c>: all players of the room were brought together for it. <c>Plan</c>: what is played. Null: the room's first player says it.</summary>
public sealed record Pass(string Squad, bool IsLed = false, string Name = "", string Leader = "", bool IsMatch = false, RaidPlan? Plan = null)
{
    /// <summary>At most how many players are in a squad.</summary>
    public const int SquadSize = 2;

    /// <summary>For relays without a server that vouches for the players: they may call themselves what they like.</summary>
    public static Pass Unchecked { get; } = new("");

    /// <summary>A server has said who the player is.</summary>
    public bool IsChecked => Squad != "";
}
