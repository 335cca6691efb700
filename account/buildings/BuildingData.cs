namespace Draskel.Accounts;

/// <summary>The work of a character in the headquarters.</summary>
public enum NPCRole { None = 0, Shopkeeper = 1, Builder = 2, Mentor = 3 }

/// <summary>A building of the headquarters. Saves and the map know it by the asset's name.</summary>
[AssetFolder("buildings")]
public sealed class BuildingData : Asset, IChecked
{
    public required string Title { get; init; }

    /// <summary>What the character who wants the building says about it.</summary>
    public string Description { get; init; } = "";

    /// <summary>The building opens by itself once all these requirements are met.</summary>
    public Requirement[] UnlockRequirements { get; init; } = [];

    /// <summary>What the player has to do in the story before the building opens, such as "Visit the shop". Empty: it doesn't wait for the story.</summary>
    public string StoryStep { get; init; } = "";

    /// <summary>The work of the character that stands in the building.</summary>
    public NPCRole TenantType { get; init; }

    public void Check(CheckReport report)
    {
        if (UnlockRequirements.Length > 0 && !UnlockRequirements.Any(need => need is RequirementLevelPlayer { LevelNeeded: >= 0 }))
            report.Problem(nameof(UnlockRequirements), $"need a {nameof(RequirementLevelPlayer)} for the sign. Add one, with level 1 if need be.");
        if (StoryStep.Length == 0 && UnlockRequirements.Any(need => need is RequirementProgressStory))
            report.Problem(nameof(StoryStep), "is missing: players wouldn't know what the building waits for. Write the step that they have to take.");
        if (!report.Assets.All.OfType<MapDefinition>().SelectMany(map => map.Points).Any(point => point.Name == Name))
            report.Problem(nameof(Title), $"can't be seen: no map has a point {Name}. Add it to the points of lobby.map.json, with {Name}_waiting and {Name}_working.");
        if (UnlockRequirements.Any(need => need is UpgradeRequirement))
            report.Problem(nameof(UnlockRequirements), "can't ask for upgrades: only skill trees know them.");
    }
}
