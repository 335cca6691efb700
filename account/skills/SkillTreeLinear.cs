using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>Upgrades in one row, which the player learns in this order.</summary>
[AssetFolder("skill-tracks")]
public sealed class SkillTreeLinear : UpgradeTree
{
    private SkillTreeLinearUpgrade[] _upgrades = [];

    public required SkillTreeLinearUpgrade[] Upgrades { get => _upgrades; init => _upgrades = value; }
    public override IEnumerable<TimedUpgrade> All => _upgrades;

    public override TimedUpgrade? GetPreviousUpgrade(TimedUpgrade upgrade) =>
        _upgrades.ElementAtOrDefault(Array.IndexOf(_upgrades, upgrade) - 1);

    public override JsonObject ToSave() => new() { ["Upgrades"] = new JsonArray([.. _upgrades.Select(upgrade => upgrade.ToSave())]) };

    /// <summary>The player's copy of the track. Saved levels are found by position, not by id: a new upgrade at the position of an old one gets its
    /// level.</summary>
    public override SkillTreeLinear For(SkillTrees skills, JsonNode? saved)
    {
        var copy = Copy<SkillTreeLinear>();
        var records = saved?["Upgrades"]?.AsArray();
        copy._upgrades =
            [.. _upgrades.Select((upgrade, i) => (SkillTreeLinearUpgrade)upgrade.For(skills, copy, records?.ElementAtOrDefault(i)))];
        foreach (var upgrade in copy._upgrades) upgrade.Link();
        return copy;
    }
}

public sealed class SkillTreeLinearUpgrade : TimedUpgrade
{
    protected override StateUpgrade Rest => StateUpgrade.Done;
}
