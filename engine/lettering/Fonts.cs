namespace Draskel.Engine.Lettering;

/// <summary>The measures of all fonts. They are read once, and needed without a window too: layout asks how wide texts are.</summary>
public static class Fonts
{
    private static readonly FontFile?[] Read = new FontFile?[Enum.GetValues<FontFace>().Length];

    public static FontFile Of(FontFace face) =>
        Read[(int)face] ??= new(Path.Combine(AppContext.BaseDirectory, "Fonts", face.FileName()));
}
