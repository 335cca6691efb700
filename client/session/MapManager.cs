namespace Draskel.Client;

/// <summary>Marks the scene of a map on which raids are played. The map on which players wait has no <c>MapManager</c>.</summary>
public sealed class MapManager : Manager<MapManager>
{
    private const float Step = 3, SecondsBeforeTrail = 1;

    private bool _raidReady;

    public string Map { get; init; } = "";
    public BiomeData? BiomeData { get; init; }

    /// <summary>The local player's path through the map, outdoors only.</summary>
    public List<Vector3> PlayerPos { get; } = [];

    protected override void OnCreated()
    {
        base.OnCreated();
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ => Invoke(BeginTrail, SecondsBeforeTrail));
    }

    protected override void OnFrame()
    {
        if (!_raidReady || GameManager.Instance is not { } game || game.IsLocalPlayerInside()) return;
        if (game.LocalView.OrNone() is not { } player) return;
        if (PlayerPos.Count == 0 || Vector3.Distance(PlayerPos[^1], player.Node.Position) > Step) PlayerPos.Add(player.Node.Position);
    }

    private void BeginTrail()
    {
        PlayerPos.Clear();
        _raidReady = true;
    }
}

internal static class MapScenes
{
    /// <summary>Each map is a scene with the map's name.</summary>
    [Templates]
    private static IEnumerable<(string, Func<Node>)> All() =>
        GameAssets.All.All.OfType<MapDefinition>().Select(map => (map.Name, (Func<Node>)(() => Build(map))));

    private static Node Build(MapDefinition map)
    {
        var ground = new Landscape { Map = map.Name };
        var scene = new Node { new Node("Ground") { ground } };
        foreach (var point in map.Points) scene.Add(At(point, new MapPoint()));
        foreach (var point in map.Cameras)
        {
            var camera = new VirtualCamera { AimAtTarget = false };
            scene.Add(At(point, camera, new MapCamera { Camera = camera }));
        }
        StaticCollider[] gates = [.. map.Gates.Select(gate => new StaticCollider { Gate = gate, ModelWall = ground })];
        foreach (var gate in gates) scene.Add(new Node(gate.Gate.Name) { gate });
        scene.Add(new Node("Gates") { new ListStaticColliders { StaticColliders = gates } });
        foreach (var trigger in StoryTriggers.On(map)) scene.Add(trigger);
        if (map.Spawns.Length > 0) scene.Add(new Node("Map") { new MapManager { Map = map.Name, BiomeData = BiomeData.Of(map.Biome) } });
        if (map.Biome == "lobby") scene.Add(new Node("Headquarters") { new Lobby() });
        return scene;
    }

    private static Node At(MapDefinition.Point point, params Component[] parts)
    {
        var node = new Node(point.Name)
        {
            LocalPosition = point.At.ToVector(), LocalEuler = new(point.Pitch.ToFloat(), point.Yaw.ToFloat(), 0),
        };
        foreach (var part in parts) node.Add(part);
        return node;
    }
}
