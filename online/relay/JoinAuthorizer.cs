using Draskel.Lockstep;

namespace Draskel.Online;

/// Says who may enter a room. He is who he says he is; `game` is his greeting's key. None: he may not. The relay goes on meanwhile: the answer may take its time.
public delegate Task<Pass?> JoinAuthorizer(string userId, Guid game, string room);

/// Lets a player into a room, where he goes by this name, and all with the same squad belong together. `IsLed`: not before the player after
/// whom it is named. Whoever is sent away from a squad could else wait there for its next raid. `Leader`: the squad's.
/// `IsMatch`: all who come there were brought together for it. `Plan`: what is played. None: whoever comes first says it.
public sealed record Pass(string Squad, bool IsLed = false, string Name = "", string Leader = "", bool IsMatch = false, RaidPlan? Plan = null)
{
    /// So many are in a squad at most.
    public const int SquadSize = 2;

    /// Where no server answers for the players: they may call themselves what they like.
    public static Pass Unchecked { get; } = new("");

    /// A server has said who the player is.
    public bool IsChecked => Squad != "";
}
