namespace Draskel.Simulation;

/// <summary>What players can own or earn beside items. Only <c>Gold</c>, <c>HardCurrency</c> (gems) and <c>Scraps</c> are in use.</summary>
public enum ResourceType { Gold, Electronic, Metal, Food, Cloth, HardCurrency, Scraps }

/// <summary>A treasure, which turns into money when a player brings it home. <c>ResourceAmount</c>: how much.</summary>
[AssetFolder("items/trinkets")]
public sealed class TrinketConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.Trinket;
    public ResourceType ResourceType { get; init; }
    [Allowed(1, 1000000)] public required int ResourceAmount { get; init; }

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (ResourceType != ResourceType.Gold)
            report.Problem(
                nameof(ResourceType),
                $"is {ResourceType}, which nobody pays with: it would be worth nothing at home. Write Gold, or leave it out.");
    }
}

/// <summary>Gold. It goes into the purse on contact.</summary>
[AssetFolder("items/coins")]
public sealed class CoinConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.Coin;
}

public class UtilitiesConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.Utility;
}

/// <summary>Opens the next map for a player who carries it out of the raid.</summary>
[AssetFolder("items/key-cards")]
public sealed class KeyCardConfig : UtilitiesConfig;

/// <summary>Heals a character that steps on it.</summary>
[AssetFolder("items/heals")]
public sealed class HealConfig : UtilitiesConfig
{
    public override ItemType ItemType => ItemType.Heal;
    [Allowed(0, 1000)] public int Value { get; init; }
}
