namespace Draskel.Accounts;

/// <summary>What a new player has, and which raids there are.</summary>
public sealed class StartContent
{
    /// <summary>What new players wear.</summary>
    public required string Outfit { get; init; }

    /// <summary>Items that new players find in their stash. They also have every outfit.</summary>
    public required string[] StarterItems { get; init; }

    /// <summary>True: new players aren't led through their first raids.</summary>
    public bool AvoidFTUE { get; init; }

    /// <summary>The raids that players can choose, in the order in which they are shown. A keycard that is carried out of one opens the next.</summary>
    public required string[] Raids { get; init; }
}
