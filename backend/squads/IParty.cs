namespace Draskel.Backend;

/// A squad as it was at some moment; a higher version is newer. The longest member leads it.
[GenerateSerializer, Immutable]
public sealed record Squad([property: Id(0)] string Id, [property: Id(1)] int MaxSize, [property: Id(2)] long Version, [property: Id(3)] Member[] Members)
{
    public bool Has(string userId) => Members.Any(member => member.UserId == userId);
    public bool IsLedBy(string userId) => Members[0].UserId == userId;
}

/// How somebody goes out of his squad. Closed: he has ended his game, and may soon be back. Lost: his line or his game has ended without a word.
public enum Parting { Left, Closed, Lost }

/// The members of one squad, and all that they say to each other.
public interface IParty : IGrainWithStringKey
{
    Task<Squad> Found(Member founder, int maxSize);

    /// With `again` it is founded anew if nobody is left, or its host has died. Repeated: his game has joined already, and is still the same one.
    Task<Squad> Join(Member member, bool again, bool isRepeated);

    /// After its host's death, by somebody who was in it until then.
    Task<Squad> Restore(Member member, Squad last);

    Task Leave(string userId, Parting how = Parting.Left);

    /// He has been let into the other one. False: whom he would meet there has come here at the same moment, and one of the two has to stay.
    Task<bool> LeaveFor(Squad other, string userId);

    /// None: nobody is in it.
    Task<Squad?> Read();

    /// He has another name or status.
    Task Update(Member member);

    /// About: the user whom it names.
    Task Say(Member sender, PartyMessage opCode, string text, string? about);

    /// Nobody else comes in, nor comes back after he was sent away.
    Task Invite(string userId);

    Task<string> Search(string userId, Wish wish, bool isDoubtful);

    /// Answers with the match if it was found before.
    Task<FoundMatch?> CancelSearch(string userId, string ticket);
}
