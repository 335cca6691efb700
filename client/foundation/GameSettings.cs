/*
 * Reads the designers' tables of colours and difficulties on the first use of Instance, and
 * answers lookups in them. A lookup takes the first match in its array, so a second entry for the
 * same key goes unseen. Colours stay text until a gradient is asked for and are parsed then, so a
 * malformed one shows up only at that moment.
 */
using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// Designers' values that hold everywhere. Colours are written as in web pages.
public sealed class GameSettings
{
    /// <summary>
    /// GetRarityGradient casts a Rarity straight to this enum, so the entries from RARITY_COMMON to
    /// RARITY_LEGENDARY must keep the same numbers as their counterparts in Rarity.
    /// </summary>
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

    public sealed record ColorGradient(ColorGradientType Type, string Top, string Bottom)
    {
        public TextGradient Gradient => new(Colour(Top), Colour(Bottom));
    }

    public sealed record QualityData(Rarity Quality, string Color, string Ground);
    public sealed record RarityData(Rarity Rarity, string Color);
    public sealed record DifficultyData(Difficulty Difficulty, string DisplayName, string Top, string Bottom, Rarity BestLootQuality)
    {
        public TextGradient TextGradient => new(Colour(Top), Colour(Bottom));
    }

    public string BuildCode { get; init; } = "";
    public string SaveFileName { get; init; } = "save.json";
    public string AnalyticsDebugKey { get; init; } = "";
    public string AnalyticsProdKey { get; init; } = "";
    public required QualityData[] qualityData { get; init; }
    public required RarityData[] rarityData { get; init; }
    public required DifficultyData[] difficultyData { get; init; }
    public required ColorGradient[] colorGradients { get; init; }

    /// <summary>
    /// A failed read leaves the field null, so the next access tries again.
    /// </summary>
    public static GameSettings Instance => instance ??= Read();
    static GameSettings? instance;

    /// An empty one where designers have forgotten a rarity.
    public QualityData GetQualityData(Rarity rarity) => Array.Find(qualityData, data => data.Quality == rarity) ?? new(rarity, "#000000", "#000000");
    public RarityData GetRarityData(Rarity rarity) => Array.Find(rarityData, data => data.Rarity == rarity) ?? new(rarity, "#000000");
    /// <summary>
    /// Null where the table lacks the difficulty, unlike the two rarity lookups above, which make
    /// up a black entry.
    /// </summary>
    public DifficultyData? GetDifficultyData(Difficulty difficulty) => Array.Find(difficultyData, data => data.Difficulty == difficulty);
    public TextGradient? GetGradient(ColorGradientType type) => Array.Find(colorGradients, gradient => gradient.Type == type)?.Gradient;

    /// <summary>
    /// A rarity outside Common to Legendary gets the common gradient. The result is still null if
    /// the table lacks the entry.
    /// </summary>
    public TextGradient? GetRarityGradient(Rarity rarity) =>
        GetGradient(rarity is >= Rarity.Common and <= Rarity.Legendary ? (ColorGradientType)rarity : ColorGradientType.RARITY_COMMON);

    /// <summary>
    /// Drops the first character and reads the rest as hexadecimal: "#FF8000" becomes 0xFF8000,
    /// which is 16744448.
    /// </summary>
    static Color Colour(string text) => Colors.Hex(Convert.ToInt32(text[1..], 16));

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
