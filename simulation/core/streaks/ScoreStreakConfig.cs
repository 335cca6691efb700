namespace Draskel.Simulation;

/// <summary>A reward that a team gets when its score reaches a mark. This class only raises an event, and its subclasses do the rest.</summary>
[AssetFolder("streaks"), ByName]
public class ScoreStreakConfig : Asset
{
    public string NameDisplay { get; init; } = "";
    public TypeScoreStreak Type { get; init; }

    /// <summary>True: the team reaches the mark, but no container drops. Exits and perks ignore this.</summary>
    public bool FakeAction { get; init; }

    public virtual void OnActionPlay(Frame frame, Team team, int requiredScore) => frame.Events.ScoreReach(team.Id, Type);
}

/// <summary>Opens the team's exit, which is hidden until then.</summary>
[AssetFolder("streaks/exits")]
public sealed class ScoreStreakConfigExtract : ScoreStreakConfig
{
    public override void OnActionPlay(Frame frame, Team team, int requiredScore)
    {
        base.OnActionPlay(frame, team, requiredScore);
        foreach (var entity in frame.Each<Extraction>())
        {
            ref var zone = ref frame.Ref<Extraction>(entity);
            if (zone.TeamId == team.Id && zone.State == ExtractionState.Hidden) zone.SetState(frame, entity, ExtractionState.Waiting);
        }
    }
}

/// <summary>Drops a container with an item, and perhaps gold, from the sky.</summary>
[AssetFolder("streaks/drop-pods")]
public sealed class ScoreStreakConfigDropPod : ScoreStreakConfig
{
    public LootTableConfig LootTable { get; init; } = new();
    [Allowed(0, InventoryItem.MostInStack)] public int AmountGoldBonus { get; init; }

    /// <summary>How far from its <c>Centre</c> the container may land.</summary>
    [Allowed(0, 1000)] public Fixed Range { get; init; } = 60;

    /// <summary>True: the container lands around a player or bot. False: around the middle of the map.</summary>
    public bool CenterOnPlayer { get; init; }

    public override void OnActionPlay(Frame frame, Team team, int requiredScore)
    {
        base.OnActionPlay(frame, team, requiredScore);
        if (!FakeAction) Drop(frame, team, requiredScore);
    }

    /// <summary>Whether the dropped container holds gold in addition to an item. False if the item is a keycard, or if there is only gold.</summary>
    public static bool IsGolden(Frame frame, EntityHandle pod)
    {
        if (frame.TryGet(pod, out Container box) && box.Type == LootPointType.DropKeyCard) return false;
        if (frame.GameplaySettings is not { CoinConfig: var coin } || !frame.TryGet(pod, out Inventory inventory)) return false;
        var hasGold = false;
        var hasMore = false;
        foreach (ref readonly var item in frame.Heap.List(inventory.InventoryItems))
        {
            hasGold |= item.Config.Id == coin.Id;
            hasMore |= item.Config.Id != coin.Id;
        }

        return hasGold && hasMore;
    }

    private void Drop(Frame frame, in Team team, int requiredScore)
    {
        if (frame.FindAsset<NavMesh>(frame.Global.CurrentNavMeshRef) is not { } mesh) return;

        var place = mesh.RandomPoint(Centre(frame), Range, ref frame.RNG);
        var items = new List<InventoryItem>();
        var type = LootPointType.Drop;
        if (LootTable.GetRandomItem(frame).Find(frame) is { } config)
        {
            // The container holds a keycard for each living player of the team who looks for one, and at least one. The players search together, and each needs
            // his own card to open the next map.
            var isCard = config is KeyCardConfig;
            if (isCard) type = LootPointType.DropKeyCard;
            var count = isCard ? Math.Max(1, CountSeekers(frame, team)) : 1;
            for (var i = 0; i < count; i++)
                items.Add(InventoryItem.FromConfig(config, config.ItemType, frame.NextItemId(), 1));
        }

        if (AmountGoldBonus > 0 && frame.GameplaySettings?.CoinConfig.Find(frame) is { } coin)
            items.Add(InventoryItem.FromConfig(coin, coin.ItemType, frame.NextItemId(), AmountGoldBonus));

        var pod = new LootSpawnInfo { Position = place.XOZ, Items = items, IsSolo = true, LootPointType = type };
        SpawnDropCommand.Drop(frame, pod, $"{requiredScore} kills reward");
    }

    private static int CountSeekers(Frame frame, in Team team)
    {
        var count = 0;
        foreach (var player in frame.Each<PlayerLink, Health>())
        {
            ref var link = ref frame.Ref<PlayerLink>(player);
            if (link.TeamId != team.Id || frame.Ref<Health>(player).IsDead) continue;
            if (frame.GetPlayerData(link.Player) is { SeeksKeyCard: true }) count++;
        }

        return count;
    }

    /// <summary>Around which point the container lands: the middle of the map, or the position of the last player or bot in the frame.</summary>
    private FixedVector3 Centre(Frame frame)
    {
        var centre = FixedVector3.Zero;
        if (!CenterOnPlayer) return centre;
        foreach (var player in frame.Each<PlayerCharacter, Transform3D>()) centre = frame.Ref<Transform3D>(player).Position;
        return centre;
    }
}

/// <summary>Offers the team's players a perk.</summary>
[AssetFolder("streaks/perks")]
public sealed class ScoreStreakConfigRandomPerks : ScoreStreakConfig
{
    public FPWeightedValue<TierPerk>[] LootTable { get; init; } = [];

    public override void OnActionPlay(Frame frame, Team team, int requiredScore)
    {
        var tier = SelectRandomTier(frame);
        foreach (ref var each in frame.Heap.List(frame.Global.Teams))
        {
            if (each.Id == team.Id && each.BestPerk < tier) each.BestPerk = tier;
        }

        frame.Events.ScorePerkReach(team.Id, tier);
    }

    public TierPerk SelectRandomTier(Frame frame)
    {
        if (LootTable.Length > 0) return LootTable.WeightedRandom(frame);
        frame.Context.Log.Info("No perks in loot table");
        return TierPerk.Tier1;
    }
}
