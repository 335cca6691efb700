using System.Text.Json.Nodes;

namespace Draskel.Client;

/// Makes a map while the game runs: one of the designers', with other walls.
public static class MapGenerator
{
    static readonly List<float[]> m_MapColliders = [];

    /// For the next map: the middle, the size on the ground, and how far it is turned, in degrees.
    public static void AddStaticBoxCollider(Vector2 middle, Vector2 size, float turn = 0) => m_MapColliders.Add([middle.X, middle.Y, size.X, size.Y, turn]);

    /// As a file that every peer of a session can read.
    public static byte[] GenerateMap(string template)
    {
        var map = JsonNode.Parse(File.ReadAllText(Path.Combine(GameContent.Folder, "maps", $"{template}.map.json")))!.AsObject();
        map["blocks"] = new JsonArray([.. m_MapColliders.Select(wall => new JsonArray([.. wall.Select(number => JsonValue.Create(number))]))]);
        m_MapColliders.Clear();
        return System.Text.Encoding.UTF8.GetBytes(map.ToJsonString());
    }
}

/// Gives the made map to everybody in the session, as soon as somebody at this machine leads it. Raids name it by its path.
public sealed class GeneratedMap : Component
{
    public const string MapPath = "CustomMap";

    byte[] m_MapData = [];

    public required string m_MapTemplate { get; init; }

    protected override void OnCreated()
    {
        m_MapData = MapGenerator.GenerateMap(m_MapTemplate);
        SimulationEvents.Subscribe<EventLeaderChanged>(this, changed =>
        {
            if (Q.Game.IsLocal(changed.Leader)) AssetInjectionUtility.InjectAsset(Q.Game, changed.Leader.Slot, MapPath, m_MapData);
        });
    }
}
