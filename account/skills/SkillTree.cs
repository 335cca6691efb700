/*
 * Holds upgrades grouped in categories, both as written in the content and as one player's copy
 * with his progress. SkillTree.For makes that copy: it hands each category its saved record, found
 * by id, and the category does the same for its upgrades. ToSave writes the same structure back.
 * The copy's upgrades are linked last, when all its categories are in place.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>Upgrades in categories. A category can stay closed until the player has reached a certain level.</summary>
[AssetFolder("skill-trees")]
public sealed class SkillTree : UpgradeTree
{
    /// <summary>
    /// Not readonly, because For replaces it on a finished copy, where the init accessor can no
    /// longer be used.
    /// </summary>
    private SkillTreeCategory[] _categories = [];

    public required SkillTreeCategory[] Categories { get => _categories; init => _categories = value; }
    /// <summary>
    /// Worked out on each call, so a copy lists its own upgrades as soon as its categories are
    /// replaced.
    /// </summary>
    public override IEnumerable<TimedUpgrade> All => _categories.SelectMany(category => category.Upgrades);

    public override TimedUpgrade? GetPreviousUpgrade(TimedUpgrade upgrade)
    {
        // An upgrade that is in no category gets an empty row, and so has no previous one.
        var row = Array.Find(_categories, category => category.Upgrades.Contains(upgrade))?.Upgrades ?? [];
        // The third upgrade (index 2) yields index 1. The first yields -1, for which
        // ElementAtOrDefault returns null.
        return row.ElementAtOrDefault(Array.IndexOf(row, upgrade) - 1);
    }

    public override JsonObject ToSave() =>
        new() { ["Categories"] = new JsonArray([.. _categories.Select(category => category.ToSave())]) };

    /// <summary>
    /// Without a save, each category gets null for its record. Saved categories whose id is no
    /// longer in the content are passed over.
    /// </summary>
    public override SkillTree For(SkillTrees skills, JsonNode? saved)
    {
        var copy = Copy<SkillTree>();
        var records = saved?["Categories"]?.AsArray();
        copy._categories =
        [
            .. _categories.Select(category =>
                category.For(skills, copy, records?.FirstOrDefault(record => (string?)record?["IDCategory"] == category.IdCategory))),
        ];
        // Has to follow the assignment above: copy.All reads the new categories, and so does
        // GetPreviousUpgrade on the copy.
        foreach (var upgrade in copy.All) upgrade.Link();
        return copy;
    }
}

public sealed class SkillTreeCategory : IChecked
{
    /// <summary>
    /// MemberwiseClone copies only the references to these arrays. For therefore has to put new
    /// arrays into the copy; writing into the old ones would change the content for everyone.
    /// </summary>
    private Requirement[] _requirements = [];
    private CategoriesUpgrade[] _upgrades = [];

    /// <summary>A GUID. Saves know the category by it.</summary>
    public required string IdCategory { get; init; }
    public required string Name { get; init; }

    /// <summary>What has to be met for every upgrade of the category.</summary>
    public Requirement[] Requirements { get => _requirements; init => _requirements = value; }
    public required CategoriesUpgrade[] Upgrades { get => _upgrades; init => _upgrades = value; }

    /// <summary>
    /// True if there are no requirements. Ask the player's copy, whose requirements For has tied to
    /// that player.
    /// </summary>
    public bool IsAvailable() => Array.TrueForAll(_requirements, requirement => requirement.IsMet());

    public void Check(CheckReport report)
    {
        // Finds at least this category itself, so a different result means that an earlier one has
        // the same id. Of two that share an id, only the later is reported.
        var first = ((SkillTree)report.Asset).Categories.First(other => other.IdCategory == IdCategory);
        // "D" accepts only the form with hyphens and without braces.
        if (!Guid.TryParseExact(IdCategory, "D", out _))
            report.Problem(nameof(IdCategory), $"has to be one of its own, by which saves know it for good. {Guid.NewGuid()} is free.");
        else if (first != this)
            report.Problem(nameof(IdCategory), $"is also that of {first.Name}. Write {Guid.NewGuid()} for the newer one: saves know the older one by its id.");
        if (Requirements.Any(requirement => requirement is not RequirementLevelPlayer))
            report.Problem(nameof(Requirements), $"can only ask for a player's level ({nameof(RequirementLevelPlayer)}).");
    }

    /// <summary>
    /// For looks up these same names, so a change here has to be made there too.
    /// </summary>
    internal JsonObject ToSave() =>
        new() { ["IDCategory"] = IdCategory, ["Upgrades"] = new JsonArray([.. _upgrades.Select(upgrade => upgrade.ToSave())]) };

    /// <summary>The player's copy of the category. An upgrade keeps its saved level wherever it now stands in the category.</summary>
    internal SkillTreeCategory For(SkillTrees skills, SkillTree tree, JsonNode? saved)
    {
        var copy = (SkillTreeCategory)MemberwiseClone();
        var records = saved?["Upgrades"]?.AsArray();
        copy._requirements = [.. _requirements.Select(requirement => requirement.For(skills.Player))];
        // Records are matched by IsIn and not by position. The upgrades receive the requirements
        // as the content has them, not those just tied to the player.
        copy._upgrades =
        [
            .. _upgrades.Select(upgrade =>
                (CategoriesUpgrade)upgrade.For(skills, tree, records?.FirstOrDefault(upgrade.IsIn), _requirements)),
        ];
        return copy;
    }
}

/// <summary>
/// Changes only Rest; copying, saving and linking come from TimedUpgrade.
/// </summary>
public sealed class CategoriesUpgrade : TimedUpgrade
{
    /// <summary><c>None</c>, not <c>Done</c>: the upgrade may have further steps, which the player can build next.</summary>
    protected override StateUpgrade Rest => StateUpgrade.None;
}
