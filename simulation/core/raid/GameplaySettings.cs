namespace Draskel.Simulation;

/// <summary>The prototypes and configs that a raid uses for each purpose: the box of a loot point, the bot of a difficulty, the coin.</summary>
[AssetFolder("gameplay")]
public sealed class GameplaySettings : Asset, IChecked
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

    /// <summary>Bots' names, with spaces between them.</summary>
    public string Names { get; init; } = "";

    public AssetRefEntityPrototype[] CrateItemsContainerPrototype { get; init; } = [];
    public AssetRefEntityPrototype[] SmallItemsContainerPrototype { get; init; } = [];
    public AssetRefEntityPrototype ItemContainerPrototype { get; init; }
    public AssetRefEntityPrototype ItemSafeContainerPrototype { get; init; }
    public AssetRefEntityPrototype ItemDropContainerPrototype { get; init; }
    public AssetRefEntityPrototype ItemDropKeyCardContainerPrototype { get; init; }
    public AssetRefEntityPrototype[] GoldPots { get; init; } = [];

    /// <summary>Not used: a raid draws its devices from <c>InteractablePool</c>, its enemies from tables.</summary>
    [WithoutRule] public AssetRefEntityPrototype BarrelExplosivePrototype { get; init; }
    [WithoutRule] public AssetRefEntityPrototype SingleEnemySpawner { get; init; }

    public AssetRefEntityPrototype PocketPrototype { get; init; }
    public AssetRefEntityPrototype ExtractPrototype { get; init; }
    public AssetRefEntityPrototype ExtractPrototypeFTUE { get; init; }

    /// <summary>The skills of a player who has learnt everything. If a player's client claims more, the raid lowers it to this. While all of these are zero,
    /// nothing is lowered: <c>LimitSkills</c> hasn't been called yet.</summary>
    public UpgradeStats MostSkills { get; private set; }

    /// <summary>The highest level that the workshop gives. If a player's client claims a higher one for an item, the item gets this level.</summary>
    [Allowed(0, 100)] public ushort HighestItemLevel { get; init; } = 5;

    public AssetRefItemConfig CoinConfig { get; init; }
    public AssetRefItemConfig HealConfig { get; init; }

    // Bots begin a raid with random items from these lists. Only `PassiveItemConfigs` isn't used.
    public AssetRefItemConfig[] OutfitConfigs { get; init; } = [];
    public AssetRefItemConfig[] WeaponConfigs { get; init; } = [];
    public AssetRefItemConfig[] QuickActionItemConfigs { get; init; } = [];
    public AssetRefItemConfig[] PassiveItemConfigs { get; init; } = [];
    public AssetRefItemConfig[] ArmorItemConfigs { get; init; } = [];

    /// <summary>Limits the skills that players bring into a raid. The skill trees call this as soon as they are loaded.</summary>
    public void LimitSkills(in UpgradeStats most) => MostSkills = most;

    public void Check(CheckReport report)
    {
        CheckItems<OutfitConfig>(report, nameof(OutfitConfigs), OutfitConfigs);
        CheckItems<WeaponConfig>(report, nameof(WeaponConfigs), WeaponConfigs);
        CheckItems<QuickActionItemConfig>(report, nameof(QuickActionItemConfigs), QuickActionItemConfigs);
        CheckItems<PassiveItemConfig>(report, nameof(PassiveItemConfigs), PassiveItemConfigs);
        CheckItems<ArmorConfig>(report, nameof(ArmorItemConfigs), ArmorItemConfigs);
    }

    private static void CheckItems<T>(CheckReport report, string field, AssetRefItemConfig[] items) where T : ItemConfig
    {
        foreach (var item in items.Select(item => report.Assets.Find<ItemConfig>(item.Id)))
        {
            if (item is { } other and not T)
                report.Problem(field, $"names \"{other.Name}\", which is {other.GetType().Name}. It has to be {typeof(T).Name}.");
            else if (item is { IsForPlayers: false })
                report.Problem(field, $"names \"{item.Name}\", which is for enemies. Take it out.");
        }
    }

    /// <summary>Bots' names, one by one. Where <c>Names</c> has two spaces in a row, there is an empty one.</summary>
    public string[] BotNames { get; private set; } = [];

    public override void Loaded(AssetDatabase assets) => BotNames = Names.Split(' ');

    /// <summary>The config that says how an item behaves while it lies on the ground.</summary>
    public AssetRefPickableConfig GetPickableConfig(ItemConfig? item) => item switch
    {
        WeaponConfig => WeaponPickableConfig,
        TrinketConfig => TrinketPickableConfig,
        ArmorConfig => ArmorPickableConfig,
        DroneConfig => DronePickableConfig,
        QuickActionItemConfig => ActionItemPickableConfig,
        PassiveItemConfig => PassivePickableConfig,
        Simulation.CoinConfig => CoinPickableConfig,
        Simulation.HealConfig => HealPickableConfig,
        OutfitConfig => OutfitPickableConfig,
        UtilitiesConfig => UtilityPickableConfig,
        _ => default,
    };

    /// <summary>The container for a loot point. Crates and small containers come in several looks if several players can open them.</summary>
    public AssetRefEntityPrototype GetItemsContainer(Frame frame, LootPointType type, bool isMulti) => (type, isMulti) switch
    {
        (LootPointType.DropKeyCard, _) => ItemDropKeyCardContainerPrototype,
        (LootPointType.Drop, _) => ItemDropContainerPrototype,
        (_, false) => ItemContainerPrototype,
        (LootPointType.Small, _) => Draw(frame, SmallItemsContainerPrototype),
        (LootPointType.Safe, _) => ItemSafeContainerPrototype,
        _ => Draw(frame, CrateItemsContainerPrototype),
    };

    private static AssetRefEntityPrototype Draw(Frame frame, AssetRefEntityPrototype[] choices) =>
        choices.Length == 0 ? default : choices[frame.RNG.Next(0, choices.Length)];
}
