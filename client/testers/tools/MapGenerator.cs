using System.Text.Json;
using System.Text.Json.Nodes;
using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

/// <summary>Generates a map while the game runs: one of the designers' maps, with other walls.</summary>
public static class MapGenerator
{
    private const float Reach = 10, Side = 2;

    /// <summary>The blocks of the next map. Each is a list of numbers, as in map files: the position of its middle, its two sides on the ground, and its
    /// rotation in degrees.</summary>
    private static readonly List<float[]> MapColliders = [];

    /// <summary>Adds a block to the next map, at a random place near the middle and at a random angle.</summary>
    public static void AddStaticBoxCollider() => MapColliders.Add([Anywhere(), Anywhere(), Side, Side, Chance.Next(0, 360)]);

    /// <summary>The map as the bytes of a map file, which the games of all players in a session can read.</summary>
    public static byte[] GenerateMap(string template)
    {
        var map = JsonNode.Parse(File.ReadAllText(Path.Combine(GameContent.Folder, "maps", $"{template}.map.json")))!.AsObject();
        foreach (var solid in (string[])["rounds", "low", "houses", "props"]) map.Remove(solid);
        AddStaticBoxCollider();
        map["blocks"] = JsonSerializer.SerializeToNode(MapColliders);
        MapColliders.Clear();
        return System.Text.Encoding.UTF8.GetBytes(map.ToJsonString());
    }

    private static float Anywhere() => MathF.Round(Chance.Next(-Reach, Reach), 2);
}
