namespace Draskel.Engine.Lettering;

/// <summary>The fonts that the interface uses. The last one holds the icons.</summary>
public enum FontFace { Medium, SemiBold, Bold, Black, BlackItalic, Icons }

public static class FontFaces
{
    public static string FileName(this FontFace face) => face == FontFace.Icons ? "fa-solid-900.ttf" : $"Roboto-{face}.ttf";

    /// <summary>The font that a bold tag turns this one into.</summary>
    public static FontFace Bolder(this FontFace face) => face switch
    {
        FontFace.Medium or FontFace.SemiBold => FontFace.Bold,
        FontFace.Bold => FontFace.Black,
        _ => face,
    };
}
