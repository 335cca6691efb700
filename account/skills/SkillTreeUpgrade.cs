using System.Globalization;

namespace Draskel.Accounts;

/// One step of an upgrade: what it gives, costs and takes in seconds.
public sealed class SkillTreeUpgradeStep
{
    public float Value { get; init; }
    public Cost[] Price { get; init; } = [];
    [Allowed(0, 100000000)] public float TimeToBuild { get; init; }
}

/// A skill that the player can learn, and how far he has come with it. Each kind of skill is a class in `SkillTreeUpgradeKinds.cs`.
public abstract class SkillTreeUpgrade
{
    /// A step was paid and is being built.
    public event Action? OnStartUpgrade;

    /// The level has changed, and the totals are new.
    public event Action? OnApplyUpgrade;

    public required string Name { get; init; }

    /// The name of the skill's icon.
    public string Icone { get; init; } = "";
    public string Description { get; init; } = "";
    public required SkillTreeUpgradeStep[] Steps { get; init; }

    /// How many steps are done.
    public int CurrentLevel { get; private set; }

    protected SkillTrees Skills { get; private set; } = null!;

    /// What the next step gives, or the last one if all are done.
    protected float Next => Steps[Math.Min(CurrentLevel, Steps.Length - 1)].Value;

    /// What the last step that is done gave.
    protected float Last => Reached.Select(step => step.Value).LastOrDefault();

    protected IEnumerable<SkillTreeUpgradeStep> Reached => Steps.Take(CurrentLevel);

    /// Null if all steps are done.
    public SkillTreeUpgradeStep? GetNextStep() => CurrentLevel < Steps.Length ? Steps[CurrentLevel] : null;

    /// The text for players that shows the value now, and after the next step.
    public virtual string GetNextStepValue() => Text(Next);

    /// A shorter text, such as "+10hp".
    public virtual string GetNextStepValueSimple() => GetNextStepValue();

    /// For testers: sets the level for free.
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

    /// Whether the values of the steps have to be below zero. Otherwise, they have to be above.
    internal virtual bool IsBelowZero => false;

    /// Adds the skill to the totals, which are calculated from the start each time.
    internal abstract void CalculateUpgrade(ref UpgradeStats totals);

    /// Adds the skill to the totals as if all its steps were done.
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
