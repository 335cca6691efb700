namespace Draskel.Simulation;

/// What a trinket is worth, and in what.
public enum ResourceType { Gold, Electronic, Metal, Food, Cloth, HardCurrency, Scraps }

/// A find that is worth something at home.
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

/// Gold. It goes into the purse on contact.
[AssetFolder("items/coins")]
public sealed class CoinConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.Coin;
}

public class UtilitiesConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.Utility;
}

/// Opens the next map when it is carried out.
[AssetFolder("items/key-cards")]
public sealed class KeyCardConfig : UtilitiesConfig;

/// Heals a character that steps on it.
[AssetFolder("items/heals")]
public sealed class HealConfig : UtilitiesConfig
{
    public override ItemType ItemType => ItemType.Heal;
    [Allowed(0, 1000)] public int Value { get; init; }
}
