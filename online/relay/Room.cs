using System.Net;
using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>A room on the relay: its members, and the raid between them.</summary>
internal sealed class Room(string version, RoomOptions options, int seed, SessionRules rules, IPAddress network, Func<IPAddress, Action, Task> run)
{
    public (string Version, string Name) Address { get; } = (version, options.Name);
    public RoomOptions Options { get; } = options;

    /// <summary>The name of this one raid. Rooms of the same name, and even with the same seed, may follow.</summary>
    public string Raid { get; } = Guid.NewGuid().ToString("N");
    public RoomSession Session { get; } = new(options.MaxPlayers, seed, rules, work => run(network, work));

    /// <summary>The network of the player who made the room.</summary>
    public IPAddress Network => network;

    /// <summary>Whether a player who asks for a room of this name gets into this one. A match has only one room, so all its players meet there.
    /// <para>A squad's room is for players who weren't in it before, and for guests who come back while others play. When the squad's leader has left the raid,
    /// or asks for a room again, a new room of the same name is made.</para></summary>
    public bool IsFor(RelayMember user)
    {
        if (Session.IsMatch) return true;
        var leader = Address.Name;
        if (Session.HasLeft(leader)) return false;
        return Session.SlotOf(user.UserId) == null || (Session.Members.Count > 0 && user.UserId != leader);
    }

    /// <summary>How many times players have entered this room. A player who comes back counts again.</summary>
    public int Entries { get; private set; }

    /// <summary>Whether the raid has gone on for long enough that <c>RaidSeeds</c> has counted it as played.</summary>
    public bool IsCounted { get; set; }

    /// <summary>Whether the user was in this room before, and has proven that it was him.</summary>
    public bool Knows(RelayMember user) => Knows(user.UserId, user.Secret);
    public bool Knows(string userId, string secret) => Session.SlotOf(userId)?.Secret == secret;

    /// <summary>The user's connection to this room. Null: he has none.</summary>
    public RelayMember? LineOf(string userId) => (RelayMember?)Session.SlotOf(userId)?.Member?.Connection;

    /// <summary>Lets a user in. Null: he is in. Otherwise, the reason why not.</summary>
    public string? Enter(RelayMember user, Pass pass)
    {
        // User ids are no secret: a player who comes back has to know the secret with which he first came.
        if (Session.SlotOf(user.UserId) != null && !Knows(user)) return "Somebody with this user id is in the room already.";
        if (Session.LockOf(user.UserId) is { Ticks: > 0 } time)
            return $"That was more than the others can take. You may come back in {Math.Ceiling(time.TotalSeconds)} seconds.";
        if (Session.IsOneTooMany(user.UserId, pass)) return "Others of your squad have its places in this raid.";
        if (Session.Enter(user.UserId, user, pass) is not { } member) return "The room is full.";

        member.Slot.Secret = user.Secret;
        user.Enter(this, member);
        Entries++;
        return null;
    }
}
