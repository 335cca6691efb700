namespace Draskel.Simulation;

/// What the leader's client may bring into a raid that goes on, where others play. A changed one would rather send a hundred bosses to
/// its rivals, so nothing comes that the raid's mode doesn't have, nor more often, nor nearer.
internal static partial class LeaderRules
{
    private static readonly Fixed SecondsForModifiers = 10;

    /// Whether an order counts now. If so, it has used up its part of what may come.
    public static bool TryTake(Frame frame, PlayerHandle leader, Command command)
    {
        if (frame.IsForOne) return true;
        var (limits, modifier) = (frame.RuntimeConfig.Limits, ModifierOf(frame));
        return command switch
        {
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

    /// One thing, and no more coins than the mode's own loot tables have.
    private static bool IsOfMode(Frame frame, RaidLimits limits, LootSpawnInfo drop) =>
        drop.Items.Count <= 1 && drop.Items.TrueForAll(item => item.StackSize <= limits.BoxGold || item.Config.Find(frame) is not CoinConfig);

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

    private static int CountOf(SpawnData<AssetGuid>[] data) => data.Sum(static kind => kind.Positions.Length);

    private static bool AreAmong(List<AssetRefEntityPrototype> known, SpawnData<AssetGuid>[] data) =>
        Array.TrueForAll(data, kind => known.Exists(one => one.Id == kind.Data));
}
