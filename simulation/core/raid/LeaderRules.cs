namespace Draskel.Simulation;

/// What the leader's client may bring in where others play. It makes up the raid and keeps it busy. A changed one would rather send a
/// hundred bosses to its rivals, so nothing comes that the raid's mode doesn't have, nor more often, nor nearer.
internal static partial class LeaderRules
{
    /// Twice the most that a raid is ever made of, for each leader who begins one.
    private const int MostThings = 1350;

    private static readonly Fixed SecondsForModifiers = 10;

    /// Whether an order counts now. If so, it has used up its part of what may come.
    public static bool TryTake(Frame frame, PlayerHandle leader, Command command)
    {
        if (frame.IsForOne) return true;
        var (limits, modifier) = (frame.RuntimeConfig.Limits, ModifierOf(frame));
        return command switch
        {
            SpawnMapCommand map => !HasMap(frame) && IsOfMode(frame, limits, map) && TryMake(frame, 1 + map.lootTable.Count),
            SpawnLootCommand { LootSpawnInfo: var boxes } => HasMap(frame) && TryMake(frame, boxes.Sum(CountOf)) && boxes.All(box => TryPlace(frame, limits, box)),
            SpawnSafeCommand { SafeLootSpawnInfo: var safe } => HasMap(frame) && TryMake(frame, CountOf(safe)) && TryPlace(frame, limits, safe),
            SpawnEnemiesCommand { EnemySpawnData: var enemies } => HasMap(frame) && AreAmong(limits.Enemies, enemies)
                && TryMake(frame, CountOf(enemies)) && AreSpreadOut(frame, limits, enemies),
            SpawnInteractableCommand { InteractableData: var devices } => HasMap(frame) && AreAmong(limits.Devices, devices)
                && TryMake(frame, CountOf(devices)) && devices.All(device => TryPlace(frame, limits, device)),
            SpawnPotGroupsCommand pots => HasMap(frame)
                && TryMake(frame, pots.Amounts.Sum(static amount => Math.Clamp(amount, 0, MostThings))) && TryPlace(frame, limits, pots),
            ReadyRaidCommand ready => HasMap(frame) && ready.RaidDuration == limits.Seconds && !ready.isFTUE && HasEnemies(frame, limits),

            SetFriendlyCommand friendly => friendly.IsFriendly && modifier.IsFriendly && HasJustBegun(frame),
            SetSprintBonusCommand bonus => bonus.SprintBonus == modifier.SprintBonus && HasJustBegun(frame),
            SpawnBossCommand boss => HasJustBegun(frame) && IsOfMode(frame, modifier, boss) && IsFirstBoss(frame),

            SpawnDroppingEnemiesCommand wave => TryWave(frame, limits, wave),
            SpawnPatternCommand ambush => TryAmbush(frame, limits, modifier, leader, ambush),
            SpawnDropCommand drop => TryDrop(frame, limits, drop.DropLootSpawnInfo),
            _ => true,
        };
    }

    /// What makes this raid different from others.
    private static ModifierLimits ModifierOf(Frame frame)
    {
        var chosen = frame.Heap.List(frame.Global.gameModeIndexes);
        var known = frame.RuntimeConfig.Limits.Modifiers;
        return chosen.Count > 0 && (uint)chosen[0] < (uint)known.Count ? known[chosen[0]] : default;
    }

    private static bool HasJustBegun(Frame frame) => frame.Global.Playing && frame.Global.TimeSpentInRaid < SecondsForModifiers;

    /// Everybody begins and leaves where the map has it.
    private static bool IsOfMode(Frame frame, RaidLimits limits, SpawnMapCommand made)
    {
        var gold = made.PotGoldRange;
        if (Fixed.Min(gold.X, gold.Y) < 0 || Fixed.Max(gold.X, gold.Y) > limits.PotGold || made.gameModeIndexes.Length > 1) return false;
        if (!limits.Maps.Exists(map => map.Id == made.Map.Id) || frame.FindAsset<MapAsset>(made.Map.Id) is not { } asset) return false;
        var layout = LayoutOf(asset);
        return layout == null || (AreSame(layout.Spawns, made.SpawnPoints) && AreSame(layout.Exits, made.ExitPoints));

        static bool AreSame(FixedVector3[] places, FixedVector3[] others) => places.Length == others.Length && places.All(others.Contains);
    }

    private static bool IsOfMode(Frame frame, in ModifierLimits modifier, SpawnBossCommand boss)
    {
        if (boss.BossPrototype.IsNone || boss.BossPrototype.Id != modifier.Boss.Id) return false;
        if (boss.LootItems != modifier.BossItems || boss.GoldAmount != modifier.BossGold) return false;
        return frame.MapAsset is MapDrawing { bosses: { Length: > 0 } places } ? places.Contains(boss.Position.XZ) : boss.Position.XZ == default;
    }

    private static bool IsFirstBoss(Frame frame)
    {
        var isFirst = !frame.Global.Orders.HasBoss;
        frame.Global.Orders.HasBoss = true;
        return isFirst;
    }

    private static bool TryMake(Frame frame, int things)
    {
        ref var made = ref frame.Global.Orders.Things;
        if (things > MostThings - made) return false;
        made += things;
        return true;
    }

    private static int CountOf(LootSpawnInfo box) => 1 + box.Items.Count;
    private static int CountOf(SpawnData<AssetGuid>[] data) => data.Sum(static kind => kind.Positions.Length);

    private static bool AreAmong(List<AssetRefEntityPrototype> known, SpawnData<AssetGuid>[] data) =>
        Array.TrueForAll(data, kind => known.Exists(one => one.Id == kind.Data));
}
