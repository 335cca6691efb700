using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>Decides whether a player may enter a room. The result is null if he may not. It may take a while, since the relay goes on in the meantime. The
/// relay has already checked that the player is this user. <c>game</c>: the key in his greeting.</summary>
public delegate Task<Pass?> JoinAuthorizer(string userId, Guid game, string room);

/// <summary>Lets a player into a room. <c>Squad</c>: players with the same value belong together. <c>Name</c>: the player's name in the raid. <c>Leader</c>:
/// the leader of his squad.
/// <para><c>IsLed</c>: the player may not enter before his squad's leader, after whom the room is named. Otherwise, a player who was sent away from the squad
/// could wait in the room for its next raid.</para>
/// <para><c>IsMatch</c>: the server has brought all players of the room together for a match. <c>Plan</c>: what is played. Null: the room's first player
/// decides.</para></summary>
public sealed record Pass(string Squad, bool IsLed = false, string Name = "", string Leader = "", bool IsMatch = false, RaidPlan? Plan = null)
{
    /// <summary>At most how many players are in a squad.</summary>
    public const int SquadSize = 2;

    /// <summary>For players for whom no server vouches: they may call themselves what they like. Players who come back to a raid get this pass, too, but their
    /// slot keeps the pass with which they first came.</summary>
    public static Pass Unchecked { get; } = new("");

    /// <summary>Whether a server has confirmed which player this is.</summary>
    public bool IsChecked => Squad != "";
}
