using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Stands for a raid's map where the map itself would be too small to read: the biome's colour, with an icon.</summary>
internal static class MapIcon
{
    /// <summary>Each biome's colours, from top to bottom.</summary>
    private static readonly Dictionary<string, Ramp> Grounds = new()
    {
        ["desert"] = new(Colors.Hex(0xF0B45C), Colors.Hex(0xC9603C)), ["apo"] = new(Colors.Hex(0xB9A4C8), Colors.Hex(0x6E5F8E)),
        ["rome"] = new(Colors.Hex(0xE8D8B0), Colors.Hex(0xA98F5F)), ["constru"] = new(Colors.Hex(0xF3C75A), Colors.Hex(0x8F6A2E)),
        ["resi"] = new(Colors.Hex(0xA8CF7C), Colors.Hex(0x557F4B)), ["scifi"] = new(Colors.Hex(0x8FD3E8), Colors.Hex(0x40709E)),
    };

    public static void Draw(Painter paint, Rect area, PlayData? raid)
    {
        paint.Fill(area, Theme.Round, Grounds.GetValueOrDefault(BiomeOf(raid), new(Theme.Second.Lighter(.2f), Theme.Second)));
        paint.LitEdge(area, Theme.Round, .35f, .05f);
        paint.Icon(Icon.Map, Theme.MediumIcon, area.Centre, Theme.OnAccent);
    }

    private static string BiomeOf(PlayData? raid)
    {
        if (raid is not { MapPool: [var first, ..] } || GameAssets.All.Find<MapAsset>(first.Id) is not { } map) return "";
        return GameAssets.All.Find<MapDefinition>(map.Name)?.Biome ?? "";
    }
}
