namespace Draskel.Accounts;

/// <summary>A skill whose steps add up: its value is the sum of all steps that are done.</summary>
public abstract class GrowingSkill : SkillTreeUpgrade
{
    internal override void CalculateUpgrade(ref UpgradeStats totals)
    {
        foreach (var step in Reached) Field(ref totals) += step.Value.ToFixed();
    }

    protected abstract ref Fixed Field(ref UpgradeStats totals);

    /// <summary>What all upgrades of this kind add up to, now and with the next step: "10hp &gt; 20hp".</summary>
    protected string Growth(string unit, float start = 0)
    {
        var now = start + Total();
        return $"{Text(now)}{unit} > {Text(now + Gain)}{unit}";
    }

    /// <summary>What the next step adds. 0: all steps are done.</summary>
    protected float Gain => GetNextStep() == null ? 0 : Next;

    protected float Total()
    {
        var totals = Skills.Totals;
        return Field(ref totals).ToFloat();
    }
}

/// <summary>A skill that shortens a time. Its steps are percentages below zero.</summary>
public abstract class ShorteningSkill : GrowingSkill
{
    internal override bool IsBelowZero => true;

    protected string Shrinking(float seconds)
    {
        var now = Total();
        return $"{Text(Shorten(seconds, now))}s > {Text(Shorten(seconds, now + Gain))}s";
    }

    /// <summary>How long it takes with the skill. <c>percent</c>: what all steps that are done add up to, below zero.</summary>
    protected virtual float Shorten(float seconds, float percent) => MathF.Abs(seconds + (seconds * percent / 100));
}

/// <summary>A skill that makes the player work faster. With 50 % more speed, the work takes two thirds of the time, not half of it.</summary>
public abstract class HasteningSkill : ShorteningSkill
{
    protected override float Shorten(float seconds, float percent) => seconds / (1 - (percent / 100));
}

/// <summary>A skill whose steps replace each other: its value is that of the last step that is done.</summary>
public abstract class ReplacingSkill : SkillTreeUpgrade
{
    internal override void CalculateUpgrade(ref UpgradeStats totals)
    {
        if (CurrentLevel > 0) Field(ref totals) = Last.ToFixed();
    }

    protected abstract ref Fixed Field(ref UpgradeStats totals);
}

/// <summary>A skill that enlarges a grid. Each step adds whole cells.</summary>
public abstract class CellSkill : SkillTreeUpgrade
{
    public override string GetNextStepValueSimple() => $"+{Text(Next)} slots";

    internal override void CalculateUpgrade(ref UpgradeStats totals)
    {
        foreach (var step in Reached) Field(ref totals) += (ushort)(int)step.Value;
    }

    protected abstract ref ushort Field(ref UpgradeStats totals);
}

/// <summary>A skill that unlocks further slots of one kind.</summary>
public abstract class SlotSkill : SkillTreeUpgrade
{
    protected abstract string Slot { get; }

    /// <summary>How many slots are open now.</summary>
    protected int Count
    {
        get
        {
            var totals = Skills.Totals;
            return Field(ref totals);
        }
    }

    public override string GetNextStepValue() => Count > 1 ? "Maxed" : $"Unlock {Slot} {Count + 1}";

    internal override void CalculateUpgrade(ref UpgradeStats totals)
    {
        if (CurrentLevel > 0) Field(ref totals) += (ushort)(int)Last;
    }

    protected abstract ref ushort Field(ref UpgradeStats totals);
}
