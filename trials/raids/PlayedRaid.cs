/*
 * Plays one raid without a window and gathers what happened in it and what the simulation cost.
 * Play starts a session whose client hands every event to a callback, which feeds Count, the
 * outcome tracker and the diary. Between steps, Play looks at the frame itself to follow agents
 * and the weapons being carried. After the loop it reads the remaining numbers from the last
 * frame, and only then shuts the session down and releases its frames.
 */
using System.Diagnostics;
using System.Text.Json.Serialization;
using Draskel.Accounts;
using Draskel.Generation;
using Draskel.Trials.Agents;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Raids;

/// <summary>How a raid went, and what its simulation cost.</summary>
public sealed record PlayedRaid
{
    public const int LongestMinutes = 15;

    private readonly HashSet<EntityHandle> _opened = [];

    public required string Mode { get; init; }
    public required int Seed { get; init; }
    /// <summary>
    /// IsOver rewrites this once the raid has started, and Play sets "broken off". A raid stopped
    /// by its limit of ticks therefore ends as "still playing", or as "never started" if it didn't
    /// get that far.
    /// </summary>
    public string End { get; set; } = "never started";

    /// <summary>Whether the program stopped the raid before it ended by itself or ran out of time.</summary>
    [JsonIgnore] public bool IsBrokenOff => End == "broken off";

    public double Seconds { get; set; }
    public int Teams { get; set; }

    /// <summary>Teams whose score opened their way out.</summary>
    public int TeamsWithExit => WaysOutOpenedAfter.Count;

    /// <summary>After how many seconds each way out opened. Teams that never opened theirs are missing.</summary>
    public List<int> WaysOutOpenedAfter { get; } = [];
    public int Characters { get; set; }
    public int Extracted { get; set; }
    public int Dead { get; set; }
    public int Downed { get; set; }
    public int Revived { get; set; }
    public int Enemies { get; set; }

    /// <summary>Enemies killed, of each kind.</summary>
    public SortedDictionary<string, int> Kills { get; } = [];

    public int Killed => Kills.Values.Sum();

    public Casualties Casualties { get; } = new();

    /// <summary>How many different boxes were opened.</summary>
    public int BoxesOpened => _opened.Count;
    /// <summary>
    /// Counts every such event, whereas BoxesOpened counts different boxes.
    /// </summary>
    public int BoxesEmptied { get; set; }

    /// <summary>What lay in boxes when they were opened.</summary>
    public SortedDictionary<string, int> Loot { get; } = [];

    /// <summary>Agents that were stuck somewhere.</summary>
    public IReadOnlyList<string> Complaints { get; set; } = [];

    /// <summary>How many characters left the raid without an item that they had found there. Coins don't count.</summary>
    public int LeftWithNothing => Outcomes.Count(outcome => outcome is { IsOut: true, HasFinds: false });

    /// <summary>How many items characters had in their backpacks when they left, by rarity. Coins are counted as gold.</summary>
    public IDictionary<Rarity, int> CarriedOut { get; } = Enum.GetValues<Rarity>().ToDictionary(rarity => rarity, _ => 0);
    /// <summary>
    /// The gold of the characters that left, plus the coins in their backpacks.
    /// </summary>
    public int GoldCarriedOut { get; set; }

    /// <summary>What became of each character.</summary>
    [JsonIgnore] public IReadOnlyList<Outcome> Outcomes { get; set; } = [];
    public int Ticks { get; set; }

    /// <summary>How many ticks the simulation ran in a second of its own computing time.</summary>
    public int TicksPerSecond { get; set; }

    /// <summary>How many bytes the median tick allocates. Ticks with commands allocate more, since commands are new objects.</summary>
    public long AllocatedBytesPerTick { get; set; }
    /// <summary>
    /// The simulation has 60 ticks to a second, so 12000 ticks per second are 200 times real time.
    /// </summary>
    public double TimesRealTime { get; set; }
    public int FrameBytes { get; set; }
    public string Checksum { get; set; } = "";

    /// <summary>
    /// Runs until the raid is over, the limit is reached or the token is cancelled. At 60 ticks a
    /// second a minute has 3600 ticks, so 15 minutes allow 54000. The limit must be above zero,
    /// because the median below needs at least one step.
    /// </summary>
    public static PlayedRaid Play(
        AssetDatabase assets, PlayData mode, int seed, int bots, int minutes, ITickRecorder? recorder, Action<string>? diary = null,
        CancellationToken end = default)
    {
        var played = new PlayedRaid { Mode = mode.RaidId, Seed = seed };
        var watch = new AgentWatch();
        var outcomes = new OutcomeTracker(mode, assets.All.OfType<LevelData>().Single());
        // The callback captures this variable, not its value, so it sees the frame that is
        // assigned after Start returns. No event that needs the frame may be raised before that.
        Frame frame = null!;
        var session = Start(assets, mode, seed, bots, raised =>
        {
            played.Count(frame, raised);
            outcomes.Record(frame, raised);
            if (diary != null && RaidDiary.Describe(frame, raised) is { } line) diary(line);
        }, recorder);
        var stepping = TimeSpan.Zero;
        var garbage = new List<long>();
        // Fetched once: the loop relies on this same object showing the new state after each step.
        frame = session.Game!.Verified;
        // Cancelling takes effect only while the raid is playing; before that, the loop runs on
        // until play begins.
        while (frame.Number < minutes * 3600 && !played.IsOver(frame) && (!frame.Global.Playing || !end.IsCancellationRequested))
        {
            // The end is checked once per 60 ticks, so a raid can run on for up to a second of its
            // own time after it is over.
            for (var tick = 0; tick < 60; tick += AgentWatch.TicksBetweenLooks)
            {
                var start = Stopwatch.GetTimestamp();
                var bytes = GC.GetAllocatedBytesForCurrentThread();
                session.Step(AgentWatch.TicksBetweenLooks);
                // Only the step lies between the two readings, so the looks below add nothing to
                // the bytes or to the time.
                garbage.Add(GC.GetAllocatedBytesForCurrentThread() - bytes);
                stepping += Stopwatch.GetElapsedTime(start);
                watch.Look(frame);
                played.Casualties.Look(frame, AgentWatch.TicksBetweenLooks / 60.0);
            }
        }

        // IsOver also refreshes End and the numbers of characters. When the limit ends the loop,
        // its condition stops before calling IsOver, so without this call they would date from
        // before the last second of play.
        if (!played.IsOver(frame) && frame.Number < minutes * 3600) played.End = "broken off";
        garbage.Sort();
        played.Ticks = frame.Number;
        played.TicksPerSecond = (int)(frame.Number / stepping.TotalSeconds);
        // Each entry covers a whole step of several ticks, hence the division. The median keeps a
        // few costly steps from raising the result.
        played.AllocatedBytesPerTick = garbage[garbage.Count / 2] / AgentWatch.TicksBetweenLooks;
        played.TimesRealTime = Math.Round(played.TicksPerSecond / 60.0, 1);
        played.Seconds = frame.Global.TimeSpentInRaid.ToInt();
        played.FrameBytes = frame.UsedBytes;
        played.CountLoot(frame);
        played.Checksum = frame.Checksum().ToString("x16");
        played.Complaints = watch.Complaints;
        // ToOutcomes is lazy; the spread runs it here, while the frame can still be read.
        played.Outcomes = [.. outcomes.ToOutcomes(frame)];
        played.Teams = frame.Count<Extraction>();
        session.Shutdown();
        session.ReleaseFrames();
        return played;
    }

