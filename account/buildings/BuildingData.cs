namespace Draskel.Accounts;

/// <summary>The work of a character in the headquarters.</summary>
public enum NPCRole { None = 0, Shopkeeper = 1, Builder = 2, Mentor = 3 }

/// <summary>A building of the headquarters. Saves and the map know it by the asset's name.</summary>
[AssetFolder("buildings")]
public sealed class BuildingData : Asset, IChecked
{
    public required string Title { get; init; }

    /// <summary>What the character who wants the building says about it.</summary>
    public string description { get; init; } = "";

    /// <summary>The building opens by itself once all these requirements are met.</summary>
    public Requirement[] unlockRequirements { get; init; } = [];

    /// <summary>What the player has to do in the story before the building opens, such as "Visit the shop". Empty: it doesn't wait for the story.</summary>
    public string storyStep { get; init; } = "";

    /// <summary>The work of the character that stands in the building.</summary>
    public NPCRole tenantType { get; init; }

    public void Check(CheckReport report)
    {
        if (unlockRequirements.Length > 0 && !unlockRequirements.Any(need => need is Requirement_LevelPlayer { levelNeeded: >= 0 }))
            report.Problem(nameof(unlockRequirements), "need a Requirement_LevelPlayer for the sign. Add one, with level 1 if need be.");
        if (storyStep.Length == 0 && unlockRequirements.Any(need => need is Requirement_ProgressStory))
            report.Problem(nameof(storyStep), "is missing: players wouldn't know what the building waits for. Write the step that they have to take.");
        if (!report.Assets.All.OfType<MapDefinition>().SelectMany(map => map.points).Any(point => point.name == Name))
            report.Problem(nameof(Title), $"can't be seen: no map has a point {Name}. Add it to the points of lobby.map.json, with {Name}_waiting and {Name}_working.");
        if (unlockRequirements.Any(need => need is UpgradeRequirement))
            report.Problem(nameof(unlockRequirements), "can't ask for upgrades: only skill trees know them.");
    }
}
