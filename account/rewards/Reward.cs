namespace Draskel.Accounts;

public enum TypeReward { Item = 0, Resource = 1, XPPlayer = 2, XPBattlePass = 3 }

/// <summary>One thing that a player receives for what he has done.</summary>
public sealed class Reward : IChecked
{
    public TypeReward Type { get; init; }
    public AssetRefItemConfig Item { get; init; }
    public ResourceType Resource { get; init; }

    /// <summary>How much the player gets. For an item: the size of its stack.</summary>
    [Allowed(1, 100000000)] public int Amount { get; init; } = 1;

    /// <summary>Whether the reward gives nothing that could be shown.</summary>
    public bool IsNull() => Type switch
    {
        TypeReward.Item => Item.Id == default,
        TypeReward.Resource or TypeReward.XPPlayer => Amount == 0,
        _ => true,
    };

    public void Check(CheckReport report)
    {
        if (Type == TypeReward.Item && Item.Id == default) report.Problem(nameof(Item), "is missing.");
        if (report.Assets.Find<ItemConfig>(Item.Id) is { IsForPlayers: false } other)
            report.Problem(nameof(Item), $"is \"{other.Name}\", which is for enemies: raids would take it from players. Name another one.");
        if (Type == TypeReward.Item && Amount != 1 && report.Assets.Find<ItemConfig>(Item.Id) is not CoinConfig)
            report.Problem(nameof(Amount), "makes one stack of an item, which is used up at once. Write several rewards.");
        if (Type == TypeReward.Resource && Resource is not (ResourceType.Gold or ResourceType.HardCurrency or ResourceType.Scraps))
            report.Problem(nameof(Resource), "isn't money.");
    }
}
