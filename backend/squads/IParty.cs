namespace Draskel.Backend;

/// <summary>A squad's state at some moment; a higher version is newer. Its leader is the first member.</summary>
[GenerateSerializer, Immutable]
public sealed record Squad(
    [property: Id(0)] string Id, [property: Id(1)] int MaxSize, [property: Id(2)] long Version, [property: Id(3)] Member[] Members)
{
    public bool Has(string userId) => Members.Any(member => member.UserId == userId);
    public bool IsLedBy(string userId) => Members[0].UserId == userId;
}

/// <summary>How a player leaves his squad. Closed: he has ended his game, and may soon be back. Lost: his connection or his game has ended without notice.</summary>
public enum Parting { Left, Closed, Lost }

/// <summary>The members of one squad, and all that they say to each other.</summary>
public interface IParty : IGrainWithStringKey
{
    Task<Squad> Found(Member founder, int maxSize);

    /// <summary>Lets a player in, or back in. <c>again</c>: if nobody is left in the squad, or its host has died, it is founded again. <c>isRepeated</c>: his game has already
    /// joined it, and hasn't restarted since then.</summary>
    Task<Squad> Join(Member member, bool again, bool isRepeated);

    /// <summary>Restores the squad after its host has died. <c>member</c> was in it until then, and <c>last</c> is the state that he knows.</summary>
    Task<Squad> Restore(Member member, Squad last);

    Task Leave(string userId, Parting how = Parting.Left);

    /// <summary>The player leaves this squad, since <c>other</c> has let him in. False: he stays, because a member of <c>other</c> has come here at the same moment to meet
    /// him.</summary>
    Task<bool> LeaveFor(Squad other, string userId);

    /// <summary>Null: nobody is in the squad.</summary>
    Task<Squad?> Read();

    /// <summary>Takes over a member's new name or status.</summary>
    Task Update(Member member);

    /// <summary>Sends a message to the other members. <c>about</c>: the id of the user whom it names.</summary>
    Task Say(Member sender, PartyMessage opCode, string text, string? about);

    /// <summary>Allows a player to join. After he has left or was sent away, he needs another invitation.</summary>
    Task Invite(string userId);

    Task<string> Search(string userId, Wish wish, bool isDoubtful);

    /// <summary>Ends the squad's search. Returns the match if it was found before.</summary>
    Task<FoundMatch?> CancelSearch(string userId, string ticket);
}
