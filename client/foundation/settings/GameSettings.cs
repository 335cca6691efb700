using Fade = Draskel.Engine.ColorGradient;

namespace Draskel.Client;

/// <summary>Designers' values that hold everywhere. Colours are written as in web pages.</summary>
public sealed class GameSettings
{
    public enum ColorGradientType
    {
        RarityCommon, RarityUncommon, RarityRare, RarityEpic, RarityLegendary, RarityUnique,
        DifficultyEasy, DifficultyNormal, DifficultyHard, DifficultyVeryHard,
        QuestActive, QuestCompleted, QuestFailed, QuestInactive,
        ItemArmor, ItemWeapon, ItemTrinket, ItemGear, ItemQuickAction,
        LootDecent, LootGenerous, LootScarce,
        EnergyRed, EnergyBlue, EnergyGreen, EnergyPink, EnergyCyan,
        Gold, Ammo, Armor, Health, Undiscovered,
    }

    public sealed record ColorGradient(ColorGradientType Type, TextGradient Gradient);
    public sealed record DifficultyLook(Difficulty Difficulty, string DisplayName, TextGradient TextGradient, Rarity BestLootQuality);

    /// <summary>How a rarity shows on the ground and in details. The prefabs are names of templates.</summary>
    public readonly record struct QualityLevel(
        Rarity Quality, Color Color, string? PickableBeamPrefab, string? PickablePickupEffectPrefab, string? PickableTrailPrefab,
        TextGradient TextGradient, Fade Gradient, Fade ItemFrameGradient);

    /// <summary>How a rarity looks in the grids of an inventory.</summary>
    public readonly record struct RarityData(Rarity Rarity, Color Color, TextGradient ColorGradient, Fade Gradient, Sprite? Icon);

    public sealed record InventoryItemLook(RarityData[] RarityData, Sprite Icon);

    private static GameSettings? _instance;

    public static GameSettings Instance => _instance ??= Read();

    public string BuildCode { get; init; } = "";
    public string SaveFileName { get; init; } = "save.json";

    /// <summary>The beginning of the link that players send to their friends.</summary>
    public string InviteLink { get; init; } = "";
    public string AnalyticsDebugKey { get; init; } = "";
    public string AnalyticsProdKey { get; init; } = "";
    public required QualityLevel[] QualityData { get; init; }
    public required DifficultyLook[] DifficultyData { get; init; }
    public required ColorGradient[] ColorGradients { get; init; }
    public required InventoryItemLook InventoryItemData { get; init; }
    public required Fade UndiscoveredItemGradient { get; init; }

    /// <summary>The figures that balance raids and prices. They are an asset of their own, because the raid generator reads them without a client.</summary>
    public BalancingSettings BalancingSettings => field ??= GameAssets.Only<BalancingSettings>();

    /// <summary>An empty value if the designers' data lacks this rarity.</summary>
    public QualityLevel GetQualityData(Rarity rarity) => First(QualityData, (int)rarity, static data => (int)data.Quality);
    public RarityData GetRarityData(Rarity rarity) => First(InventoryItemData.RarityData, (int)rarity, static data => (int)data.Rarity);

    public DifficultyLook? GetDifficultyData(Difficulty difficulty) =>
        First(DifficultyData, (int)difficulty, static data => (int)data.Difficulty);

    public TextGradient? GetGradient(ColorGradientType type) => First(ColorGradients, (int)type, static data => (int)data.Type)?.Gradient;

    public TextGradient? GetRarityGradient(Rarity rarity) =>
        GetGradient(rarity is >= Rarity.Common and <= Rarity.Legendary ? (ColorGradientType)rarity : ColorGradientType.RarityCommon);

    /// <summary>Finds the row with this key. <c>key</c> isn't part of <c>keyOf</c>, so that no closure is created: many damage numbers call this.</summary>
    private static T? First<T>(T[] rows, int key, Func<T, int> keyOf)
    {
        foreach (var row in rows)
            if (keyOf(row) == key) return row;
        return default;
    }

    private static GameSettings Read()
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
