namespace Draskel.Client;

/// Marks the scene of a map on which raids are played. Players wait on another one, which has none.
public sealed class MapManager : Manager<MapManager>
{
    public IReadOnlyList<FixedVector3> BossSpawnPoints { get; init; } = [];
}

static class MapScenes
{
    static readonly Dictionary<string, string> ambiences = new()
    {
        ["desert"] = "ambience.desert", ["lobby"] = "ambience.desert", ["rome"] = "ambience.marble", ["constru"] = "ambience.site",
        ["scifi"] = "ambience.neon", ["resi"] = "ambience.suburb", ["apo"] = "ambience.wasteland",
    };

    /// Each map is a scene of its name.
    [Templates]
    static IEnumerable<(string, Func<Node>)> All() => GameAssets.All.All.OfType<MapDrawing>().Select(map => (map.Name, (Func<Node>)(() => Build(map))));

    static Node Build(MapDrawing map)
    {
        var scene = new Node { new Node("Ground") { new Landscape { Map = map.Name } } };
        if (map.spawns.Length > 0)
            scene.Add(new Node("Map") { new MapManager { BossSpawnPoints = [.. map.bosses.Select(place => place.XOY)] } });
        if (map.biome == "lobby") scene.Add(new Node("Headquarters") { new Lobby() });
        if (ambiences.TryGetValue(map.biome, out var ambience))
            scene.Add(new Node("Ambience") { new AudioSource { Clip = new(ambience), Loop = true, PlayWhenCreated = true } });
        return scene;
    }
}
