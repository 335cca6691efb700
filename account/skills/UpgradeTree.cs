using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// Upgrades that belong together. Of all of them, one at a time can be built.
/// Designers' own are only read; the player has a copy of each, with his levels.
public abstract class UpgradeTree : Asset, IChecked
{
    public enum TypeSkillTree { Player = 0, StashPlayer = 1, Shop = 2 }

    /// The player looks at the tree. What was built meanwhile is applied now.
    public event Action? OnOpenSkillTree;

    public TypeSkillTree Type { get; init; }

    /// The player is looking at it.
    public bool IsOpen { get; private set; }

    public abstract IEnumerable<TimedUpgrade> All { get; }

    public void Open()
    {
        OnOpenSkillTree?.Invoke();
        IsOpen = true;
    }

    public void Close() => IsOpen = false;

    public TimedUpgrade? Find(string id) => All.FirstOrDefault(upgrade => upgrade.IDUpgrade == id);

    /// None before the first.
    public abstract TimedUpgrade? GetPreviousUpgrade(TimedUpgrade upgrade);

    public bool HasUpgradeInProcess() => All.Any(upgrade => upgrade.IsInProcess());
    public void SetTimerUpgrades() => EachUpgrade(upgrade => upgrade.CheckTimer());
    public void UnlockAllUpgrades() => EachUpgrade(upgrade => upgrade.UpgradeLink.SetLevelUpgrade(upgrade.UpgradeLink.Steps.Length));
    public void CleanAllUpgrades() => EachUpgrade(upgrade => upgrade.UpgradeLink.SetLevelUpgrade(0));

    public abstract JsonObject ToSave();

    public virtual void Check(CheckReport report)
    {
        foreach (var upgrade in All)
        {
            if (!Guid.TryParseExact(upgrade.IDUpgrade, "D", out _)) report.Problem(upgrade.UpgradeLink.Name, "needs a GUID as its IDUpgrade: saves know it by that.");
            if (report.Assets.All.OfType<UpgradeTree>().SelectMany(tree => tree.All).Count(other => other.IDUpgrade == upgrade.IDUpgrade) > 1)
                report.Problem(upgrade.UpgradeLink.Name, "has the IDUpgrade of another upgrade. Make a new one.");
            if (upgrade.UpgradeLink.Steps.Length == 0) report.Problem(upgrade.UpgradeLink.Name, "has no steps. Write at least one.");

            // Each is tested alone, so a currency that stands there twice could be asked for more than there is.
            if (upgrade.UpgradeLink.Steps.Any(step => step.Price.DistinctBy(cost => cost.Currency).Count() < step.Price.Length))
                report.Problem(upgrade.UpgradeLink.Name, "names a currency twice in one price. Add them up.");
            foreach (var other in upgrade.Requirements.OfType<Requirement_Upgrade>())
            {
                if (Find(other.UpgradeToCheck_ID) == null) report.Problem(upgrade.UpgradeLink.Name, $"requires {other.UpgradeToCheck_ID}, which isn't in its tree.");
            }
        }
    }

    /// The player's own copy, with the levels of his save. Fails on records that can't be read.
    public abstract UpgradeTree For(SkillTrees skills, JsonNode? saved);

    protected T Copy<T>() where T : UpgradeTree
    {
        var copy = (T)MemberwiseClone();
        (copy.OnOpenSkillTree, copy.IsOpen) = (null, false);
        return copy;
    }

    private void EachUpgrade(Action<TimedUpgrade> act)
    {
        foreach (var upgrade in All.ToArray()) act(upgrade);
    }
}
