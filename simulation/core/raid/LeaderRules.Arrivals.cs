namespace Draskel.Simulation;

// What comes while the raid goes on.
internal static partial class LeaderRules
{
    /// A client's seconds aren't quite the raid's, and an order is on its way for a while.
    private static readonly Fixed Leeway = 1;

    /// How far somebody may have gone since the client saw him.
    private static readonly Fixed Steps = 10;

    /// A safe or a helicopter: its groups may come now.
    public static void HearNoise(Frame frame) => frame.Global.Orders.GroupsDue += frame.RuntimeConfig.Limits.GroupsForNoise;

    /// Nobody falls on a player's head. Half of what the mode wants: where there is no ground, enemies land beside their places.
    public static bool IsTooNear(Frame frame, FixedVector3 place)
    {
        if (frame.IsForOne || frame.RuntimeConfig.Limits.Waves is not { Count: > 0 } waves) return false;
        var reach = (Fixed)waves.Min(static wave => wave.Distance) / 2;
        foreach (var player in frame.Each<PlayerLink, Transform3D>())
        {
            if (!frame.Ref<PlayerLink>(player).Player.IsNone && IsWithin(frame, player, place, reach)) return true;
        }

        return false;
    }

    /// A group stands around whom it comes for, wherever the client saw him: else one of them could be put on his head.
    public static FixedVector3 CentreOf(Frame frame, SpawnPatternCommand ambush)
    {
        if (frame.IsForOne || IsNoisy(frame, ambush.Position)) return ambush.Position;
        return frame.TryGet(frame.NearestPlayer(ambush.Position), out Transform3D target) ? target.Position : ambush.Position;
    }

    /// Any of the mode's waves that is as large and whose time has come.
    private static bool TryWave(Frame frame, RaidLimits limits, SpawnDroppingEnemiesCommand command)
    {
        if (!AreAmong(limits.Enemies, command.EnemySpawnData)) return false;
        var (now, count) = (frame.Global.TimeSpentInRaid, CountOf(command.EnemySpawnData));
        var next = frame.Heap.List(frame.Global.Orders.NextWaves);
        while (next.Count < limits.Waves.Count) next.Add(0);
        for (var i = 0; i < limits.Waves.Count; i++)
        {
            var wave = limits.Waves[i];
            if (count > wave.Most || now + Leeway < Fixed.Max(wave.From, next[i]) || (wave.Every > 0 && now > wave.To + Leeway)) continue;
            next[i] = wave.Every > 0 ? now + wave.Every : Fixed.MaxValue;
            return true;
        }

        return false;
    }

    private static bool TryDrop(Frame frame, RaidLimits limits, LootSpawnInfo drop)
    {
        ref var orders = ref frame.Global.Orders;
        if (!IsOfMode(frame, limits, drop) || !IsDue(frame, ref orders.NextDrop, limits.SecondsBetweenDrops)) return false;
        orders.LastDrop = drop.Position;
        orders.GroupsDue++;
        return true;
    }

    /// For a noise or supplies, upon every team where the raid's modifier wants it, and now and then upon the leader himself.
    private static bool TryAmbush(
        Frame frame, RaidLimits limits, in ModifierLimits modifier, PlayerHandle leader, SpawnPatternCommand ambush)
    {
        if (frame.FindAsset<EntityPrototype>(ambush.Pattern.Id)?.Find<PatternEnemySpawner_Prototype>() == null) return false;
        if (!ambush.Prototypes.TrueForAll(enemy => limits.Enemies.Exists(known => known.Id == enemy.Id))) return false;

        ref var orders = ref frame.Global.Orders;
        if (orders.GroupsDue > 0 && IsNoisy(frame, ambush.Position))
        {
            orders.GroupsDue--;
            return true;
        }

        var target = frame.NearestPlayer(ambush.Position);
        if (target.IsNone || !IsWithin(frame, target, ambush.Position, Steps)) return false;
        var link = frame.Ref<PlayerLink>(target);
        if (link.Player == leader && IsDue(frame, ref orders.NextAmbush, limits.SecondsBetweenAmbushes)) return true;

        if (IsDue(frame, ref orders.NextPacks, modifier.SecondsBetweenPacks)) orders.TeamsVisited = 0;
        var team = 1 << link.TeamID;
        if (orders.NextPacks == 0 || (orders.TeamsVisited & team) != 0) return false;
        orders.TeamsVisited |= team;
        return true;
    }

    private static bool IsNoisy(Frame frame, FixedVector3 place)
    {
        if (place == frame.Global.Orders.LastDrop) return true;
        foreach (var box in frame.Each<Container, Transform3D>())
        {
            if (frame.Ref<Container>(box).triggeredOpening && IsWithin(frame, box, place, 1)) return true;
        }

        foreach (var exit in frame.Each<Extraction, Transform3D>())
        {
            var state = frame.Ref<Extraction>(exit).State;
            if (state is ExtractionState.TRIGGERED or ExtractionState.READY && IsWithin(frame, exit, place, 1)) return true;
        }

        return false;
    }

    private static bool IsWithin(Frame frame, EntityHandle entity, FixedVector3 place, Fixed reach) =>
        FixedVector3.Distance(frame.Ref<Transform3D>(entity).Position.XOZ, place.XOZ) < reach;

    /// True once in so many seconds. 0: never.
    private static bool IsDue(Frame frame, ref Fixed next, Fixed seconds)
    {
        var now = frame.Global.TimeSpentInRaid;
        if (seconds <= 0 || now + Leeway < Fixed.Max(next, seconds)) return false;
        next = now + seconds;
        return true;
    }
}
