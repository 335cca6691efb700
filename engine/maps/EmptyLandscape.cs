namespace Draskel.Engine.Maps;

/// <summary>Empty sand, where no map is shown.</summary>
internal static class EmptyLandscape
{
    public const string Map = """{ "size": [60, 60], "biome": "plain" }""";

    [Biome("plain")]
    private static Biome Describe() => new()
    {
        Light = new(), Ground = new(0xD08C52, 0xDA9C60, 0xC27D46),
        Wall = 0xF2DDBB, Roof = 0xE2BE92, Trim = 0xB96C42, Roofs = RoofStyle.Flat,
        Paving = (0xCE9768, 0xC68D5F), Stone = (0xCC9A62, 0xB07C50), Grass = (0xA79A4A, 0x8E8A44), Fence = [],
    };
}
