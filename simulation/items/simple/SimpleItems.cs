namespace Draskel.Simulation;

/// What a trinket is worth, and in what.
public enum ResourceType { Gold, Electronic, Metal, Food, Cloth, HardCurrency, Scraps }

/// A find that is worth something at home.
public sealed class TrinketConfig : ItemConfig
{
    public ResourceType ResourceType { get; init; }
    public int ResourceAmount { get; init; }
}

/// Gold. It goes into the purse on contact.
public sealed class CoinConfig : ItemConfig;

public class UtilitiesConfig : ItemConfig;

/// Opens the next map when it is carried out.
public sealed class KeyCardConfig : UtilitiesConfig;

/// Heals whoever steps on it.
public sealed class HealConfig : UtilitiesConfig
{
    public int Value { get; init; }
}
