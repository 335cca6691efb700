using System.Globalization;

namespace Draskel.Accounts;

/// One step of an upgrade: what it gives, costs and takes in seconds.
public sealed class SkillTreeUpgradeStep
{
    public float Value { get; init; }
    public Cost[] Price { get; init; } = [];
    [Allowed(0, 100000000)] public float TimeToBuild { get; init; }
}

/// Something that can be learnt, and how far it has been. Each kind is a row in `SkillTreeUpgradeKinds`.
public abstract class SkillTreeUpgrade
{
    /// A step was paid and is being built.
    public event Action? OnStartUpgrade;

    /// The level has changed, and the totals are new.
    public event Action? OnApplyUpgrade;

    public required string Name { get; init; }

    /// The sign that stands for it.
    public string Icone { get; init; } = "";
    public string Description { get; init; } = "";
    public required SkillTreeUpgradeStep[] Steps { get; init; }

    /// Steps that are done.
    public int CurrentLevel { get; private set; }

    protected SkillTrees Skills { get; private set; } = null!;

    /// What the next step gives; the last one, when nothing is left.
    protected float Next => Steps[Math.Min(CurrentLevel, Steps.Length - 1)].Value;

    /// What the last step that is done gave.
    protected float Last => Reached.Select(step => step.Value).LastOrDefault();

    protected IEnumerable<SkillTreeUpgradeStep> Reached => Steps.Take(CurrentLevel);

    /// None when nothing is left.
    public SkillTreeUpgradeStep? GetNextStep() => CurrentLevel < Steps.Length ? Steps[CurrentLevel] : null;

    /// What is now, and what the next step makes of it.
    public virtual string GetNextStepValue() => Text(Next);

    /// The same in a few letters.
    public virtual string GetNextStepValueSimple() => GetNextStepValue();

    /// For those who try things out.
    public void SetLevelUpgrade(int newLevel)
    {
        if (newLevel == CurrentLevel) return;
        CurrentLevel = newLevel;
        Apply();
    }

    internal SkillTreeUpgrade For(SkillTrees skills, int level)
    {
        var copy = (SkillTreeUpgrade)MemberwiseClone();
        (copy.Skills, copy.CurrentLevel) = (skills, level);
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

    /// What its steps give. All others have to be above.
    internal virtual bool IsBelowZero => false;

    /// Adds to the totals, which begin anew each time.
    internal abstract void CalculateUpgrade(ref UpgradeStats totals);

    /// As if all its steps were done.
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
