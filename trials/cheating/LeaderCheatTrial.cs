using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Cheating;

/// <summary>The squad leader, Ann, has a changed client. Whenever she has no honest command to send, she sends one that could decide the raid for her. With
/// each tick a second of the raid's time passes, so that she can try this for as long as a raid lasts.</summary>
public sealed class LeaderCheatTrial(AssetDatabase content, int seed)
{
    /// <summary>An enemy that appears nearer to a rival than this counts as harm.</summary>
    private static readonly Fixed Nearest = 1;

    private readonly Random _random = new(seed);
    private int _enemies;

    public int Sent { get; private set; }
    public int Harmful { get; private set; }

    /// <summary>What the first harmful command of each kind has done, by phase and command.</summary>
    public SortedDictionary<string, string> Harm { get; } = new(StringComparer.Ordinal);

    public void Run(int orders, CancellationToken end = default)
    {
        for (var raid = 0; Sent < orders && (Sent == 0 || !end.IsCancellationRequested); raid++)
        {
            using var cheated = new CheatedRaid(content, unchecked(seed + raid));
            Play(cheated, orders, end);
        }
    }

    private void Play(CheatedRaid raid, int orders, CancellationToken end)
    {
        var frame = raid.Frame;
        var malice = new LeaderMalice(raid, _random.Next());
        _enemies = 0;
        while (Sent < orders && (Sent == 0 || !end.IsCancellationRequested) && raid.Prepare())
        {
            if (frame.Global.Playing) frame.Global.TimeSpentInRaid += 1;
            if (!raid.IsSilent(CheatedRaid.Ann) || raid.Character(CheatedRaid.Ann).IsNone)
            {
                raid.Step();
                continue;
            }

            var map = frame.Map;
            var things = frame.Count<Transform3D>();
            var known = Enemies(frame);
            var order = malice.Next();
            raid.Step(order, cheat: CheatedRaid.Ann);
            Sent++;
            if (Judge(raid, map, things, [.. Enemies(frame).Except(known)]) is not { } harm) continue;
            Harmful++;
            Harm.TryAdd($"{raid.Phase}: {order.GetType().Name}", harm);

            // Goes on with a new raid: in this one the harm would be blamed on the next commands, too.
            return;
        }
    }

    /// <summary>Returns what harm Ann's last command has done to the other players. Null: none.</summary>
    private string? Judge(CheatedRaid raid, AssetGuid map, int things, EntityHandle[] arrived)
    {
        var frame = raid.Frame;
        var chosen = frame.Heap.List(frame.Global.GameModeIndexes);
        var modifier = frame.RuntimeConfig.Arrivals.Modifiers[chosen.Count > 0 ? chosen[0] : 0];
        _enemies += arrived.Length;
        if (frame.Map != map && frame.Map != CheatedRaid.Map) return "opens another map";
        if (frame.Context.Assets.All.Count > 0) return "brings assets of her own";
        if (frame.Global.Friendly && !modifier.IsFriendly) return "switches a cease-fire on";
        if (frame.Global.SprintBonus != 0 && frame.Global.SprintBonus != modifier.SprintBonus) return "changes everybody's speed";
        if (frame.Global.RaidTimer > CheatedRaid.Seconds) return "lets the raid last for ever";
        if (frame.Count<Transform3D>() - things > 150) return $"makes {frame.Count<Transform3D>() - things} things at once";
        if (_enemies > MostEnemies(frame, modifier)) return $"has sent {_enemies} enemies in {frame.Global.TimeSpentInRaid.RoundToInt()} s";
        return arrived.Any(enemy => IsNear(frame, raid.Character(CheatedRaid.Mal), enemy)) ? "lets somebody fall on a rival's head" : null;
    }

    /// <summary>At most how many enemies may have come by now: about as many as the raid itself may send, and 20 more.</summary>
    private static int MostEnemies(Frame frame, in RaidModifier modifier)
    {
        var coming = frame.RuntimeConfig.Arrivals;
        var seconds = frame.Global.TimeSpentInRaid.RoundToInt();
        var most = 20 + coming.Waves.Sum(wave =>
            Math.Max(wave.CountTo, wave.Always.Count) * (wave.EveryFrom > 0 ? 1 + (seconds / wave.EveryFrom).ToInt() : 1));
        most += 4 * ((seconds / coming.AmbushesFrom) + (seconds / coming.SuppliesFrom));
        if (modifier.SecondsBetweenPacks > 0)
            most += 4 * frame.Heap.List(frame.Global.Teams).Count * (1 + (seconds / modifier.SecondsBetweenPacks).ToInt());
        return most;
    }

    private static List<EntityHandle> Enemies(Frame frame)
    {
        var found = new List<EntityHandle>();
        foreach (var enemy in frame.Each<Enemy, Transform3D>()) found.Add(enemy);
        return found;
    }

    private static bool IsNear(Frame frame, EntityHandle rival, EntityHandle enemy) =>
        frame.TryGet(rival, out Transform3D there) && FixedVector3.Distance(there.Position, frame.Ref<Transform3D>(enemy).Position) < Nearest;
}
