namespace Draskel.Simulation;

/// <summary>Turns a raid's content into containers, enemies, players and ways out.</summary>
[AssetFolder("map-rules")]
public class MapConfig : Asset
{
    private const int SecondsWithoutBeingTargeted = 3;

    public void SpawnMap(Frame frame, ReadOnlySpan<FixedVector3> exitPoints, ReadOnlySpan<FixedVector3> spawnPoints)
    {
        var spawns = frame.Heap.List(frame.Global.ListSpawns);
        foreach (var point in spawnPoints) spawns.Add(point);
        var exits = frame.Heap.List(frame.Global.ListExits);
        foreach (var point in exitPoints) exits.Add(point);
    }

    /// <summary>Creates a container at each place and fills it with the items for this place. <c>context</c>: a text for the players, which says why the
    /// containers have come. Null: they are told no reason.</summary>
    public void SpawnLoot(Frame frame, ReadOnlySpan<LootSpawnInfo> infos, string? context)
    {
        var shared = new List<EntityHandle>();
        var left = new List<InventoryItem>();
        foreach (var info in infos)
        {
            var container = SpawnLoot(frame, info.Position, info.Rotation, !info.IsSolo, info.LootPointType, context);
            if (frame.Has<Inventory>(container))
            {
                left.AddRange(Fill(frame, container, info.Items));
                if (!info.IsSolo) shared.Add(container);
            }

            if (!frame.Has<Container>(container)) continue;
            ref var box = ref frame.Ref<Container>(container);
            if (info.IsSolo) box.IsSolo = true;
            if (info.Items is [var first, ..]) box.Kind = first.Type;
        }

        // An item that didn't fit into its own container goes into another new one that several players can open. If none has room, the item is left out.
        foreach (var item in left) _ = shared.Exists(box => TryPut(frame, box, item));
    }

    public EntityHandle SpawnLoot(
        Frame frame, FixedVector3 position, FixedVector3 rotation, bool isMulti, LootPointType type, string? context)
    {
        var prototype = frame.GameplaySettings?.GetItemsContainer(frame, type, isMulti) ?? default;
        var container = frame.SpawnAt(prototype.Id, position, rotation.Y);
        frame.Events.ContainerSpawned(container, type, QString64.Cut(context, frame.Context.Log));
        return container;
    }

    /// <summary>Stores where enemies wait. Each appears when a player or bot comes near.</summary>
    public void SetupSpawners(Frame frame, EntityHandle map, ReadOnlySpan<SpawnData<AssetGuid>> data, bool animated)
    {
        if (frame.FindAsset<NavMesh>(frame.Global.CurrentNavMeshRef) is not { } mesh) return;
        if (!frame.Has<EnemySpawnerContainer>(map)) frame.Set(map, default(EnemySpawnerContainer));

        var spawners = frame.Heap.List(frame.Ref<EnemySpawnerContainer>(map).Spawners);
        foreach (var kind in data)
        {
            var prototype = frame.FindAsset<EntityPrototype>(kind.Data);
            if (prototype == null) frame.Context.Log.Error($"EnemyConfig with id {kind.Data} not found");
            foreach (var position in kind.Positions)
            {
                if (prototype != null && mesh.Contains(position))
                    spawners.Add(new EnemySpawningData { Animated = animated, EnemyPrototype = prototype, Position = position.XZ });
            }
        }
    }

    public void SpawnInteractable(Frame frame, ReadOnlySpan<SpawnData<AssetGuid>> data)
    {
        foreach (var kind in data)
        {
            if (frame.FindAsset<EntityPrototype>(kind.Data) == null)
            {
                frame.Context.Log.Error($"There is no interactable {kind.Data}.");
                continue;
            }

            foreach (var position in kind.Positions) frame.SpawnAt(kind.Data, position, 180);
        }
    }

    public EntityHandle Spawn(Frame frame, AssetRefEntityPrototype prototype, FixedVector3 position, Fixed yaw) =>
        frame.SpawnAt(prototype.Id, position, yaw);

    public EntityHandle SpawnExit(
        Frame frame, AssetRefEntityPrototype prototype, FixedVector3 position, Fixed yaw, int team, ExtractionState state)
    {
        var exit = frame.SpawnAt(prototype.Id, position, yaw);
        if (frame.Has<Extraction>(exit))
        {
            ref var zone = ref frame.Ref<Extraction>(exit);
            zone.TeamId = (short)team;
            zone.SetState(frame, exit, state);
        }

        frame.Events.DraskelSpawned(exit, (short)team);
        return exit;
    }

    /// <summary>Places each team at a spawn point of its own, its members side by side, and creates its way out at the nearest exit.</summary>
    public void PlacePlayersAndExits(Frame frame)
    {
        var spawns = frame.Heap.List(frame.Global.ListSpawns);
        if (spawns.Count == 0)
        {
            frame.Context.Log.Error("The raid has no spawn points: everybody stays where he is.");
            return;
        }

        // Teams get their spawn points in the order of their players' user ids, not of arrival. A modified client knows the map beforehand, and would otherwise
        // wait until the best point is next.
        var players = new List<PlayerLink>();
        foreach (var player in frame.Each<PlayerLink>()) players.Add(frame.Ref<PlayerLink>(player));
        int[] teams =
        [
            .. players.OrderBy(static player => player.UserId.ToString(), StringComparer.Ordinal)
                .Select(static player => (int)player.TeamId)
                .Distinct(),
        ];

        if (teams.Length > spawns.Count) frame.Context.Log.Error($"{teams.Length} teams share {spawns.Count} spawn points.");
        for (var team = 0; team < teams.Length; team++) PlaceTeam(frame, teams[team], spawns[team % spawns.Count]);
        for (var team = 0; team < teams.Length; team++) SpawnNearestExit(frame, teams[team], spawns[team % spawns.Count]);
    }

