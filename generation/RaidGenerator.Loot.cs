namespace Draskel.Generation;

public sealed partial class RaidGenerator
{
    private const int ItemsInSafe = 20;

    // Ids of generated items, counting down from here. Items that are made during the raid count up from 1.
    private const int FirstSharedId = -1000;
    private const int FirstSoloId = -2000;
    private const int FirstSafeId = -3000;

    /// <summary>A chosen container, and how many items it should get.</summary>
    private sealed class ContainerToFill(LootSpawnPointPrototype point)
    {
        public LootSpawnInfo Info { get; } = new() { Position = point.Position, Rotation = point.Rotation, LootPointType = point.Type };
        public Fixed Weight { get; } = point.Weight;
        public int ItemCount { get; set; }
        public bool IsFull => Info.Items.Count >= ItemCount;
    }

    private List<ContainerToFill> PopulateItemContainers(PlayData mode, MapLayoutPrototype layout)
    {
        List<ContainerToFill> chosen =
        [
            .. random.Shuffled(layout.ListSpawnLoot.Where(point => point.Type != LootPointType.Safe))
                .Take(mode.NumberOfContainers).Select(point => new ContainerToFill(point)),
        ];
        var solo = (int)MathF.Round(chosen.Count * (mode.SoloContainerRate.Raw / 65536f), MidpointRounding.ToEven);
        foreach (var box in random.Shuffled(chosen).Take(solo)) box.Info.IsSolo = true;
        return chosen;
    }

    private List<LootSpawnInfo> PopulateItems(PlayData mode, LootTable loot, List<ContainerToFill> boxes)
    {
        foreach (var box in boxes) box.ItemCount = box.Info.IsSolo ? 1 : random.Next(mode.ItemCountRange.X, mode.ItemCountRange.Y);

        List<ContainerToFill> shared = [.. boxes.Where(box => !box.Info.IsSolo)];
        List<ContainerToFill> solo = [.. boxes.Where(box => box.Info.IsSolo)];
        Distribute(loot.GetLootItems(shared.Sum(box => box.ItemCount), items, mode.RaidId, random),
            FirstSharedId, shared, box => box.Weight.Raw);
        Distribute(loot.GetLootItems(solo.Count, items, mode.RaidId, random, ItemType.Trinket), FirstSoloId, solo, _ => 1);
        return [.. boxes.Select(box => box.Info)];
    }

    /// <summary>Puts the items into boxes, drawn by weight. Items without room are left out.</summary>
    private void Distribute(List<InventoryItem> found, int firstId, List<ContainerToFill> boxes, Func<ContainerToFill, double> weightOf)
    {
        for (var i = found.Count - 1; i >= 0; i--)
        {
            boxes.RemoveAll(box => box.IsFull);
            if (boxes.Count == 0) return;
            boxes[random.WeightedIndex(boxes.Count, place => weightOf(boxes[place]))].Info.Items.Add(
                found[i] with { InstanceId = firstId - i });
        }
    }

    /// <summary>Fills a safe and places it on the map. Null: the map has no place for one.</summary>
    private LootSpawnInfo? PopulateSafe(PlayData mode, LootTable loot, MapLayoutPrototype layout)
    {
        LootSpawnPointPrototype[] places = [.. layout.ListSpawnLoot.Where(point => point.Type == LootPointType.Safe)];
        if (places.Length == 0) return null;
        return new LootSpawnInfo
        {
            Position = random.Pick(places).Position, LootPointType = LootPointType.Safe,
            Items =
            [
                .. loot.GetLootItems(ItemsInSafe, items, mode.RaidId, random)
                    .Select((item, place) => item with { InstanceId = FirstSafeId - place }),
            ],
        };
    }
}
