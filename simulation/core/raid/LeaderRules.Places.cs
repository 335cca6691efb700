namespace Draskel.Simulation;

// Where the leader may put what a raid is made of: at the map's own places, each of them once, and far from where his rivals begin.
internal static partial class LeaderRules
{
    private const int MostInSafe = 20;

    // Of a mode's budget for enemies. In 400 raids of each mode no place had more of them than a fourteenth of it, and a raid has at
    // least a quarter of it in all.
    private const int PartInOnePlace = 8, LeastPart = 6;

    /// Beside those whom the budget buys, some walk about on the map.
    private const int Wanderers = 100, WanderersInOnePlace = 10;

    private static readonly Fixed OnePlace = 8;

    /// A leader who says nothing more has a successor, whose raid takes the place of what there is of the first one.
    public static void BeginAnew(Frame frame)
    {
        if (frame.IsForOne || frame.Global.IsRaidReady) return;
        ref var global = ref frame.Global;
        foreach (var thing in frame.Heap.List(global.Orders.Made).Span.ToArray()) frame.Destroy(thing);
        foreach (var map in frame.Each<GameMap, EnemySpawnerContainer>()) frame.Heap.List(frame.Ref<EnemySpawnerContainer>(map).spawners).Clear();
        Settle(frame);
        (global.Orders.Things, global.CurrentMapConfigRef) = (0, default);
    }

    public static void Note(Frame frame, EntityHandle thing)
    {
        if (!frame.Global.IsRaidReady) frame.Heap.List(frame.Global.Orders.Made).Add(thing);
    }

    /// What there is stays.
    public static void Settle(Frame frame)
    {
        frame.Heap.List(frame.Global.Orders.Made).Clear();
        frame.Heap.List(frame.Global.Orders.PlacesTaken).Clear();
    }

    private static bool HasMap(Frame frame) => !frame.Global.CurrentMapConfigRef.Id.IsNone;

    /// None: a map that leaves it to its raids.
    private static MapLayout_Prototype? LayoutOf(MapAsset? map) =>
        map?.Entities.Select(static entity => entity.Find<GameMap_Prototype>()).FirstOrDefault(static part => part != null)?.Layout;

    private static bool TryPlace(Frame frame, RaidLimits limits, LootSpawnInfo box)
    {
        if (!IsOfMode(frame, limits, box)) return false;
        return LayoutOf(frame.MapAsset) is not { } layout
            || TryOccupy(frame, [.. layout.ListSpawnLoot.Where(place => place.Type == box.LootPointType).Select(static place => place.Position)], box.Position);
    }

    /// As full and as rich as the mode's own loot tables can make it.
    private static bool IsOfMode(Frame frame, RaidLimits limits, LootSpawnInfo box)
    {
        var most = box.LootPointType switch
        {
            LootPointType.Safe => MostInSafe,
            LootPointType.Drop or LootPointType.DropKeyCard => 1,
            _ => box.IsSolo ? 1 : limits.BoxItems,
        };
        return box.Items.Count <= most && box.Items.TrueForAll(item => item.StackSize <= limits.BoxGold || item.Config.Find(frame) is not CoinConfig);
    }

    private static bool TryPlace(Frame frame, RaidLimits limits, SpawnData<AssetGuid> device)
    {
        if (LayoutOf(frame.MapAsset) is not { } layout) return true;
        var shoots = frame.FindAsset<EntityPrototype>(device.Data)?.Find<AutomaticTurret_Prototype>() != null;
        return device.Positions.All(place =>
            TryOccupy(frame, layout.InteractableSpawn, place) && (!shoots || IsFarFromSpawns(layout, limits, place)));
    }

    private static bool TryPlace(Frame frame, RaidLimits limits, SpawnPotGroupsCommand pots)
    {
        if (LayoutOf(frame.MapAsset) is not { } layout) return true;
        return pots.Amounts.All(amount => amount <= limits.Pots) && pots.Positions.All(place => TryOccupy(frame, layout.InteractableSpawn, place));
    }

    private static bool TryOccupy(Frame frame, FixedVector3[] places, FixedVector3 place)
    {
        var taken = frame.Heap.List(frame.Global.Orders.PlacesTaken);
        if (!places.Contains(place) || taken.Contains(place)) return false;
        taken.Add(place);
        return true;
    }

    private static bool AreSpreadOut(Frame frame, RaidLimits limits, SpawnData<AssetGuid>[] enemies)
    {
        if (LayoutOf(frame.MapAsset) is not { } layout) return true;
        FixedVector3[] places = [.. enemies.SelectMany(static kind => kind.Positions)];
        FixedVector2[] all = [.. Waiting(frame), .. places.Select(static place => place.XZ)];
        return all.Length <= limits.EnemyBudget + Wanderers && places.All(place =>
            IsFarFromSpawns(layout, limits, place)
            && all.Count(other => FixedVector2.Distance(other, place.XZ) < OnePlace) <= WanderersInOnePlace + (limits.EnemyBudget / PartInOnePlace));
    }

    /// Nobody could earn his way out of a raid without them.
    private static bool HasEnemies(Frame frame, RaidLimits limits) =>
        LayoutOf(frame.MapAsset) == null || Waiting(frame).Count >= limits.EnemyBudget / LeastPart;

    private static List<FixedVector2> Waiting(Frame frame)
    {
        var places = new List<FixedVector2>();
        foreach (var map in frame.Each<GameMap, EnemySpawnerContainer>())
        {
            foreach (ref var enemy in frame.Heap.List(frame.Ref<EnemySpawnerContainer>(map).spawners)) places.Add(enemy.Position);
        }

        return places;
    }

    private static bool IsFarFromSpawns(MapLayout_Prototype layout, RaidLimits limits, FixedVector3 place) =>
        !Array.Exists(layout.Spawns, spawn => FixedVector3.Distance(spawn, place) < limits.SpawnDistance);
}
