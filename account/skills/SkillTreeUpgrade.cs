using System.Globalization;

namespace Draskel.Accounts;

/// <summary>One step of an upgrade: what it gives, what it costs, and how many seconds it takes to build.</summary>
public sealed class SkillTreeUpgradeStep
{
    public float Value { get; init; }
    public Cost[] Price { get; init; } = [];
    [Allowed(0, 100000000)] public float TimeToBuild { get; init; }
}

/// <summary>A skill that the player can learn, and how far he has come with it. Each kind of skill is a class in <c>SkillTreeUpgradeKinds.cs</c>.</summary>
public abstract class SkillTreeUpgrade
{
    /// <summary>A step was paid and is being built.</summary>
    public event Action? OnStartUpgrade;

    /// <summary>The level has changed, and the totals are new.</summary>
    public event Action? OnApplyUpgrade;

    public required string Name { get; init; }

    /// <summary>The name of the skill's icon.</summary>
    public string Icon { get; init; } = "";
    public string Description { get; init; } = "";
    public required SkillTreeUpgradeStep[] Steps { get; init; }

    /// <summary>How many steps are done.</summary>
    public int CurrentLevel { get; private set; }

    protected SkillTrees Skills { get; private set; } = null!;

    /// <summary>What the next step gives, or the last one if all are done.</summary>
    protected float Next => Steps[Math.Min(CurrentLevel, Steps.Length - 1)].Value;

    /// <summary>The value of the last step that is done. 0: none is done.</summary>
    protected float Last => Reached.Select(step => step.Value).LastOrDefault();

    protected IEnumerable<SkillTreeUpgradeStep> Reached => Steps.Take(CurrentLevel);

    /// <summary>Null if all steps are done.</summary>
    public SkillTreeUpgradeStep? GetNextStep() => CurrentLevel < Steps.Length ? Steps[CurrentLevel] : null;

    /// <summary>What the next step brings, as text for players: "10hp &gt; 20hp", "Unlock Dash", or only the step's value.</summary>
    public virtual string GetNextStepValue() => Text(Next);

    /// <summary>What the next step brings, such as "+10hp". Skills without such a short text return the same as <c>GetNextStepValue</c>.</summary>
    public virtual string GetNextStepValueSimple() => GetNextStepValue();

    /// <summary>For testers: sets the level for free.</summary>
    public void SetLevelUpgrade(int newLevel)
    {
        if (newLevel == CurrentLevel) return;
        CurrentLevel = newLevel;
        Apply();
    }

    internal SkillTreeUpgrade For(SkillTrees skills, int level)
    {
        var copy = (SkillTreeUpgrade)MemberwiseClone();
        copy.Skills = skills;
        copy.CurrentLevel = level;
        return copy;
    }

    internal void StartUpgrade()
    {
        var wallet = Skills.Player.Wallet;
        foreach (var cost in Steps[CurrentLevel].Price) wallet.Buy(wallet.PriceOf(cost));
        OnStartUpgrade?.Invoke();
    }

    internal void ApplyUpgrade()
    {
        CurrentLevel++;
        Apply();
    }

    /// <summary>Whether the values of the steps have to be below zero. Otherwise, they have to be above.</summary>
    internal virtual bool IsBelowZero => false;

    /// <summary>Adds the skill to the totals, which are calculated from the start each time.</summary>
    internal abstract void CalculateUpgrade(ref UpgradeStats totals);

    /// <summary>Adds the skill to the totals as if all its steps were done.</summary>
    internal void CalculateAll(ref UpgradeStats totals)
    {
        var done = (SkillTreeUpgrade)MemberwiseClone();
        done.CurrentLevel = Steps.Length;
        done.CalculateUpgrade(ref totals);
    }

    protected static string Text(float number) => number.ToString("0.##", CultureInfo.InvariantCulture);

    private void Apply()
    {
        Skills.Calculate();
        OnApplyUpgrade?.Invoke();
        Skills.Tell(this);
    }
}
