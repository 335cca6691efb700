using Draskel.Engine;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Sync;

namespace Draskel.Client.Playing;

/// <summary>Counts the confirmed events that the client gets, and compares them with what another machine has for the same ticks.</summary>
internal sealed class EventCountCheck
{
    private readonly Dictionary<string, int> _ownCounts = [], _witnessCounts = [];
    private readonly List<(int Tick, string What, int Amount)> _witnessed = [];
    private EntityHandle _me;
    private Game? _witness;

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
        if (Q.Me is { IsNone: false } character && Q.IsPlaying) _me = character;
        if (_witness != null || trial.Peers.Count == 0 || trial.Peers[0].Session.Game is not { } game) return;
        _witness = game;
        game.Context.Events.Proven = Record;
    }

    /// <summary>Compares the counts after a raid. <c>lastTick</c>: the last one that this client had confirmed.</summary>
    public void Close(int lastTick)
    {
        foreach (var (tick, what, amount) in _witnessed)
            if (tick <= lastTick) _witnessCounts[what] = _witnessCounts.GetValueOrDefault(what) + amount;
        var own = PlayerStatisticsManager.Instance!.LocalPlayersCurrentRaidStatistics;
        _ownCounts["own kills"] = own.Kills;
        _ownCounts["damage dealt"] = own.DamageDealt;
        _ownCounts["damage suffered"] = own.DamageSuffered;
        List<string> faults = [];
        foreach (var what in _ownCounts.Keys.Union(_witnessCounts.Keys))
        {
            var here = _ownCounts.GetValueOrDefault(what);
            var there = _witnessCounts.GetValueOrDefault(what);
            if (here == there) continue;
            faults.Add($"{what}: {here} instead of {there}");
            if (what.StartsWith("Event", StringComparison.Ordinal) && here > there) CountedTwice += here - there;
            else Wrong++;
        }
        Report = faults.Count > 0 ? string.Join(", ", faults) : $"{_witnessCounts.Values.Sum()} things counted alike";
        _ownCounts.Clear();
        _witnessCounts.Clear();
        _witnessed.Clear();
        _witness = null;
        _me = EntityHandle.None;
    }

    private void Count<T>() where T : class =>
        SimulationEvents.SubscribeTrue<T>(this, _ => _ownCounts[typeof(T).Name] = _ownCounts.GetValueOrDefault(typeof(T).Name) + 1);

    private void Record(EventBase raised)
    {
        switch (raised)
        {
            case EventDamaged { DamageInfo: var hit }:
                if (hit.Target == _me) Add("damage suffered", hit.Value);
                else if (hit.Source == _me) Add("damage dealt", hit.Value);
                break;
            case EventKilled killed:
                Add(nameof(EventKilled), 1);

                // Only targets that fight back count as kills. Pots and barrels just break.
                var isOwn = killed.Killer == _me && killed.Character != _me;
                if (isOwn && _witness!.Verified.Has<TargetProvider>(killed.Character)) Add("own kills", 1);
                break;
            case EventLastStandStarted or EventContainerSpawned or EventScoreReach or EventScorePerkReach or EventPlayerCommittedExtraction:
                Add(raised.GetType().Name, 1);
                break;
        }

        void Add(string what, int amount) => _witnessed.Add((raised.Tick, what, amount));
    }
}
