namespace Draskel.Accounts;

/// What designers let the game begin with.
public sealed class StartContent
{
    /// What new players wear.
    public required string Outfit { get; init; }

    /// What new players find in their stash, beside every outfit.
    public required string[] StarterItems { get; init; }

    /// Nobody is led through his first raids.
    public bool AvoidFTUE { get; init; }

    /// Which raids players may choose, in the order in which they are shown and open up. Saves keep their places, so only add at the end.
    public required string[] Raids { get; init; }
}
