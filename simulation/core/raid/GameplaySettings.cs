namespace Draskel.Simulation;

/// What the raid makes by role: the box of a loot point, the bot of a difficulty, the coin.
[AssetFolder("gameplay")]
public sealed class GameplaySettings : Asset
{
    public AssetRefEntityPrototype PickablePrototype { get; init; }
    public AssetRefPickableConfig WeaponPickableConfig { get; init; }
    public AssetRefPickableConfig ArmorPickableConfig { get; init; }
    public AssetRefPickableConfig TrinketPickableConfig { get; init; }
    public AssetRefPickableConfig DronePickableConfig { get; init; }
    public AssetRefPickableConfig ActionItemPickableConfig { get; init; }
    public AssetRefPickableConfig PassivePickableConfig { get; init; }
    public AssetRefPickableConfig CoinPickableConfig { get; init; }
    public AssetRefPickableConfig HealPickableConfig { get; init; }
    public AssetRefPickableConfig OutfitPickableConfig { get; init; }
    public AssetRefPickableConfig UtilityPickableConfig { get; init; }

    public AssetRefEntityPrototype VeryEasyBotPrototype { get; init; }
    public AssetRefEntityPrototype EasyBotPrototype { get; init; }
    public AssetRefEntityPrototype MediumBotPrototype { get; init; }
    public AssetRefEntityPrototype HardBotPrototype { get; init; }

    /// Bots' names, with spaces between them.
    public string names { get; init; } = "";

    public AssetRefEntityPrototype[] CrateItemsContainerPrototype { get; init; } = [];
    public AssetRefEntityPrototype[] SmallItemsContainerPrototype { get; init; } = [];
    public AssetRefEntityPrototype ItemContainerPrototype { get; init; }
    public AssetRefEntityPrototype ItemSafeContainerPrototype { get; init; }
    public AssetRefEntityPrototype ItemDropContainerPrototype { get; init; }
    public AssetRefEntityPrototype ItemDropKeyCardContainerPrototype { get; init; }
    public AssetRefEntityPrototype[] GoldPots { get; init; } = [];
    public AssetRefEntityPrototype BarrilExplosivePrototype { get; init; }
    public AssetRefEntityPrototype SingleEnemySpawner { get; init; }

    public AssetRefEntityPrototype PocketPrototype { get; init; }
    public AssetRefEntityPrototype ExtractPrototype { get; init; }
    public AssetRefEntityPrototype ExtractPrototypeFTUE { get; init; }

    public AssetRefItemConfig CoinConfig { get; init; }
    public AssetRefItemConfig HealConfig { get; init; }

    // From these, bots get what they begin with.
    public AssetRefItemConfig[] OutfitConfigs { get; init; } = [];
    public AssetRefItemConfig[] WeaponConfigs { get; init; } = [];
    public AssetRefItemConfig[] QuickActionItemConfigs { get; init; } = [];
    public AssetRefItemConfig[] PassiveItemConfigs { get; init; } = [];
    public AssetRefItemConfig[] ArmorItemConfigs { get; init; } = [];
}
