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
            .. map.Blocks.Select(block => Block(ObstacleKind.Wall, block)),
            .. map.Rounds.Select(round => Obstacle.Round(new(round.X, round.Z), round.Radius)),
            .. map.Low.Select(block => Block(ObstacleKind.Low, block)),
            .. map.Houses.Select(house => new Obstacle(ObstacleKind.House, new(house.X, house.Z), new(house.Width, house.Depth))),
        ];
        Doors = [.. map.Houses.SelectMany(HouseDoor.Of)];
        Colliders =
        [
            .. Obstacles.Where(obstacle => obstacle.Kind != ObstacleKind.House).Select(obstacle => obstacle.Collider),
            .. map.Houses.SelectMany(Walls),
            .. map.Gates.Select(gate => new StaticCollider { Position = gate.At, Extents = gate.Size / 2, Layer = Layers.Walls }),
            .. FenceAndFloor(),
        ];
        Entities = [MapItself(), .. Doors.SelectMany(DoorPair), .. map.Entities.Select((entity, i) => Placed(entity, i, assets))];
        Mesh = BakeGround("Navmesh", []);
    }

    /// <summary>All obstacles: first the blocks, then the round ones, the low walls and the houses. Each kind is in the order of the map's file.</summary>
    public Obstacle[] Obstacles { get; }
    public HouseDoor[] Doors { get; }
    public StaticCollider[] Colliders { get; }
    public EntityPrototype[] Entities { get; }
    public NavMesh Mesh { get; }

    private static Obstacle Block(ObstacleKind kind, MapDefinition.Block block) =>
        new(kind, new(block.X, block.Z), new(block.Width, block.Depth), block.Yaw ?? 0);

    private static IEnumerable<StaticCollider> Walls(MapDefinition.House house)
    {
        var x = (house.Width - HouseWall) / 2;
        var z = (house.Depth - HouseWall) / 2;
        var between = house.Depth - 2 * HouseWall;
        foreach (var side in (int[])[1, -1])
        {
            yield return new Obstacle(ObstacleKind.Wall, new(house.X, house.Z + z * side), new(house.Width, HouseWall)).Collider;
            yield return new Obstacle(ObstacleKind.Wall, new(house.X + x * side, house.Z), new(HouseWall, between)).Collider;
        }
    }

    /// <summary>The walls around the map, and the floor.</summary>
    private IEnumerable<StaticCollider> FenceAndFloor()
    {
        var size = _map.Size;
        var whole = size + new FixedVector2(2 * Fence, 2 * Fence);
        foreach (var side in (int[])[1, -1])
        {
            var (x, z) = (side * (size.X + Fence) / 2, side * (size.Y + Fence) / 2);
            yield return new Obstacle(ObstacleKind.Wall, _map.Center + new FixedVector2(0, z), new(whole.X, Fence)).Collider;
            yield return new Obstacle(ObstacleKind.Wall, _map.Center + new FixedVector2(x, 0), new(Fence, size.Y)).Collider;
        }

        yield return new StaticCollider
        {
            Position = new(_map.Center.X, -1, _map.Center.Y), Extents = new(whole.X / 2, 1, whole.Y / 2), Layer = Layers.Floor,
        };
    }

    /// <summary>The entity that stands for the map itself. It comes first, and holds the points from which raids are generated.</summary>
    private EntityPrototype MapItself() => Entity("map", new GameMapPrototype
    {
        MapConfig = new AssetRefMapConfig(AssetGuid.Of("explore")),
        MapSizeType = MapSize.Medium,
        MapSize = _map.Size,
        MapCenter = _map.Center,
        Layout = new MapLayoutPrototype
        {
            Spawns = [.. _map.Spawns.Select(point => point.XOY)],
            Exits = [.. _map.Exits.Select(point => point.XOY)],
            InteractableSpawn = [.. _map.Interactables.Select(point => point.XOY)],
            ListSpawnLoot = [.. _map.Loot.Select(loot => new LootSpawnPointPrototype
            {
                Position = new(loot.X, 0, loot.Z), Type = loot.Type, Weight = (int)loot.Amount,
            })],
        },
    });

    /// <summary>The two ends of a door. Each names the other by its place in the list of the map's entities, counted from 1.</summary>
    private IEnumerable<EntityPrototype> DoorPair(HouseDoor door, int index)
    {
        var outside = 2 + index * 2;
        yield return Entity($"door {index} outside", [.. Trigger(door.Outside), new DoorPrototype { DoorLink = new(outside + 1) }]);
        yield return Entity(
            $"door {index} inside", [.. Trigger(door.Inside), new DoorPrototype { DoorLink = new(outside), IsInside = true }]);

        static ComponentPrototype[] Trigger(FixedVector2 place) =>
        [
            new Transform3DPrototype { Position = place.XOY },
            new PhysicsCollider3DPrototype
            {
                IsTrigger = true, Layer = Layers.Triggers,
                Shape = new Shape3DPrototype { Type = ColliderShape.Sphere, Radius = HouseDoor.Radius, Offset = new(0, 1, 0) },
            },
        ];
    }

    private EntityPrototype Placed(MapDefinition.Entity entity, int index, AssetDatabase assets)
    {
        var place = new Transform3DPrototype { Position = entity.At, Rotation = new(0, entity.Yaw, 0) };
        ComponentPrototype[] own = [place, .. entity.Set ?? []];
        var usual = assets.Find<EntityPrototype>(entity.Prototype)?.Components ?? [];
        return Entity($"entity {index}",
            [.. own, .. usual.Where(component => !own.Any(other => other.TypeIndex == component.TypeIndex)).Select(Shown)]);

        // Gives the entity the look of its prototype. Looks are found by a prototype's name, and the entities of a map have names of their own.
        ComponentPrototype Shown(ComponentPrototype component) =>
            component is ViewPrototype { Template.IsNone: true }
                ? new ViewPrototype { Template = AssetGuid.Of(entity.Prototype) }
                : component;
    }

    private EntityPrototype Entity(string name, params ComponentPrototype[] components) =>
        new() { Name = $"{_map.Name}/{name}", Components = components };

    /// <summary>Bakes the map's ground. <c>more</c>: outlines of other obstacles that stand on it.</summary>
    public NavMesh BakeGround(string name, IEnumerable<Outline> more)
    {
        var baker = new NavMeshBaker();
        baker.AddGround(Outline.Box(_map.Center, _map.Size - new FixedVector2(2 * Body, 2 * Body), 0));
        foreach (var obstacle in Obstacles) baker.AddObstacle(obstacle.Outline(Body));

        foreach (var outline in more) baker.AddObstacle(outline);
        foreach (var house in _map.Houses)
        {
            var walls = 2 * (HouseWall + Body);
            baker.AddGround(Outline.Box(new(house.X, house.Z), new(house.Width - walls, house.Depth - walls), 0), HouseRegion);
        }

        // Agents keep away from doors, which take along characters that walk into them. Bots that want to go through stop beside the door, and `Doorways` moves
        // them to the other side.
        foreach (var end in Doors.SelectMany(door => (FixedVector2[])[door.Outside, door.Inside]))
            baker.AddObstacle(Outline.Around(end, 1));

        return baker.Bake($"{_map.Name}/{name}");
    }
}
