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

    /// <summary>The player's copy of the track, with his saved levels.</summary>
    public override SkillTreeLinear For(SkillTrees skills, JsonNode? saved)
    {
        var copy = Copy<SkillTreeLinear>();
        var records = saved?["Upgrades"]?.AsArray();
        copy._upgrades = [.. _upgrades.Select(upgrade => (SkillTreeLinearUpgrade)upgrade.For(skills, copy, RecordOf(upgrade, records)))];
        foreach (var upgrade in copy._upgrades) upgrade.Link();
        return copy;
    }

    /// <summary>An upgrade keeps its record wherever it now stands. One that replaces another at the same position gets the other's.</summary>
    private JsonNode? RecordOf(SkillTreeLinearUpgrade upgrade, JsonArray? records)
    {
        if (records?.FirstOrDefault(upgrade.IsIn) is { } own) return own;
        var replaced = records?.ElementAtOrDefault(Array.IndexOf(_upgrades, upgrade));
        return Array.Exists(_upgrades, other => other.IsIn(replaced)) ? null : replaced;
    }
}

public sealed class SkillTreeLinearUpgrade : TimedUpgrade
{
    protected override StateUpgrade Rest => StateUpgrade.Done;
}
