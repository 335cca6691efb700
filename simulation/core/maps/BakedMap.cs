namespace Draskel.Simulation;

/// <summary>What the simulation needs of a map: colliders, entities and the navigation mesh. It is made from the map's <c>MapDefinition</c>.</summary>
internal sealed class BakedMap
{
    /// <summary>How far the centres of agents keep from all obstacles.</summary>
    public static readonly Fixed Body = Fixed.Half;

    /// <summary>The region of all ground in houses. The raid's supplies don't fall there, and bots don't look for loot there.</summary>
    public const int HouseRegion = 3;

    private static readonly Fixed HouseWall = Fixed.Half;
    private const int Fence = 4;

    private readonly MapDefinition _map;

    public BakedMap(MapDefinition map, AssetDatabase assets)
    {
        _map = map;
        Obstacles =
        [
            .. map.blocks.Select(block => Block(ObstacleKind.Wall, block)),
            .. map.rounds.Select(round => Obstacle.Round(new(round.x, round.z), round.radius)),
            .. map.low.Select(block => Block(ObstacleKind.Low, block)),
            .. map.houses.Select(house => new Obstacle(ObstacleKind.House, new(house.x, house.z), new(house.width, house.depth))),
        ];
        Doors = [.. map.houses.SelectMany(HouseDoor.Of)];
        Colliders =
        [
            .. Obstacles.Where(obstacle => obstacle.Kind != ObstacleKind.House).Select(obstacle => obstacle.Collider),
            .. map.houses.SelectMany(Walls),
            .. map.gates.Select(gate => new StaticCollider { Position = gate.at, Extents = gate.size / 2, Layer = Layers.Walls }),
            .. FenceAndFloor(),
        ];
        Entities = [MapItself(), .. Doors.SelectMany(DoorPair), .. map.entities.Select((entity, i) => Placed(entity, i, assets))];
        Mesh = BakeGround("Navmesh", []);
    }

    /// <summary>All obstacles: first the blocks, then the round ones, the low walls and the houses. Each kind is in the order of the map's file.</summary>
    public Obstacle[] Obstacles { get; }
    public HouseDoor[] Doors { get; }
    public StaticCollider[] Colliders { get; }
    public EntityPrototype[] Entities { get; }
    public NavMesh Mesh { get; }

    private static Obstacle Block(ObstacleKind kind, MapDefinition.Block block) =>
        new(kind, new(block.x, block.z), new(block.width, block.depth), block.yaw ?? 0);

    private static IEnumerable<StaticCollider> Walls(MapDefinition.House house)
    {
        var x = (house.width - HouseWall) / 2;
        var z = (house.depth - HouseWall) / 2;
        var between = house.depth - 2 * HouseWall;
        foreach (var side in (int[])[1, -1])
        {
            yield return new Obstacle(ObstacleKind.Wall, new(house.x, house.z + z * side), new(house.width, HouseWall)).Collider;
            yield return new Obstacle(ObstacleKind.Wall, new(house.x + x * side, house.z), new(HouseWall, between)).Collider;
        }
    }

    /// <summary>The walls around the map, and the floor.</summary>
    private IEnumerable<StaticCollider> FenceAndFloor()
    {
        var size = _map.size;
        var whole = size + new FixedVector2(2 * Fence, 2 * Fence);
        foreach (var side in (int[])[1, -1])
        {
            var (x, z) = (side * (size.X + Fence) / 2, side * (size.Y + Fence) / 2);
            yield return new Obstacle(ObstacleKind.Wall, _map.center + new FixedVector2(0, z), new(whole.X, Fence)).Collider;
            yield return new Obstacle(ObstacleKind.Wall, _map.center + new FixedVector2(x, 0), new(Fence, size.Y)).Collider;
        }

        yield return new StaticCollider
        {
            Position = new(_map.center.X, -1, _map.center.Y), Extents = new(whole.X / 2, 1, whole.Y / 2), Layer = Layers.Floor,
        };
    }

