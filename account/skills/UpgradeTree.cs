using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>Upgrades that belong together, and of which one at a time can be built.
/// Trees of the designers' data are only read. The player has a copy of each, with his levels.</summary>
public abstract class UpgradeTree : Asset
{
    public enum TypeSkillTree { Player = 0, StashPlayer = 1, Shop = 2 }

    /// <summary>The player opens the tree. Steps that were built since he last looked count now.</summary>
    public event Action? OnOpenSkillTree;

    public TypeSkillTree Type { get; init; }

    /// <summary>The player is looking at the tree.</summary>
    public bool IsOpen { get; private set; }

    public abstract IEnumerable<TimedUpgrade> All { get; }

    public void Open()
    {
        OnOpenSkillTree?.Invoke();
        IsOpen = true;
    }

    public void Close() => IsOpen = false;

    public TimedUpgrade? Find(string id) => All.FirstOrDefault(upgrade => upgrade.IdUpgrade == id);

    /// <summary>Sets the highest values that skills can have in a raid, so that no player can enter one with more than can be learnt.</summary>
    public override void Loaded(AssetDatabase assets)
    {
        foreach (var settings in assets.All.OfType<GameplaySettings>()) settings.LimitSkills(SkillTrees.MostOf(assets));
    }

    /// <summary>The upgrade before this one in the same track or category. Null: this one is the first there.</summary>
    public abstract TimedUpgrade? GetPreviousUpgrade(TimedUpgrade upgrade);

    public bool HasUpgradeInProcess() => All.Any(upgrade => upgrade.IsInProcess());
    public void SetTimerUpgrades() => EachUpgrade(upgrade => upgrade.CheckTimer());
    public void UnlockAllUpgrades() =>
        EachUpgrade(upgrade => upgrade.UpgradeLink.SetLevelUpgrade(upgrade.UpgradeLink.Steps.Length));

    public void CleanAllUpgrades() => EachUpgrade(upgrade => upgrade.UpgradeLink.SetLevelUpgrade(0));

    public abstract JsonObject ToSave();

    /// <summary>The player's own copy, with the levels of his save. Fails on records that can't be read.</summary>
    public abstract UpgradeTree For(SkillTrees skills, JsonNode? saved);

    protected T Copy<T>() where T : UpgradeTree
    {
        var copy = (T)MemberwiseClone();
        copy.OnOpenSkillTree = null;
        copy.IsOpen = false;
        return copy;
    }

    private void EachUpgrade(Action<TimedUpgrade> act)
    {
        foreach (var upgrade in All.ToArray()) act(upgrade);
    }
}
