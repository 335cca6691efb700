namespace Draskel.Simulation;

/// <summary>Sends enemies and supplies while a raid goes on. The raid's own random numbers say for whom, when and where: no client can influence them.</summary>
internal static partial class RaidSpawner
{
    private const int SecondsBetweenGroups = 5;

    // Limits for what the raid's data asks for. The numbers of a damaged recording could otherwise keep a computer busy for ever.
    private const int MostInWave = 100, MostDistance = 1000, LeastSeconds = 1;

    /// <summary>How long before the raid's end the last supplies fall. Nobody would reach later ones.</summary>
    private const int LastDropSeconds = 30;

    public static void Allocate(Frame frame)
    {
        frame.Global.Arrivals.Waves = frame.Heap.Allocate<Fixed>();
        frame.Global.Arrivals.Noises = frame.Heap.Allocate<Noise>();
        frame.Global.Arrivals.Supplies = frame.Heap.Allocate<InventoryItem>();
    }

    public static void Update(Frame frame)
    {
        // Runs on verified frames only: predicted ones would show enemies that then arrive elsewhere.
        if (!frame.IsVerified || !frame.Global.Playing || frame.DeltaTime == 0) return;
        if (frame.FindAsset<NavMesh>(frame.Global.CurrentNavMeshRef) is not { } ground) return;

        var coming = frame.RuntimeConfig.Arrivals;
        var now = frame.Global.TimeSpentInRaid;
        ref var plan = ref frame.Global.Arrivals;
        SendWaves(frame, ground, coming.Waves, now);
        AnswerNoise(frame, now);
        var modifier = RaidModifiers.Of(frame);
        if (IsDue(frame, RandomStream.Packs, ref plan.Packs, now, modifier.SecondsBetweenPacks, modifier.SecondsBetweenPacks))
            SendPacks(frame, modifier);
        if (IsDue(frame, RandomStream.Ambush, ref plan.Ambush, now, coming.AmbushesFrom, coming.AmbushesTo)) SendAmbush(frame);
        var isDropDue = IsDue(frame, RandomStream.Supplies, ref plan.Drop, now, coming.SuppliesFrom, coming.SuppliesTo);
        if (isDropDue && frame.Global.RaidTimer > LastDropSeconds) DropSupplies(frame, ground);
    }

    /// <summary>Lets enemies come to a noise, in several groups, one after the other. Opening a safe attracts them, calling a helicopter does so only
    /// sometimes. <c>maker</c>: the character that makes the noise. <c>source</c>: the safe or the landing site.</summary>
    public static void HearNoise(Frame frame, EntityHandle maker, EntityHandle source)
    {
        var coming = frame.RuntimeConfig.Arrivals;
        if (!frame.TryGet(maker, out PlayerLink link) || (link.Player.IsNone && !coming.AlsoForBots)) return;
        if (!frame.TryGet(source, out Transform3D place)) return;
        using var random = frame.DrawApart(RandomStream.IsHeard, place.Position.Number() + link.TeamId);
        if (frame.Has<Extraction>(source) && frame.RNG.Next(0, 100) >= coming.HelicopterRate) return;
        var noises = frame.Heap.List(frame.Global.Arrivals.Noises);
        for (var group = 0; group < Math.Min(coming.GroupsForNoise, Noise.Most - noises.Count); group++)
            noises.Add(new() { Time = frame.Global.TimeSpentInRaid + Fixed.Half + (SecondsBetweenGroups * group), Place = place.Position });
    }

    private static void SendWaves(Frame frame, NavMesh ground, List<EnemyWave> waves, Fixed now)
    {
        var next = frame.Heap.List(frame.Global.Arrivals.Waves);
        for (var i = 0; i < waves.Count; i++)
        {
            var wave = waves[i];
            if (next.Count <= i) next.Add(wave.From);
            if (now <= next[i] || (wave.EveryFrom > 0 && now > wave.To)) continue;
            using var random = frame.DrawApart(RandomStream.Wave, ((long)i << 40) + next[i].Raw);
            next[i] = wave.EveryFrom > 0 ? now + Fixed.Max(LeastSeconds, frame.RNG.Next(wave.EveryFrom, wave.EveryTo)) : Fixed.MaxValue;
            if (TryPick(frame, onlyPlayers: false, out var target)) SendWave(frame, ground, wave, target.Entity, target.Place);
        }
    }

