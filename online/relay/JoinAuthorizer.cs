using Draskel.Lockstep;

namespace Draskel.Online;

/// Says whether a player may enter a room. It is certain that he is this user. `game`: the key in his greeting. Null: he may not enter. The answer may take its
/// time, since the relay doesn't wait for it.
public delegate Task<Pass?> JoinAuthorizer(string userId, Guid game, string room);

/// Lets a player into a room. `Squad`: players with the same one belong together. `Name`: the player's name there.
/// `IsLed`: the player may not enter before his squad's leader, after whom the room is named. Otherwise, a player who was sent away from a squad could wait
/// there for its next raid. `Leader`: the squad's.
/// `IsMatch`: all players of the room were brought together for it. `Plan`: what is played. Null: the room's first player says it.
public sealed record Pass(string Squad, bool IsLed = false, string Name = "", string Leader = "", bool IsMatch = false, RaidPlan? Plan = null)
{
    /// At most how many players are in a squad.
    public const int SquadSize = 2;

    /// For relays without a server that vouches for the players: they may call themselves what they like.
    public static Pass Unchecked { get; } = new("");

    /// A server has said who the player is.
    public bool IsChecked => Squad != "";
}
