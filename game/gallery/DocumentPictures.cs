/*
 * Puts together pages of pictures from scenes and saves them as PNG files. Save picks entries of
 * Pages by the beginnings of their names, and each entry draws its page only when it is called.
 * Most pages come from Column, which stacks scenes; the others paste cut or shrunken results of
 * Column or Snapshot onto an Empty page. The images hold unmanaged memory, which passes from hand
 * to hand: Paste frees what it has pasted, and Save frees the finished page.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Rendering;
using Draskel.Engine.Themes;
using Raylib_cs;

namespace Draskel.Client.Gallery;

/// <summary>The pictures that the documents show, by the names of their files.</summary>
internal static class DocumentPictures
{
    /// <summary>
    /// Pixels of background left between neighbours on the pages that Biomes, Qualities and Places
    /// lay out.
    /// </summary>
    private const int Gap = 4;

    /// <summary>
    /// Map and Place are joined to a scene's name, such as "desert/4/4"; Name is only the caption.
    /// The order matters: the first six make the page maps-1, the others maps-2.
    /// </summary>
    private static readonly (string Map, string Name, string Place)[] Sights =
    [
        ("desert", "Old Market", "4/4"), ("desert", "Oasis", "-48/4"), ("apo", "Bus Depot", "-44/-20"), ("apo", "Fountain Square", "19/13"),
        ("rome", "Fallen Temple", "0/47"), ("rome", "Amphitheatre", "45/2"), ("constru", "Container Canyon", "50/19"),
        ("constru", "The Pit", "0/0"),
        ("resi", "Maple Loop", "20/26"), ("resi", "Founders' Green", "0/4"), ("scifi", "Night Market", "46/19"),
        ("scifi", "Twin Reactors", "0/0"),
    ];

    /// <summary>
    /// The keys are file names without their ending. The values are functions, so that saving one
    /// page doesn't draw all the others.
    /// </summary>
    private static readonly Dictionary<string, Func<Image>> Pages = new()
    {
        ["ui-raid"] = () => Column("raid"),
        ["ui-more"] = () => Column("lastminute+pieces+settings", 1600 / Scene.Screen.Width),
        ["ui-headquarters"] = () => Column("headquarters"),
        ["ui-stash"] = () => Column("stash", time: 6),
        ["ui-customise"] = () => Column("customise", time: 6),
        ["ui-bag"] = () => Column("bag", time: 17),
        ["ui-loot"] = () => Column("loot", time: 6),
        ["ui-retrieval"] = () => Column("retrieval", time: 6),
        ["ui-shop"] = () => Column("shop"),
        ["ui-skills"] = () => Column("skills+battle-pass"),
        ["ui-social"] = () => Column("social+match-search"),
        ["ui-overlays"] = Overlays,
        ["ui-success"] = () => Column("success", time: 5),
        ["world-raid"] = () => Column("desertfight"),
        ["world-lineup"] = () => Column("lineup"),
        ["world-headquarters"] = () => Column("yard"),
        ["world-biome"] = Biomes,
        ["world-cheap"] = Qualities,
        ["models-items"] = () => Column("items"),
        ["models-looks"] = () => Column("looks"),
        ["models-movements"] = () => Column("movements"),
        ["maps-1"] = () => Places(Sights[..6]),
        ["maps-2"] = () => Places(Sights[6..]),
        ["maps-top"] = () => Column("maps"),
    };

    /// <summary>Saves all pictures whose names start with <c>beginning</c>.</summary>
    public static void Save(string folder, string beginning)
    {
        Directory.CreateDirectory(folder);
        // The comparison heeds capitals: "maps" takes maps-1, maps-2 and maps-top, but "Maps"
        // takes none and saves nothing, without an error.
        foreach (var (name, take) in Pages.Where(page => page.Key.StartsWith(beginning, StringComparison.Ordinal)))
        {
            var picture = take();
            Raylib.ExportImage(picture, Path.Combine(folder, name + ".png"));
            // Freed before the next page is drawn, so that finished pages don't pile up in memory.
            Raylib.UnloadImage(picture);
        }
    }

    /// <summary>Takes pictures of several scenes, and puts them below each other. <c>names</c>: the scenes' names, joined by +.</summary>
    public static Image Column(string names, float scale = 1, float? time = null, Quality? quality = null)
    {
        // All scenes are taken first, because the size of the page depends on them: two pictures
        // of 1600x900 need 1600x1800. Beside a narrower picture, the background stays visible.
        Image[] pictures = [.. names.Split('+').Select(Take)];
        var column = Empty(pictures.Max(picture => picture.Width), pictures.Sum(picture => picture.Height));
        var top = 0;
        foreach (var picture in pictures)
        {
            Paste(ref column, picture, new(0, 0, picture.Width, picture.Height), new(0, top, picture.Width, picture.Height));
            // Paste has freed the pixels by now, but the height is still there in this copy of the
            // struct.
            top += picture.Height;
        }
        return column;

        // The two kinds of scenes treat the arguments differently. Without a time, a painted scene
        // is taken at second 1, while a live one first waits for its beginning to end. The quality
        // given here reaches painted scenes only; live ones go by FrameOutput.Quality.
        Image Take(string name) => LiveScene.Has(name)
            ? LiveScene.Take(name, time, ((int)(scale * Scene.Screen.Width), (int)(scale * Scene.Screen.Height)))
            : Snapshot.Take(SceneList.Open(name), quality ?? Quality.Full, scale, time ?? 1);
    }

    private static Image Overlays()
    {
        var page = Empty(1920, 1080);
        string[] names = ["loading", "disconnected", "messages", "screen-question"];
        // Fills the quarters row by row: number 1 goes to 960/0, number 2 to 0/540.
        for (var i = 0; i < names.Length; i++)
            Paste(ref page, Column(names[i], .5f), new(0, 0, 960, 540), new(i % 2 * 960, i / 2 * 540, 960, 540));
        return page;
    }

    /// <summary>Three biomes besides the desert.</summary>
    private static Image Biomes()
    {
        // Half is (1600 - 4) / 2 = 798. The upper picture is only 452 - 4 = 448 high, which leaves
        // the gap above the lower row.
        const int width = 1600, half = (width - Gap) / 2, high = 452, low = 448;
        var page = Empty(width, high + low);
        // Cuts a band out of the scene, from row 130 to row 578, and keeps its scale. The two
        // below are shrunk as a whole.
        Paste(ref page, Column("neon"), new(0, 130, width, high - Gap), new(0, 0, width, high - Gap));
        Paste(ref page, Column("marble"), new(0, 0, width, 900), new(0, high, half, low));
        Paste(ref page, Column("site"), new(0, 0, width, 900), new(half + Gap, high, half, low));
        return page;
    }

    /// <summary>The middle of a fight in two qualities, without scaling: full quality on the left, cheap on the right.</summary>
    private static Image Qualities()
    {
        const int half = (1600 - Gap) / 2;
        var page = Empty(1600, 900);
        // Both halves show this same cut, 798 wide, so that they can be compared directly.
        var middle = new Rectangle(400, 0, half, 900);
        Paste(ref page, Snapshot.Take(SceneList.Open("desertfight"), Quality.Full, oversize: 1), middle, new(0, 0, half, 900));
        Paste(ref page, Snapshot.Take(SceneList.Open("desertfight"), Quality.Cheap, oversize: 1), middle, new(half + Gap, 0, half, 900));
        return page;
    }

    /// <summary>Places of maps, two in a row.</summary>
    private static Image Places(ReadOnlySpan<(string Map, string Name, string Place)> sights)
    {
        const int width = (1600 - Gap) / 2, height = 446, letters = 22;
        // Rounds the rows up: five sights need three rows, as six do, and so 3 * 450 = 1350
        // pixels.
        var page = Empty(1600, (sights.Length + 1) / 2 * (height + Gap));
        // Loaded at twice the size at which it is drawn. Null and 0 load raylib's default
        // characters, which are plain ASCII, so a name with other letters would lack them.
        var font = Raylib.LoadFontEx(Path.Combine(AppContext.BaseDirectory, "Fonts", "Roboto-Medium.ttf"), 2 * letters, null, 0);
        for (var i = 0; i < sights.Length; i++)
        {
            var (left, top) = (i % 2 * (width + Gap), i / 2 * (height + Gap));
            Paste(ref page, Column($"{sights[i].Map}/{sights[i].Place}"), new(0, 0, 1600, 900), new(left, top, width, height));
            // A dark copy, one pixel to the right and below, sets the caption off from the
            // picture. It has to be drawn before the bright one.
            Raylib.ImageDrawTextEx(ref page, font, sights[i].Name, new(left + 15, top + height - 33), letters, 0, Theme.Ink.Fade(.8f));
            Raylib.ImageDrawTextEx(ref page, font, sights[i].Name, new(left + 14, top + height - 34), letters, 0, Theme.Text);
        }
        Raylib.UnloadFont(font);
        return page;
    }

    private static Image Empty(int width, int height)
    {
        var page = Raylib.GenImageColor(width, height, Theme.Ink);
        // Drops the alpha channel, so the saved pages are opaque.
        Raylib.ImageFormat(ref page, PixelFormat.UncompressedR8G8B8);
        return page;
    }

    /// <summary>
    /// Scales the cut if the two rectangles differ in size. It takes over the picture and frees it,
    /// so callers must not use its pixels afterwards.
    /// </summary>
    private static void Paste(ref Image page, Image picture, Rectangle from, Rectangle to)
    {
        Raylib.ImageDraw(ref page, picture, from, to, Color.White);
        Raylib.UnloadImage(picture);
    }
}
