namespace Draskel.Accounts;

/// <summary>A step of the battle pass, with a free and a premium reward.</summary>
public sealed class StepBattlePass
{
    private readonly BattlePass _pass;

    internal StepBattlePass(BattlePass pass, in BattlePassData.Step step)
    {
        _pass = pass;
        XPNeeded = step.XPNeeded;
        BigPreview = step.BigPreview;
        FreeReward = new(this, step.FreeReward);
        PremiumReward = new(this, step.PremiumReward);
    }

    public int XPNeeded { get; }
    public RewardBP FreeReward { get; }
    public RewardBP PremiumReward { get; }

    /// <summary>Whether the premium reward is shown larger than others.</summary>
    public bool BigPreview { get; }
    public RewardBP[] Rewards => [FreeReward, PremiumReward];
    public bool IsLocked => _pass.XPBattlePass < XPNeeded;

    public int GetAvailableRewardCount() => Rewards.Count(reward => !reward.IsCollected);
}

/// <summary>A reward of a step.</summary>
public sealed class RewardBP(StepBattlePass step, Reward reward)
{
    public event Action? OnCollectedReward;

    public StepBattlePass LinkToStep => step;
    public Reward Reward => reward;
    public bool IsCollected { get; internal set; }

    /// <summary>The reward's step is reached, and the player hasn't collected it yet.</summary>
    public bool CanCollect => !IsCollected && !step.IsLocked;

    /// <summary>The id by which missions name this reward. <c>name</c>: what players call the item.</summary>
    public string GetId(string? name) =>
        reward.IsNull() ? "RewardBP_ERROR_" : $"RewardBP_{(reward.Type == TypeReward.Item ? name : $"{reward.Resource}")}_{reward.Amount}";

    internal void Tell() => OnCollectedReward?.Invoke();
}
