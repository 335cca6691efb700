namespace Draskel.Backend;

/// A squad's state at some moment; a higher version is newer. Its leader is the first member, who has been in it longest.
[GenerateSerializer, Immutable]
public sealed record Squad(
    [property: Id(0)] string Id, [property: Id(1)] int MaxSize, [property: Id(2)] long Version, [property: Id(3)] Member[] Members)
{
    public bool Has(string userId) => Members.Any(member => member.UserId == userId);
    public bool IsLedBy(string userId) => Members[0].UserId == userId;
}

/// How a player leaves his squad. Closed: he has ended his game, and may soon be back. Lost: his connection or his game has ended without notice.
public enum Parting { Left, Closed, Lost }

/// The members of one squad, and all that they say to each other.
public interface IParty : IGrainWithStringKey
{
    Task<Squad> Found(Member founder, int maxSize);

    /// Lets a player in, or back in. `again`: if nobody is left in the squad, or its host has died, it is founded again. `isRepeated`: his game has already
    /// joined it, and hasn't restarted since then.
    Task<Squad> Join(Member member, bool again, bool isRepeated);

    /// Restores the squad after its host has died. `member` was in it until then, and `last` is the state that he knows.
    Task<Squad> Restore(Member member, Squad last);

    Task Leave(string userId, Parting how = Parting.Left);

    /// The player leaves this squad, since `other` has let him in. False: he stays, because a member of `other` has come here at the same moment to meet him.
    Task<bool> LeaveFor(Squad other, string userId);

    /// Null: nobody is in the squad.
    Task<Squad?> Read();

    /// Takes over a member's new name or status.
    Task Update(Member member);

    /// Sends a message to the other members. `about`: the id of the user whom it names.
    Task Say(Member sender, PartyMessage opCode, string text, string? about);

    /// Allows a player to join. Without an invitation nobody can, and after he was sent away a player needs another one.
    Task Invite(string userId);

    Task<string> Search(string userId, Wish wish, bool isDoubtful);

    /// Returns the match if it was found before.
    Task<FoundMatch?> CancelSearch(string userId, string ticket);
}
