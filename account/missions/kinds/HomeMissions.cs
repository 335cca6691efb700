namespace Draskel.Accounts;

public sealed class Mission_AddFriend : Mission<FriendAdded>
{
    protected override string UsualDescription => $"Add {TargetProgress} Friends";
}

public sealed class Mission_CustomizeCharacter : Mission<AppearanceChanged>
{
    protected override string UsualDescription => "Customize your character";
}

/// <summary>The mission is completed at its start if the building is already open.</summary>
public sealed class Mission_BuildBuilding : Mission<BuildingOpened>
{
    public required string idToBuild { get; init; }
    public string _nameBuilding { get; init; } = "";

    protected override string UsualDescription => $"Build {_nameBuilding}";

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (report.Assets.Find<BuildingData>(idToBuild) == null) report.Problem(nameof(idToBuild), "has to name a building of content/buildings.");
    }

    protected override void RegisterProgress()
    {
        base.RegisterProgress();
        if (Player.Buildings.IsOpen(idToBuild)) SetProgress(1);
    }

    protected override int Worth(BuildingOpened opened) => opened.Building == idToBuild ? 1 : 0;
}

public sealed class Mission_LevelUPPlayer : Mission<LevelGained>
{
    protected override string UsualDescription => $"Level up {TargetProgress} times";
}

/// <summary>The mission is completed at its start if the player has already reached the level.</summary>
public sealed class Mission_ReachLevel : Mission
{
    /// <summary>The level as players see it, which counts from 1.</summary>
    public required int _targetLevel { get; init; }

    protected override string UsualDescription => $"Play Raids to reach Player Level {_targetLevel}";

    private bool IsReached => Player.Progress.Levels.CurrentLevelDisplay >= _targetLevel;

    protected override void RegisterProgress()
    {
        base.RegisterProgress();
        if (IsReached) SetProgress(1);
    }

    protected override int Worth(Deed deed) => deed is LevelGained or PassBegun && IsReached ? 1 : 0;
}

public sealed class Mission_UpgradeASkill : Mission<SkillUpgraded>
{
    /// <summary>Empty: any skill.</summary>
    public string _IDSkill { get; init; } = "";

    protected override string UsualDescription =>
        _IDSkill == "" ? $"Upgrade {TargetProgress} skill" : $"Upgrade {FindSkill(Player.Rules.Assets)?.UpgradeLink.Name}";

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (_IDSkill != "" && FindSkill(report.Assets) == null) report.Problem(nameof(_IDSkill), "has to be the IDUpgrade of a skill.");
    }

    protected override int Worth(SkillUpgraded upgraded) => _IDSkill == "" || upgraded.Id == _IDSkill ? 1 : 0;

    private TimedUpgrade? FindSkill(AssetDatabase assets) =>
        assets.All.OfType<UpgradeTree>().Select(tree => tree.Find(_IDSkill)).FirstOrDefault(skill => skill != null);
}

public sealed class Mission_SpendCurrency : Mission<MoneySpent>
{
    public ResourceType currencyType { get; init; }

    protected override string UsualDescription => $"Spend {TargetProgress:N0} {Player.Progress.Wallet.GetResource(currencyType)?.resourceData.displayName}";

    protected override int Worth(MoneySpent spent) => spent.Currency == currencyType ? spent.Amount : 0;

    // Money that is spent while the mission makes no progress is remembered, and counts with the next purchase.
    protected override void Advance(Deed deed, int steps)
    {
        CurrentProgress += steps;
        SetProgress(CurrentProgress);
    }
}

public sealed class Mission_CollectRewardBattlePass : Mission<RewardCollected>
{
    /// <summary>Empty: any reward.</summary>
    public string IDReward { get; init; } = "";

    protected override string UsualDescription => "Collect battlePass Reward";

    protected override int Worth(RewardCollected collected) => IDReward == "" || collected.Id == IDReward ? 1 : 0;
}

public sealed class Mission_SelectRaid : Mission<RaidSelected>
{
    public required string idSelectRaid { get; init; }

    protected override string UsualDescription => "Select Raid";

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (!report.Assets.All.OfType<PlayData>().Any(raid => raid.id == idSelectRaid))
            report.Problem(nameof(idSelectRaid), "has to be the id of a raid in content/modes.");
    }

    protected override int Worth(RaidSelected selected) => selected.Id == idSelectRaid ? 1 : 0;
}
