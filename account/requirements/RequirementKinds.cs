namespace Draskel.Accounts;

/// <summary>The player has enough money for a price. The requirement doesn't take the money.</summary>
public sealed class RequirementPrice : Requirement
{
    private TimedUpgrade? _owner;

    public Cost Cost { get; init; }

    private Price Price => Player.Wallet.PriceOf(Cost);

    public override string GetDescription() => Price.ToString(Price.CurrentAmountFormat.Slash, Player.Wallet);

    public override void Register()
    {
        if (Player.Wallet.GetResource(Cost.Currency) is { } resource) resource.Changed += Follow;
    }

    public override void Unregister()
    {
        if (Player.Wallet.GetResource(Cost.Currency) is { } resource) resource.Changed -= Follow;
    }

    internal override void Init(TimedUpgrade owner, UpgradeTree tree) => _owner = owner;

    protected override bool Test() => Player.Wallet.CanBuy(Price);

    private void Follow(int amount, int before)
    {
        RequirementUpdate();
        if (IsMet()) _owner?.CheckRequirement();
    }
}

public sealed class RequirementLevelPlayer : Requirement, IChecked
{
    /// <summary>The level as players see it. Below zero: the requirement is never met.</summary>
    public int LevelNeeded { get; init; } = 1;

    public override string GetDescription() => $"Reach level {LevelNeeded}";
    public override void Register() => Player.Levels.OnLevelUpPlayer += RequirementUpdate;
    public override void Unregister() => Player.Levels.OnLevelUpPlayer -= RequirementUpdate;

    public void Check(CheckReport report)
    {
        if (report.Assets.All.OfType<LevelData>().FirstOrDefault(levels => levels.XpLevels.Length < LevelNeeded) is { } known)
            report.Problem(nameof(LevelNeeded), $"is {LevelNeeded}, and levels/ lists {known.XpLevels.Length}: nobody would get there. Write less, or add some there.");
    }

    protected override bool Test() => LevelNeeded >= 0 && Player.Levels.CurrentLevelDisplay >= LevelNeeded;
}

public sealed class RequirementProgressStory : Requirement
{
    public CompareData CompareData { get; init; }

    public override string GetDescription() => "Should not be displayed";
    public override void Register() => Player.Story.OnStoryIndexSet += Follow;
    public override void Unregister() => Player.Story.OnStoryIndexSet -= Follow;

    protected override bool Test() => CompareData.CompareValue(Player.Story.Chapter);

    private void Follow(int index) => RequirementUpdate();
}

/// <summary>Another upgrade of the same tree has reached a level. <c>Register</c> isn't needed for this: once the level is reached, the upgrade that has this
/// requirement checks by itself whether it is open now.</summary>
public abstract class UpgradeRequirement : Requirement
{
    private TimedUpgrade? _owner, _watched;
    private int _level;

    /// <summary>The level that the other upgrade has to reach. Below zero: its highest level.</summary>
    public int LevelNeeded { get; init; } = 1;

    public override string GetDescription() =>
        _watched == null ? "No link to SkillTree found" : $"{_watched.UpgradeLink.Name} level {_level}";

    internal sealed override void Init(TimedUpgrade owner, UpgradeTree tree)
    {
        _owner = owner;
        _watched = Find(owner, tree);
        ForceMet = _watched == null;
        if (_watched is not { UpgradeLink: { } upgrade }) return;
        _level = LevelNeeded < 0 ? upgrade.Steps.Length : Math.Min(LevelNeeded, upgrade.Steps.Length);
        upgrade.OnApplyUpgrade += Follow;
    }

    protected abstract TimedUpgrade? Find(TimedUpgrade owner, UpgradeTree tree);
    protected override bool Test() => _watched?.UpgradeLink.CurrentLevel >= _level;

    private void Follow()
    {
        if (!Test()) return;
        _watched!.UpgradeLink.OnApplyUpgrade -= Follow;
        _owner!.CheckRequirement();
    }
}

/// <summary>An upgrade opens only after the one before it, in the same category or track, has reached a level. For the first upgrade the requirement is always
/// met.</summary>
public sealed class RequirementPreviousUpgrade : UpgradeRequirement
{
    protected override TimedUpgrade? Find(TimedUpgrade owner, UpgradeTree tree) => tree.GetPreviousUpgrade(owner);
}

/// <summary>An upgrade of the tree, named by its id, has reached a level.</summary>
public sealed class RequirementUpgrade : UpgradeRequirement
{
    public required string UpgradeToCheckId { get; init; }

    protected override TimedUpgrade? Find(TimedUpgrade owner, UpgradeTree tree) => tree.Find(UpgradeToCheckId);
}
