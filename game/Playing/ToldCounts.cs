/*
 * Keeps two tallies of a raid, one from this client's events and statistics and one from the game
 * of the first peer, and reports where they differ. The constructor subscribes to the client's
 * events. Listen has to run during the raid, because it notes the player's own character and hooks
 * Hear up to the peer's game. Close then compares the tallies and empties them for the next raid,
 * while Wrong and Twice keep adding up.
 */
using Draskel.Engine;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Sync;

namespace Draskel.Client.Playing;

/// Counts the confirmed events that the client gets, and compares them with what another machine has for the same ticks.
sealed class ToldCounts
{
    /// <summary>
    /// Both use the same keys: names of event types, and three plain words for the player's own
    /// figures. A key spelled differently on one side would count as a difference.
    /// </summary>
    readonly Dictionary<string, int> told = [], happened = [];
    /// <summary>
    /// Events wait here with their ticks, because only Close learns how far this client had
    /// confirmed. Later ones are left out there.
    /// </summary>
    readonly List<(int Tick, string What, int Amount)> heard = [];
    EntityHandle me;
    Game? witness;

    public int Wrong { get; private set; }
    public int Twice { get; private set; }
    public string Report { get; private set; } = "";

    public ToldCounts()
    {
        Tell<EventKilled>();
        Tell<EventLastStandStarted>();
        Tell<EventContainerSpawned>();
        Tell<EventScoreReach>();
        Tell<EventScorePerkReach>();
        Tell<EventPlayerCommittedExtraction>();
    }

    /// Called in each frame. The other machine becomes the witness as soon as its raid runs.
    public void Listen(Trial trial)
    {
        if (Q.Me is { IsNone: false } character && Q.IsPlaying) me = character;
        if (witness != null || trial.Peers.Count == 0 || trial.Peers[0].Session.Game is not { } game) return;
        witness = game;
        game.Context.Events.Proven = Hear;
    }

    /// Compares the counts after a raid. `lastTick`: the last one that this client had confirmed.
    public void Close(int lastTick)
    {
        foreach (var (tick, what, amount) in heard)
            if (tick <= lastTick) happened[what] = happened.GetValueOrDefault(what) + amount;
        var own = PlayerStatisticsManager.Instance!.LocalPlayersCurrentRaidStatistics;
        (told["own kills"], told["damage dealt"], told["damage suffered"]) = (own.Kills, own.DamageDealt, own.DamageSuffered);
        List<string> faults = [];
        foreach (var what in told.Keys.Union(happened.Keys))
        {
            var (here, there) = (told.GetValueOrDefault(what), happened.GetValueOrDefault(what));
            if (here == there) continue;
            faults.Add($"{what}: {here} instead of {there}");
            // Three EventKilled here against two there add 1 to Twice. Two against three add 1 to
            // Wrong, as does a wrong damage figure, however large the difference is.
            if (what.StartsWith("Event", StringComparison.Ordinal) && here > there) Twice += here - there;
            else Wrong++;
        }
        Report = faults.Count > 0 ? string.Join(", ", faults) : $"{happened.Values.Sum()} things counted alike";
        told.Clear();
        happened.Clear();
        heard.Clear();
        (witness, me) = (null, EntityHandle.None);
    }

    void Tell<T>() where T : class =>
        SimulationEvents.SubscribeTrue<T>(this, _ => told[typeof(T).Name] = told.GetValueOrDefault(typeof(T).Name) + 1);

    void Hear(EventBase raised)
    {
        switch (raised)
        {
            case EventDamaged { damageInfo: var hit }:
                // Damage that the player does to himself counts as suffered only, since the target
                // is tested first.
                if (hit.Target == me) Add("damage suffered", hit.Value);
                else if (hit.Source == me) Add("damage dealt", hit.Value);
                break;
            case EventKilled killed:
                Add(nameof(EventKilled), 1);

                // Only targets that fight back count as kills. Pots and barrels just break.
                if (killed.killer == me && killed.character != me && witness!.Verified.Has<TargetProvider>(killed.character)) Add("own kills", 1);
                break;
            // These types and EventKilled have to match the subscriptions in the constructor, or
            // one side would count what the other doesn't.
            case EventLastStandStarted or EventContainerSpawned or EventScoreReach or EventScorePerkReach or EventPlayerCommittedExtraction:
                Add(raised.GetType().Name, 1);
                break;
        }

        void Add(string what, int amount) => heard.Add((raised.Tick, what, amount));
    }
}
