namespace Draskel.Accounts;

/// <summary>Hands out rewards.</summary>
public sealed class Rewards(RuleContext rules, Wallet wallet, Levels levels, Stash stash)
{
    /// <summary>The player has got a reward of any type.</summary>
    public event Action<Reward>? OnCollected;

    /// <summary>The player has got points for the battle pass.</summary>
    public event Action<int>? OnXPBattlePass;

    /// <summary>Items that find no room wait in the stash's <c>Overflow</c>.</summary>
    public void CollectReward(Reward reward)
    {
        switch (reward.Type)
        {
            case TypeReward.Item:
                stash.Keep([rules.Catalogue.GetInventoryItem(reward.Item.Id) with { StackSize = (ushort)reward.Amount }]);
                break;
            case TypeReward.Resource:
                wallet.GetResource(reward.Resource)?.Add(reward.Amount);
                break;
            case TypeReward.XPPlayer:
                levels.AddXPDirect(reward.Amount);
                break;
            case TypeReward.XPBattlePass:
                OnXPBattlePass?.Invoke(reward.Amount);
                break;
        }

        OnCollected?.Invoke(reward);
    }

    public void CollectRewards(IEnumerable<Reward> rewards)
    {
        foreach (var reward in rewards) CollectReward(reward);
    }
}
