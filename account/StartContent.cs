namespace Draskel.Accounts;

/// <summary>What a new player has, and which raids there are.</summary>
public sealed class StartContent
{
    /// <summary>What new players wear.</summary>
    public required string Outfit { get; init; }

    /// <summary>What new players find in their stash, beside every outfit.</summary>
    public required string[] StarterItems { get; init; }

    /// <summary>True: new players aren't led through their first raids.</summary>
    public bool AvoidFTUE { get; init; }

    /// <summary>Which raids players may choose, in the order in which they are shown and open up. Saves keep their places, so only add at the end.</summary>
    public required string[] Raids { get; init; }
}
