namespace Draskel.Accounts;

/// <summary>A battle pass as designers write it. Saves and timers know it by the asset's name.</summary>
[AssetFolder("battle-passes")]
public sealed class BattlePassData : Asset, IChecked
{
    private const string NoDay = "is a day that its month hasn't got.";

    /// <summary><c>Time</c>: the pass runs for <c>TimerBattlePass</c> after the mission board opens. <c>Date</c>: it runs from <c>StartDate</c> to <c>EndDate</c>, for all players
    /// at once.</summary>
    public enum TimeBattlePass { Time = 0, Date = 1 }

    /// <summary>A day, from midnight by the player's own clock.</summary>
    public struct Day
    {
        [Allowed(2000, 9999)] public int Year;
        [Allowed(1, 12)] public int Month;
        [Allowed(1, 31)] public int Date;

        /// <summary>False for a day such as February 30.</summary>
        public readonly bool Exists
        {
            get
            {
                if (Year is < 1 or > 9999 || Month is < 1 or > 12) return false;
                return Date > 0 && Date <= DateTime.DaysInMonth(Year, Month);
            }
        }

        public readonly DateTime Time => new(Year, Month, Date, 0, 0, 0, DateTimeKind.Unspecified);
    }

    public struct Step
    {
        [Allowed(0, 100000000)] public int XPNeeded;
        public Reward FreeReward;
        public Reward PremiumReward;

        /// <summary>The premium reward is shown larger than others.</summary>
        public bool BigPreview;
    }

    public required string Title { get; init; }
    public TimeBattlePass TypeTime { get; init; }

    /// <summary>Seconds.</summary>
    [Allowed(0, 100000000)] public int TimerBattlePass { get; init; }
    public required Day StartDate { get; init; }
    public required Day EndDate { get; init; }

    /// <summary>The steps, each with the total points that it takes.</summary>
    public required Step[] ListStep { get; init; }

    /// <summary>The pass with which every player begins.</summary>
    public bool IsStarter { get; init; }

    public bool IsRunningAt(DateTime now) => StartDate.Time <= now && now <= EndDate.Time;

    public void Check(CheckReport report)
    {
        if (ListStep.Length == 0) report.Problem(nameof(ListStep), "is empty. Write at least one.");
        for (var i = 1; i < ListStep.Length; i++)
        {
            if (ListStep[i].XPNeeded <= ListStep[i - 1].XPNeeded)
                report.Problem($"{nameof(ListStep)}[{i}].{nameof(Step.XPNeeded)}",
                    $"is {ListStep[i].XPNeeded}, and the step before it takes {ListStep[i - 1].XPNeeded}. Each has to take more.");
        }

        for (var i = 0; i < ListStep.Length; i++)
        {
            CheckReward(report, $"{nameof(ListStep)}[{i}].{nameof(Step.FreeReward)}", ListStep[i].FreeReward);
            CheckReward(report, $"{nameof(ListStep)}[{i}].{nameof(Step.PremiumReward)}", ListStep[i].PremiumReward);
        }

        if (TypeTime == TimeBattlePass.Time && TimerBattlePass <= 0) report.Problem(nameof(TimerBattlePass), "is missing.");
        if (!StartDate.Exists) report.Problem(nameof(StartDate), NoDay);
        if (!EndDate.Exists) report.Problem(nameof(EndDate), NoDay);
        if (IsStarter && report.Assets.All.OfType<BattlePassData>().Count(pass => pass.IsStarter) > 1)
            report.Problem(nameof(IsStarter), "is true for another one too.");
        if (!StartDate.Exists || !EndDate.Exists) return;
        if (EndDate.Time <= StartDate.Time) report.Problem(nameof(EndDate), "lies before the start.");
        if (TypeTime != TimeBattlePass.Date) return;
        if (report.Assets.All.OfType<BattlePassData>().Any(Overlaps)) report.Problem(nameof(StartDate), "lies within another season.");
        else CheckNext(report);
    }

    private bool Overlaps(BattlePassData other)
    {
        if (other == this || other.TypeTime != TypeTime || !other.StartDate.Exists || !other.EndDate.Exists) return false;
        return StartDate.Time < other.EndDate.Time && other.StartDate.Time < EndDate.Time;
    }

    /// <summary>Finds days without a season between this one and the next.</summary>
    private void CheckNext(CheckReport report)
    {
        var later = report.Assets.All.OfType<BattlePassData>()
            .Where(other => other.TypeTime == TypeTime && other.StartDate.Exists && other.StartDate.Time >= EndDate.Time);
        var next = later.MinBy(other => other.StartDate.Time);
        if (next != null && next.StartDate.Time > EndDate.Time)
            report.Problem(nameof(EndDate), $"leaves {(next.StartDate.Time - EndDate.Time).Days} days without a season, until {next.Name} begins. Write the same day in both.");
    }

    private static void CheckReward(CheckReport report, string field, Reward? reward)
    {
        if (reward == null) report.Problem(field, "is missing. Each step has two: an item, money or experience.");
        else if (reward.Type == TypeReward.XPBattlePass) report.Problem(field, "gives points of the pass itself, which is no reward. Name an item, money or experience.");
    }
}
