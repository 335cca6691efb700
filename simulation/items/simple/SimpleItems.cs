namespace Draskel.Simulation;

/// What a trinket is worth, and in what.
public enum ResourceType { Gold, Electronic, Metal, Food, Cloth, HardCurrency, Scraps }

/// A find that is worth something at home.
[AssetFolder("items/trinkets")]
public sealed class TrinketConfig : ItemConfig
{
    public ResourceType ResourceType { get; init; }
    [Allowed(0, 1000000)] public required int ResourceAmount { get; init; }
}

/// Gold. It goes into the purse on contact.
[AssetFolder("items/coins")]
public sealed class CoinConfig : ItemConfig;

public class UtilitiesConfig : ItemConfig;

/// Opens the next map when it is carried out.
[AssetFolder("items/key-cards")]
public sealed class KeyCardConfig : UtilitiesConfig;

/// Heals whoever steps on it.
[AssetFolder("items/heals")]
public sealed class HealConfig : UtilitiesConfig
{
    [Allowed(0, 1000)] public int Value { get; init; }
}
