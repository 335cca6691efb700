using Draskel.Lockstep;

namespace Draskel.Online;

/// A room on the relay: its members, and the raid between them.
internal sealed class Room(string version, RoomOptions options, int seed, SessionRules rules, Func<Action, Task> run)
{
    private readonly Dictionary<string, string> _secrets = [];
    private int _lastNumber;

    public (string Version, string Name) Address { get; } = (version, options.Name);
    public RoomOptions Options { get; } = options;

    /// Of this one raid. Names and seeds come from players, who can say the same ones again.
    public string Raid { get; } = Guid.NewGuid().ToString("N");
    public RoomSession Session { get; } = new(options.MaxPlayers, seed, rules, run);

    /// For who hasn't said that he comes back. A leader who has left his squad's raid, or asks for it anew,
    /// sets out for another one under the same name. A match has only one: those who were matched come one after the other.
    public bool IsOpenFor(RelayMember user) =>
        (EmptySince == null || Session.IsMatch || AwaitsLeaderOf(user)) && Session.IsOpen && !Session.HasLeft(Address.Name)
            && !(user.UserId == Address.Name && _secrets.ContainsKey(user.UserId));

    /// A leader's line has broken before his guest was there. They meet as soon as he is back.
    private bool AwaitsLeaderOf(RelayMember user) => Session.HasPlaceOf(Address.Name) && !_secrets.ContainsKey(user.UserId);

    /// Those to whom he wants to come are in a raid that lets nobody in any more. Another one under its name would be his alone.
    public bool HasBegunWithout(RelayMember user, Pass pass) =>
        !Session.IsOpen && (pass.IsLed ? user.UserId != Address.Name && IsHere(Address.Name) : pass.IsMatch);

    /// It lets nobody in any more, and its leader plays there, or may come back.
    public bool IsShutWithLeader => !Session.IsOpen && Session.HasPlaceOf(Address.Name);

    /// Its raid has gone on for a while, and was counted as one.
    public bool IsCounted { get; set; }

    /// None while somebody is in it.
    public TimeSpan? EmptySince { get; set; }

    /// The user was here before, and has proven it.
    public bool Knows(RelayMember user) => Knows(user.UserId, user.Secret);
    public bool Knows(string userId, string secret) => _secrets.TryGetValue(userId, out var known) && known == secret;

    public string SecretOf(string userId) => _secrets[userId];

    /// None: he isn't here.
    public RelayMember? LineOf(string userId) => (RelayMember?)Session.Members.FirstOrDefault(member => member.Slot.UserId == userId)?.Line;

    /// None: the user was never here.
    public Pass? PassOf(RelayMember user) => Knows(user) ? Session.PassOf(user.UserId) : null;

    private bool IsHere(string userId) => Session.Members.Any(member => member.Slot.UserId == userId);

    /// Lets a user in. None, or why not.
    public string? Enter(RelayMember user, Pass pass)
    {
        // Names are no secret: whoever comes back has to know the secret with which he came first.
        if (_secrets.ContainsKey(user.UserId) && !Knows(user)) return "Somebody with this user id is in the room already.";
        if (Session.LockOf(user.UserId) is { Ticks: > 0 } time)
            return $"That was more than the others can take. You may come back in {Math.Ceiling(time.TotalSeconds)} seconds.";
        if (Session.IsOneTooMany(user.UserId, pass)) return "Others of your squad have its places in this raid.";
        if (Session.Enter(user.UserId, user, pass) is not { } member) return "The room is full.";

        EmptySince = null;
        _secrets[user.UserId] = user.Secret;
        user.Enter(this, member, ++_lastNumber);
        return null;
    }
}
