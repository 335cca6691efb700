using Fade = Draskel.Engine.ColorGradient;

namespace Draskel.Client;

/// <summary>Designers' values that hold everywhere. Colours are written as in web pages.</summary>
public sealed class GameSettings
{
    public enum ColorGradientType
    {
        RARITY_COMMON, RARITY_UNCOMMON, RARITY_RARE, RARITY_EPIC, RARITY_LEGENDARY, RARITY_UNIQUE,
        DIFFICULTY_EASY, DIFFICULTY_NORMAL, DIFFICULTY_HARD, DIFFICULTY_VERY_HARD,
        QUEST_ACTIVE, QUEST_COMPLETED, QUEST_FAILED, QUEST_INACTIVE,
        ITEM_ARMOR, ITEM_WEAPON, ITEM_TRINKET, ITEM_GEAR, ITEM_QUICK_ACTION,
        LOOT_DECENT, LOOT_GENEROUS, LOOT_SCARCE,
        ENERGY_RED, ENERGY_BLUE, ENERGY_GREEN, ENERGY_PINK, ENERGY_CYAN,
        GOLD, AMMO, ARMOR, HEALTH, UNDISCOVERED,
    }

    public sealed record ColorGradient(ColorGradientType type, TextGradient gradient);
    public sealed record DifficultyData(Difficulty difficulty, string displayName, TextGradient textGradient, Rarity bestLootQuality);

    /// <summary>How a rarity shows on the ground and in details. The prefabs are names of templates.</summary>
    public readonly record struct QualityData(
        Rarity quality, Color color, string? pickableBeamPrefab, string? pickablePickupEffectPrefab, string? pickableTrailPrefab,
        TextGradient textGradient, Fade gradient, Fade itemFrameGradient);

    /// <summary>How a rarity looks in the grids of an inventory.</summary>
    public readonly record struct RarityData(Rarity rarity, Color color, TextGradient colorGradient, Fade gradient, Sprite? icon);

    public sealed record InventoryItemData(RarityData[] rarityData, Sprite icon);

    static GameSettings? instance;

    public static GameSettings Instance => instance ??= Read();

    public string BuildCode { get; init; } = "";
    public string SaveFileName { get; init; } = "save.json";

    /// <summary>The beginning of the link that players send to their friends.</summary>
    public string InviteLink { get; init; } = "";
    public string AnalyticsDebugKey { get; init; } = "";
    public string AnalyticsProdKey { get; init; } = "";
    public required QualityData[] qualityData { get; init; }
    public required DifficultyData[] difficultyData { get; init; }
    public required ColorGradient[] colorGradients { get; init; }
    public required InventoryItemData inventoryItemData { get; init; }
    public required Fade UndiscoveredItemGradient { get; init; }

    /// <summary>The figures that balance raids and prices. They are an asset of their own, because the raid generator reads them without a client.</summary>
    public BalancingSettings balancingSettings => field ??= GameAssets.Only<BalancingSettings>();

    /// <summary>An empty value if the designers' data lacks this rarity.</summary>
    public QualityData GetQualityData(Rarity rarity) => First(qualityData, (int)rarity, static data => (int)data.quality);
    public RarityData GetRarityData(Rarity rarity) => First(inventoryItemData.rarityData, (int)rarity, static data => (int)data.rarity);

    public DifficultyData? GetDifficultyData(Difficulty difficulty) =>
        First(difficultyData, (int)difficulty, static data => (int)data.difficulty);

    public TextGradient? GetGradient(ColorGradientType type) => First(colorGradients, (int)type, static data => (int)data.type)?.gradient;

    public TextGradient? GetRarityGradient(Rarity rarity) =>
        GetGradient(rarity is >= Rarity.Common and <= Rarity.Legendary ? (ColorGradientType)rarity : ColorGradientType.RARITY_COMMON);

    /// <summary>Finds the row with this key. <c>key</c> isn't part of <c>keyOf</c>, so that no closure is created: many damage numbers call this.</summary>
    static T? First<T>(T[] rows, int key, Func<T, int> keyOf)
    {
        foreach (var row in rows)
            if (keyOf(row) == key) return row;
        return default;
    }

    static GameSettings Read()
    {
        try
        {
            return Content.Asset<GameSettings>("GameSettings");
        }
        catch (FileNotFoundException e)
        {
            throw new InvalidOperationException("No instance of Game settings was found.", e);
        }
    }
}
