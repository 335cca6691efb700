namespace Draskel.Simulation;

/// <summary>Special rules for a single raid, from its start on: a cease-fire, faster running, a boss, or packs of enemies.</summary>
internal static class RaidModifiers
{
    public static RaidModifier Of(Frame frame)
    {
        var chosen = frame.Heap.List(frame.Global.GameModeIndexes);
        var known = frame.RuntimeConfig.Arrivals.Modifiers;
        return chosen.Count > 0 && (uint)chosen[0] < (uint)known.Count ? known[chosen[0]] : default;
    }

    public static void Begin(Frame frame)
    {
        var modifier = Of(frame);
        if (modifier.IsFriendly) frame.Global.Friendly = true;
        if (modifier.SprintBonus != 0) frame.Global.SprintBonus = modifier.SprintBonus;
        if (!modifier.Boss.IsNone) SpawnBossCommand.Spawn(frame, modifier.Boss, PlaceForBoss(frame), modifier.BossItems, modifier.BossGold);
    }

    /// <summary>A random one of the map's places for bosses. If there is none, the origin.</summary>
    private static FixedVector3 PlaceForBoss(Frame frame)
    {
        var place = frame.MapAsset is MapDefinition { Bosses: { Length: > 0 } places } ? places[frame.RNG.Next(0, places.Length)] : default;
        return place.XOY + (FixedVector3.Up / 2);
    }
}
