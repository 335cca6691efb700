namespace Draskel.Accounts;

/// What a new player has, and which raids there are.
public sealed class StartContent
{
    /// What new players wear.
    public required string Outfit { get; init; }

    /// What new players find in their stash, beside every outfit.
    public required string[] StarterItems { get; init; }

    /// True: new players aren't led through their first raids.
    public bool AvoidFTUE { get; init; }

    /// Which raids players may choose, in the order in which they are shown and open up. Saves keep their places, so only add at the end.
    public required string[] Raids { get; init; }
}
