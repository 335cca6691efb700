using Draskel.Engine;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Sync;

namespace Draskel.Client.Playing;

/// <summary>Counts the confirmed events that the client gets, and compares them with what another machine has for the same ticks.</summary>
sealed class EventCountCheck
{
    readonly Dictionary<string, int> ownCounts = [], witnessCounts = [];
    readonly List<(int Tick, string What, int Amount)> witnessed = [];
    EntityHandle me;
    Game? witness;

    public int Wrong { get; private set; }
    public int CountedTwice { get; private set; }
    public string Report { get; private set; } = "";

    public EventCountCheck()
    {
        Count<EventKilled>();
        Count<EventLastStandStarted>();
        Count<EventContainerSpawned>();
        Count<EventScoreReach>();
        Count<EventScorePerkReach>();
        Count<EventPlayerCommittedExtraction>();
    }

    /// <summary>Called in each frame. Starts to count the events of the first headless client as soon as its raid runs.</summary>
    public void Listen(Trial trial)
    {
        if (Q.Me is { IsNone: false } character && Q.IsPlaying) me = character;
        if (witness != null || trial.Peers.Count == 0 || trial.Peers[0].Session.Game is not { } game) return;
        witness = game;
        game.Context.Events.Proven = Record;
    }

    /// <summary>Compares the counts after a raid. <c>lastTick</c>: the last one that this client had confirmed.</summary>
    public void Close(int lastTick)
    {
        foreach (var (tick, what, amount) in witnessed)
            if (tick <= lastTick) witnessCounts[what] = witnessCounts.GetValueOrDefault(what) + amount;
        var own = PlayerStatisticsManager.Instance!.LocalPlayersCurrentRaidStatistics;
        ownCounts["own kills"] = own.Kills;
        ownCounts["damage dealt"] = own.DamageDealt;
        ownCounts["damage suffered"] = own.DamageSuffered;
        List<string> faults = [];
        foreach (var what in ownCounts.Keys.Union(witnessCounts.Keys))
        {
            var here = ownCounts.GetValueOrDefault(what);
            var there = witnessCounts.GetValueOrDefault(what);
            if (here == there) continue;
            faults.Add($"{what}: {here} instead of {there}");
            if (what.StartsWith("Event", StringComparison.Ordinal) && here > there) CountedTwice += here - there;
            else Wrong++;
        }
        Report = faults.Count > 0 ? string.Join(", ", faults) : $"{witnessCounts.Values.Sum()} things counted alike";
        ownCounts.Clear();
        witnessCounts.Clear();
        witnessed.Clear();
        witness = null;
        me = EntityHandle.None;
    }

    void Count<T>() where T : class =>
        SimulationEvents.SubscribeTrue<T>(this, _ => ownCounts[typeof(T).Name] = ownCounts.GetValueOrDefault(typeof(T).Name) + 1);

    void Record(EventBase raised)
    {
        switch (raised)
        {
            case EventDamaged { damageInfo: var hit }:
                if (hit.Target == me) Add("damage suffered", hit.Value);
                else if (hit.Source == me) Add("damage dealt", hit.Value);
                break;
            case EventKilled killed:
                Add(nameof(EventKilled), 1);

                // Only targets that fight back count as kills. Pots and barrels just break.
                var isOwn = killed.killer == me && killed.character != me;
                if (isOwn && witness!.Verified.Has<TargetProvider>(killed.character)) Add("own kills", 1);
                break;
            case EventLastStandStarted or EventContainerSpawned or EventScoreReach or EventScorePerkReach or EventPlayerCommittedExtraction:
                Add(raised.GetType().Name, 1);
                break;
        }

        void Add(string what, int amount) => witnessed.Add((raised.Tick, what, amount));
    }
}
