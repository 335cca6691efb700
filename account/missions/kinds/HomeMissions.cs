/*
 * Turns deeds such as upgrades, purchases and new levels into mission progress. Worth rates a deed
 * in steps, with 0 for one that doesn't match, and SetProgress takes the new total. Two missions
 * ask for a lasting state, an open building or a reached level, so they also look at that state in
 * RegisterProgress: the deed itself may lie in the past. The Check methods test the ids that
 * designers write, and use the report's assets because they need no player.
 */
namespace Draskel.Accounts;

public sealed class MissionAddFriend : Mission<FriendAdded>
{
    protected override string UsualDescription => $"Add {TargetProgress} Friends";
}

public sealed class MissionCustomizeCharacter : Mission<AppearanceChanged>
{
    protected override string UsualDescription => "Customize your character";
}

/// <summary>The mission is completed at its start if the building is already open.</summary>
public sealed class MissionBuildBuilding : Mission<BuildingOpened>
{
    public required string IdToBuild { get; init; }
    public string NameBuilding { get; init; } = "";

    protected override string UsualDescription => $"Build {NameBuilding}";

    public override void Check(CheckReport report)
    {
        base.Check(report);
        // Worth compares ids, so a mistyped one would leave a mission that no BuildingOpened can
        // advance.
        if (report.Assets.Find<BuildingData>(IdToBuild) == null) report.Problem(nameof(IdToBuild), "has to name a building of content/buildings.");
    }

    protected override void RegisterProgress()
    {
        base.RegisterProgress();
        if (Player.Buildings.IsOpen(IdToBuild)) SetProgress(1);
    }

    protected override int Worth(BuildingOpened opened) => opened.Building == IdToBuild ? 1 : 0;
}

public sealed class MissionLevelUpPlayer : Mission<LevelGained>
{
    protected override string UsualDescription => $"Level up {TargetProgress} times";
}

/// <summary>The mission is completed at its start if the player has already reached the level.</summary>
public sealed class MissionReachLevel : Mission
{
    /// <summary>The level as players see it, which counts from 1.</summary>
    public required int TargetLevel { get; init; }

    protected override string UsualDescription => $"Play Raids to reach Player Level {TargetLevel}";

    private bool IsReached => Player.Progress.Levels.CurrentLevelDisplay >= TargetLevel;

    protected override void RegisterProgress()
    {
        base.RegisterProgress();
        if (IsReached) SetProgress(1);
    }

    /// <summary>
    /// The pattern is tested as a whole before &amp;&amp;, so both deeds also need IsReached. With
    /// a TargetLevel of 5, rising to displayed level 4 gives 0, and rising to 5 gives 1.
    /// </summary>
    protected override int Worth(Deed deed) => deed is LevelGained or PassBegun && IsReached ? 1 : 0;
}

public sealed class MissionUpgradeASkill : Mission<SkillUpgraded>
{
    /// <summary>Empty: any skill.</summary>
    public string IdSkill { get; init; } = "";

    /// <summary>
    /// With an id, the text names the skill and leaves out TargetProgress. If no tree has the id,
    /// nothing follows "Upgrade".
    /// </summary>
    protected override string UsualDescription =>
        IdSkill == "" ? $"Upgrade {TargetProgress} skill" : $"Upgrade {FindSkill(Player.Rules.Assets)?.UpgradeLink.Name}";

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (IdSkill != "" && FindSkill(report.Assets) == null) report.Problem(nameof(IdSkill), "has to be the idUpgrade of a skill.");
    }

    protected override int Worth(SkillUpgraded upgraded) => IdSkill == "" || upgraded.Id == IdSkill ? 1 : 0;

    /// <summary>
    /// Asks one tree after another and stops at the first that has the id; null if none has. The
    /// assets are a parameter because Check passes the report's and the description passes the
    /// player's.
    /// </summary>
    private TimedUpgrade? FindSkill(AssetDatabase assets) =>
        assets.All.OfType<UpgradeTree>().Select(tree => tree.Find(IdSkill)).FirstOrDefault(skill => skill != null);
}

public sealed class MissionSpendCurrency : Mission<MoneySpent>
{
    public ResourceType CurrencyType { get; init; }

    /// <summary>
    /// GetResource gives null for a type that is no currency, and the text then ends after the
    /// amount.
    /// </summary>
    protected override string UsualDescription => $"Spend {TargetProgress:N0} {Player.Progress.Wallet.GetResource(CurrencyType)?.ResourceData.DisplayName}";

    /// <summary>
    /// Steps are units of money, not purchases: 250 spent in the right currency is worth 250.
    /// </summary>
    protected override int Worth(MoneySpent spent) => spent.Currency == CurrencyType ? spent.Amount : 0;

    // Money that is spent while the mission makes no progress is remembered, and counts with the next purchase.
    protected override void Advance(Deed deed, int steps)
    {
        // Raises the progress before SetProgress can turn the new value down. At 100, a purchase
        // of 50 leaves 150 even then, and a later one of 30 passes on 180.
        CurrentProgress += steps;
        SetProgress(CurrentProgress);
    }
}

public sealed class MissionCollectRewardBattlePass : Mission<RewardCollected>
{
    /// <summary>Empty: any reward.</summary>
    public string IdReward { get; init; } = "";

    protected override string UsualDescription => "Collect battlePass Reward";

    protected override int Worth(RewardCollected collected) => IdReward == "" || collected.Id == IdReward ? 1 : 0;
}

public sealed class MissionSelectRaid : Mission<RaidSelected>
{
    public required string IdSelectRaid { get; init; }

    protected override string UsualDescription => "Select Raid";

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (!report.Assets.All.OfType<PlayData>().Any(raid => raid.RaidId == IdSelectRaid))
            report.Problem(nameof(IdSelectRaid), "has to be the id of a raid in content/modes.");
    }

    protected override int Worth(RaidSelected selected) => selected.Id == IdSelectRaid ? 1 : 0;
}