    /// <summary>Sends the groups of enemies that noises have attracted (see <c>HearNoise</c>). Each tick sends only one, however many are due.</summary>
    private static void AnswerNoise(Frame frame, Fixed now)
    {
        var noises = frame.Heap.List(frame.Global.Arrivals.Noises);
        for (var i = 0; i < noises.Count; i++)
        {
            if (noises[i].Time > now) continue;
            var place = noises[i].Place;
            noises.RemoveAt(i);

            // How many groups are still to come for this noise. This number gives each group random numbers of its own.
            var left = 0;
            foreach (ref var other in noises) left += other.Place == place ? 1 : 0;
            using var random = frame.DrawApart(RandomStream.Noise, place.Number() + left);
            SendGroup(frame, place);
            return;
        }
    }

    /// <summary>Sends a pack of enemies to one character of each team.</summary>
    private static void SendPacks(Frame frame, in RaidModifier modifier)
    {
        if (modifier.Packs.Count == 0) return;
        using var random = frame.DrawApart(RandomStream.Packs, frame.Global.Arrivals.Packs.Raw);
        List<AssetRefEntityPrototype> enemies = [.. EnemiesOf(frame).Select(static enemy => enemy.Value)];
        var characters = Characters(frame, onlyPlayers: false);
        while (characters.Count > 0)
        {
            var (_, team, place) = characters[frame.RNG.Next(0, characters.Count)];
            characters.RemoveAll(other => other.Team == team);
            SpawnPatternCommand.Spawn(frame, modifier.Packs.WeightedRandom(frame), place, enemies);
        }
    }

    private static void SendAmbush(Frame frame)
    {
        using var random = frame.DrawApart(RandomStream.Ambush, frame.Global.Arrivals.Ambush.Raw);
        if (TryPick(frame, onlyPlayers: !frame.RuntimeConfig.Arrivals.AlsoForBots, out var target)) SendGroup(frame, target.Place);
    }

    /// <summary>Sends a handful of enemies that jump out around a place.</summary>
    private static void SendGroup(Frame frame, FixedVector3 place)
    {
        var groups = frame.RuntimeConfig.Arrivals.Groups;
        var enemies = EnemiesOf(frame);
        if (groups.Count == 0 || enemies.Count == 0) return;
        var group = groups.WeightedRandom(frame);
        var count = group.Find(frame)?.Find<PatternEnemySpawnerPrototype>()?.Positions.Length ?? 0;
        SpawnPatternCommand.Spawn(frame, group, place, [.. Enumerable.Range(0, count).Select(_ => enemies.WeightedRandom(frame))]);
    }

    /// <summary>Drops supplies, with a group of enemies around them.</summary>
    private static void DropSupplies(Frame frame, NavMesh ground)
    {
        var supplies = frame.Heap.List(frame.Global.Arrivals.Supplies);
        if (supplies.Count == 0) return;
        using var random = frame.DrawApart(RandomStream.Supplies, frame.Global.Arrivals.Drop.Raw);
        var item = supplies[^1] with { InstanceId = frame.NextItemId() };
        supplies.RemoveAt(supplies.Count - 1);
        var place = ground.RandomPoint(ref frame.RNG, NavMesh.NoRegion);
        SpawnDropCommand.Drop(frame, new() { Position = place, Items = [item], IsSolo = true, LootPointType = LootPointType.Drop });
        SendGroup(frame, place);
    }

    private static List<FPWeightedValue<AssetRefEntityPrototype>> EnemiesOf(Frame frame)
    {
        var tables = frame.RuntimeConfig.Arrivals.Enemies;
        return frame.Global.EnemyTableIndex < tables.Count ? tables[frame.Global.EnemyTableIndex] : [];
    }

    /// <summary>Whether the time <c>next</c> has come. It is then drawn again, <c>from</c> to <c>to</c> seconds ahead. The first call only draws it. 0 seconds: never.</summary>
    private static bool IsDue(Frame frame, RandomStream what, ref Fixed next, Fixed now, Fixed from, Fixed to)
    {
        if (from <= 0 || (next > 0 && now < next)) return false;
        using var random = frame.DrawApart(RandomStream.Schedule, ((long)what << 40) + next.Raw);
        var isFirst = next == 0;
        next = now + Fixed.Max(LeastSeconds, frame.RNG.Next(from, to));
        return !isFirst;
    }
}
