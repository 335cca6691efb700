using Draskel.Engine.Models;
using Draskel.Engine.Shapes;

namespace Draskel.Engine.Figures;

public enum Gender { Man, Woman }

/// <summary>How a character looks.</summary>
public sealed record CharacterAppearance
{
    public static readonly int[] SkinTones = [0xF2C29A, 0xD99A6C, 0xB4764A, 0x8E5636];
    public static readonly int[] HairColors = [0x2E1E20, 0x7A4526, 0xE3B04B, 0xC4512C];

    /// <summary>How many hair styles each gender has.</summary>
    public const int Heads = 7;

    public Gender Gender { get; init; }
    public int SkinTone { get; init; } = 1;
    public int HairColor { get; init; }
    public int Head { get; init; }
    public string Outfit { get; init; } = "scout";
    public bool ShowHeadgear { get; init; } = true;

    /// <summary>Whether the character belongs to another team than the player: its outfit is red where his own team's is teal.</summary>
    public bool IsRival { get; init; }

    public int Skin => SkinTones[SkinTone];
    public int Hair => HairColors[HairColor];
}

/// <summary>Dresses a character and returns its proportions.</summary>
public delegate Proportions BuildOutfit(ShapeBuilder shape, CharacterAppearance look);

public sealed class OutfitAttribute(string id) : CatalogueAttribute(id);