    /// <summary>The entity that stands for the map itself. It comes first, and holds the points from which raids are generated.</summary>
    private EntityPrototype MapItself() => Entity("map", new GameMap_Prototype
    {
        MapConfig = new AssetRefMapConfig(AssetGuid.Of("explore")),
        MapSizeType = MapSize.Medium,
        MapSize = _map.size,
        MapCenter = _map.center,
        Layout = new MapLayout_Prototype
        {
            Spawns = [.. _map.spawns.Select(point => point.XOY)],
            Exits = [.. _map.exits.Select(point => point.XOY)],
            InteractableSpawn = [.. _map.interactables.Select(point => point.XOY)],
            ListSpawnLoot = [.. _map.loot.Select(loot => new LootSpawnPoint_Prototype
            {
                Position = new(loot.x, 0, loot.z), Type = loot.type, Weight = (int)loot.amount,
            })],
        },
    });

    /// <summary>The two ends of a door. Each names the other by its place in the list of the map's entities, counted from 1.</summary>
    private IEnumerable<EntityPrototype> DoorPair(HouseDoor door, int index)
    {
        var outside = 2 + index * 2;
        yield return Entity($"door {index} outside", [.. Trigger(door.Outside), new Door_Prototype { doorLink = new(outside + 1) }]);
        yield return Entity(
            $"door {index} inside", [.. Trigger(door.Inside), new Door_Prototype { doorLink = new(outside), isInside = true }]);

        static ComponentPrototype[] Trigger(FixedVector2 place) =>
        [
            new Transform3D_Prototype { Position = place.XOY },
            new PhysicsCollider3D_Prototype
            {
                IsTrigger = true, Layer = Layers.Triggers,
                Shape = new Shape3D_Prototype { Type = ColliderShape.Sphere, Radius = HouseDoor.Radius, Offset = new(0, 1, 0) },
            },
        ];
    }

    private EntityPrototype Placed(MapDefinition.Entity entity, int index, AssetDatabase assets)
    {
        var place = new Transform3D_Prototype { Position = entity.at, Rotation = new(0, entity.yaw, 0) };
        ComponentPrototype[] own = [place, .. entity.set ?? []];
        var usual = assets.Find<EntityPrototype>(entity.prototype)?.Components ?? [];
        return Entity($"entity {index}",
            [.. own, .. usual.Where(component => !own.Any(other => other.TypeIndex == component.TypeIndex)).Select(Shown)]);

        // Gives the entity the look of its prototype. Looks are found by a prototype's name, and the entities of a map have names of their own.
        ComponentPrototype Shown(ComponentPrototype component) =>
            component is View_Prototype { Template.IsNone: true }
                ? new View_Prototype { Template = AssetGuid.Of(entity.prototype) }
                : component;
    }

    private EntityPrototype Entity(string name, params ComponentPrototype[] components) =>
        new() { Name = $"{_map.Name}/{name}", Components = components };

    /// <summary>Bakes the map's ground. <c>more</c>: outlines of other obstacles that stand on it.</summary>
    public NavMesh BakeGround(string name, IEnumerable<Outline> more)
    {
        var baker = new NavMeshBaker();
        baker.AddGround(Outline.Box(_map.center, _map.size - new FixedVector2(2 * Body, 2 * Body), 0));
        foreach (var obstacle in Obstacles) baker.AddObstacle(obstacle.Outline(Body));

        foreach (var outline in more) baker.AddObstacle(outline);
        foreach (var house in _map.houses)
        {
            var walls = 2 * (HouseWall + Body);
            baker.AddGround(Outline.Box(new(house.x, house.z), new(house.width - walls, house.depth - walls), 0), HouseRegion);
        }

        // Agents keep away from doors, which take along characters that walk into them. Bots that want to go through stop beside the door, and `Doorways` moves
        // them to the other side.
        foreach (var end in Doors.SelectMany(door => (FixedVector2[])[door.Outside, door.Inside]))
            baker.AddObstacle(Outline.Around(end, 1));

        return baker.Bake($"{_map.Name}/{name}");
    }
}