    /// <summary>
    /// The same seed goes into the configuration and the generator's random numbers. The assets
    /// must hold exactly one ItemDatabase and one BalancingSettings, or Single throws.
    /// </summary>
    public static LocalSession Start(
        AssetDatabase assets, PlayData mode, int seed, int bots, Action<EventBase>? seen = null, ITickRecorder? recorder = null)
    {
        var items = assets.All.OfType<ItemDatabase>().Single();
        var balancing = assets.All.OfType<BalancingSettings>().Single();
        return new LocalSession(new SessionArguments
        {
            Definition = new DraskelGame(), Config = HeadlessRaidClient.Configure(mode, assets, seed, bots), Assets = assets, Recorder = recorder,
            Callbacks = new HeadlessRaidClient(mode, new RaidGenerator(assets, items, balancing, new ClientRandom(seed))) { Seen = seen },
        });
    }

    /// <summary>
    /// Besides answering, sets End and counts the characters anew, starting from zero so that
    /// repeated calls don't add up. With four characters, three extracted and one dead make 3 + 1 =
    /// 4: "all gone".
    /// </summary>
    private bool IsOver(Frame frame)
    {
        // Not playing means "not yet" while there is no start frame, and "time is up" once there
        // is one.
        if (!frame.Global.Playing && frame.Global.GameStartFrame == 0) return false;
        Characters = 0;
        Extracted = 0;
        Dead = 0;
        foreach (var entity in frame.Each<PlayerCharacter, PlayerLink, Health>())
        {
            Characters++;
            if (frame.Ref<PlayerCharacter>(entity).Extracted) Extracted++;
            else if (frame.Ref<Health>(entity).IsDead) Dead++;
        }

        End = !frame.Global.Playing ? "time is up" : Extracted + Dead == Characters ? "all gone" : "still playing";
        return End != "still playing";
    }

    /// <summary>
    /// Adds to the totals, so it may run only once per raid. Items that characters brought along
    /// count too, unlike in Outcome. A character with 50 gold and a stack of 30 coins adds 80 gold.
    /// </summary>
    private void CountLoot(Frame frame)
    {
        foreach (var entity in frame.Each<PlayerCharacter, PlayerLink, Inventory>())
        {
            if (!frame.Ref<PlayerCharacter>(entity).Extracted) continue;
            GoldCarriedOut += frame.Ref<PlayerLink>(entity).Gold;
            foreach (ref var item in frame.Heap.List(frame.Ref<Inventory>(entity).InventoryItems))
            {
                if (item.Config.Find(frame) is not { } config) continue;
                if (config is CoinConfig) GoldCarriedOut += item.StackSize;
                else CarriedOut[config.Rarity] += item.StackSize;
            }
        }
    }

    private void Count(Frame frame, EventBase raised)
    {
        Casualties.Record(frame, raised);
        switch (raised)
        {
            case EventEnemyKilled killed:
                var kind = AgentWatch.KindOf(frame, killed.Entity);
                Kills[kind] = Kills.GetValueOrDefault(kind) + 1;
                break;
            case EventEnemySpawned: Enemies++; break;
            // TeamsWithExit is the length of this list, so it relies on each way out entering this
            // state once.
            case EventExtractionChangedState { State: ExtractionState.Waiting }:
                WaysOutOpenedAfter.Add(frame.Global.TimeSpentInRaid.ToInt());
                break;
            // The guard lets only the first opening through, so what stays in a box isn't counted
            // again when somebody reopens it.
            case EventContainerOpened opened when _opened.Add(opened.Container):
                foreach (ref var item in frame.Heap.List(frame.Ref<Inventory>(opened.Container).InventoryItems))
                {
                    if (item.Config.Find(frame) is { } config) Loot[config.Name] = Loot.GetValueOrDefault(config.Name) + item.StackSize;
                }

                break;
            case EventContainerEmpty: BoxesEmptied++; break;
            case EventLastStandStarted: Downed++; break;
            case EventRecoverAlly: Revived++; break;
        }
    }
}