    private static void PlaceTeam(Frame frame, int team, FixedVector3 place)
    {
        foreach (var player in frame.Each<PlayerLink>())
        {
            if (frame.Ref<PlayerLink>(player).TeamId != team) continue;
            PlacePlayer(frame, player, place);
            place += FixedVector3.Right;
        }
    }

    internal void SpawnNearestExit(Frame frame, int team, FixedVector3 from)
    {
        var place = from;
        var least = Fixed.MaxValue;
        foreach (var exit in frame.Heap.List(frame.Global.ListExits))
        {
            var distance = FixedVector3.Distance(exit, from);
            if (distance >= least) continue;
            place = exit;
            least = distance;
        }

        if (least == Fixed.MaxValue) frame.Context.Log.Error("The raid has no exits: teams leave from where they start.");
        if (frame.GameplaySettings is not { } settings) return;

        var prototype = frame.Global.IsFTUE ? settings.ExtractPrototypeFTUE : settings.ExtractPrototype;

        // The exit is open from the start in raids without scores, and for a player who joins late if his team has already earned it. In a deathmatch it stays
        // hidden.
        var isOpen = frame.RuntimeConfig is { ScoreMode: ScoreMode.None, GameMode: not GameMode.Deathmatch }
            || ScoreSystem.CountRewards<ScoreStreakConfigExtract>(frame, team) > 0;
        SpawnExit(frame, prototype, place, 0, team, isOpen ? ExtractionState.Waiting : ExtractionState.Hidden);
    }

    internal static void PlacePlayer(Frame frame, EntityHandle player, FixedVector3 position)
    {
        if (frame.Has<Transform3D>(player)) frame.Ref<Transform3D>(player).Position = position.XOZ;
        if (frame.Has<CharacterController3D>(player)) frame.Ref<CharacterController3D>(player).Velocity.Y = 0;
        OneLife.Begin(frame, player);
        frame.Events.PlayerReadyToStartRaid(player);
        if (!frame.Has<Target>(player)) return;

        ref var target = ref frame.Ref<Target>(player);
        target.IsActive = false;
        target.TimeUntilActive = SecondsWithoutBeingTargeted;
    }

    /// <summary>Moves a character to the spawn point that is farthest, on average, from all characters. Its own present place counts, too.</summary>
    public EntityHandle RespawnPlayerToFreestSpawn(Frame frame, EntityHandle character)
    {
        if (frame.Has<Transform3D>(character) && FreestSpawn(frame) is { } place) frame.Ref<Transform3D>(character).Position = place;
        return character;
    }

    private static FixedVector3? FreestSpawn(Frame frame)
    {
        var spawns = frame.Heap.List(frame.Global.ListSpawns);
        if (spawns.Count == 0) return null;

        var freest = spawns[0];
        var best = Fixed.Zero;
        foreach (var spawn in spawns)
        {
            var sum = 0L;
            var count = 0;
            foreach (var player in frame.Each<PlayerLink, Transform3D>())
            {
                sum += FixedVector3.Distance(frame.Ref<Transform3D>(player).Position, spawn).Raw;
                count++;
            }

            var mean = Fixed.FromRaw(count == 0 ? 0 : sum / count);
            if (mean <= best) continue;
            freest = spawn;
            best = mean;
        }

        return freest;
    }

    /// <summary>Puts items into a container, the largest first: otherwise, a ring takes the place of a rifle. Returns those without room.</summary>
    private static IEnumerable<InventoryItem> Fill(Frame frame, EntityHandle container, List<InventoryItem> items)
    {
        foreach (var chosen in items.OrderByDescending(item => item.GetRotateSizeX(frame) * item.GetRotateSizeY(frame)))
        {
            var item = chosen;
            switch (item.Config.Find(frame))
            {
                case null: frame.Context.Log.Error($"ItemConfig with id {chosen.Config.Id} not found"); continue;
                case WeaponConfig config: item.Data.Weapon.Config = config; break;
                case ArmorConfig config: item.Data.Armor.Config = config; break;
                case QuickActionItemConfig config: item.Data.QuickActionItem.Config = config; break;
                case PassiveItemConfig config: item.Data.PassiveItem.Config = config; break;
            }

            if (!TryPut(frame, container, item)) yield return item;
        }
    }

    /// <summary>Puts an item into a container, turned on its side if need be.</summary>
    internal static bool TryPut(Frame frame, EntityHandle container, InventoryItem item)
    {
        var turned = item.Turned();
        return frame.Ref<Inventory>(container).TryAddItem(frame, ref item, out _, ignoreStackSize: true)
            || frame.Ref<Inventory>(container).TryAddItem(frame, ref turned, out _, ignoreStackSize: true);
    }
}

/// <summary>The rules for maps outdoors.</summary>
[AssetFolder("map-rules/outdoors")]
public sealed class ExploreMapConfig : MapConfig;

/// <summary>The rules for maps within walls.</summary>
[AssetFolder("map-rules/indoors")]
public sealed class InteriorMapConfig : MapConfig;

public static class MapConfigExtensions
{
    /// <summary>The rules of a map. <c>map</c>: the entity that stands for the map itself.</summary>
    public static MapConfig? MapConfigOf(this Frame frame, EntityHandle map) =>
        frame.TryGet(map, out GameMap gameMap) ? gameMap.MapConfig.Find(frame) : null;
}
