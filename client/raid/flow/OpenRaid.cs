using Draskel.Online;

namespace Draskel.Client;

/// A raid that isn't over for this player: what he, and later its relay, knows of it.
public sealed partial record OpenRaid(string Mode)
{
    /// Empty until it has begun for him.
    public string Name { get; init; } = "";

    /// The relay's name for it, also when the place is lost.
    public string Raid { get; init; } = "";

    /// Lets him back in. None when he has lost it.
    public ReconnectInformation? Place { get; init; }

    /// Only his squad is there.
    public bool IsAlone { get; init; }

    /// It ends with the program, and that is no end of his.
    public bool IsLocal { get; init; }

    /// He has said what he brings, so it may be there, seen by him or not. Before that he can't lose anything.
    public bool HasCharacter { get; init; } = true;

    /// Others were there when he saw it last or later, and could take what he leaves behind. None: he hasn't seen who is there, and only the relay
    /// can say it.
    public bool? HasCompany { get; init; }

    /// He doesn't come back, and the relay hasn't answered yet whether he was gone before others could take anything.
    public bool IsGivenUp { get; init; }

    /// The relay has said that it has ended through nobody's doing.
    public string? WhyOver { get; init; }

    /// When its relay was heard last. Only of those that were set aside: the current one has `HeardAt`.
    public string Heard { get; init; } = "";

    public bool HasBegun => Name != "";

    /// He has left before it began for him, and nobody could take anything.
    public bool HasNeverBegun => !HasBegun && HasCompany == false && WhyOver == null;

    public bool CanReturn => !IsGivenUp && IsWithin(ReconnectInformation.Lifetime);

    /// Only the relay knows what is left for him there. If it says nothing for so long, what he has seen last counts.
    public bool IsUnanswered => !CanReturn && IsWithin(ReconnectInformation.Memory);

    double SecondsSinceHeard => Heard == "" ? Clock.SinceStart - HeardAt : SecondsSince(Heard);

    /// He goes for good. Before it has begun nobody can take anything, whoever is there. If it begins while his character still stands there, the
    /// relay says so.
    public OpenRaid GiveUp() => this with { IsGivenUp = true, HasCompany = HasBegun ? HasCompany : false };

    /// The relay knows who was there when he was away, and nothing of what he had seen before.
    public OpenRaid LearnOfOthers(bool wereThere) => this with { HasCompany = wereThere || HasCompany == true };

    /// Its relay has begun anew so long ago, and knows nothing of it. Only if it could still go on then it has ended with the server.
    public OpenRaid LoseRelay(TimeSpan since, string why) =>
        SecondsSinceHeard - since.TotalSeconds < ReconnectInformation.Lifetime.TotalSeconds ? this with { WhyOver = why } : LearnOfOthers(wereThere: false);

    bool IsWithin(TimeSpan time) => Place is { IsValid: true } && SecondsSinceHeard < time.TotalSeconds;
}
