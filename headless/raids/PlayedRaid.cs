using System.Diagnostics;
using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Headless.Raids;

/// How a raid went, and what its simulation cost.
internal sealed record PlayedRaid
{
    private const int LongestRaid = 15 * 60 * 60;

    public required string Mode { get; init; }
    public required int Seed { get; init; }
    public string End { get; set; } = "never started";
    public double Seconds { get; set; }
    public int Kills { get; set; }
    public int Characters { get; set; }
    public int Extracted { get; set; }
    public int Dead { get; set; }
    public int Enemies { get; set; }
    public int Boxes { get; set; }

    /// What the extracted have in their backpacks.
    public IDictionary<Rarity, int> CarriedOut { get; } = Enum.GetValues<Rarity>().ToDictionary(rarity => rarity, _ => 0);
    public int GoldCarriedOut { get; set; }
    public double TimesRealTime { get; set; }
    public int FrameKilobytes { get; set; }
    public string Checksum { get; set; } = "";

    public static PlayedRaid Play(AssetDatabase assets, PlayData mode, int seed, int bots, ITickRecorder? recorder)
    {
        var played = new PlayedRaid { Mode = mode.id, Seed = seed };
        var session = Start(assets, mode, seed, bots, played.Count, recorder);
        var clock = Stopwatch.StartNew();
        var frame = session.Game!.Verified;
        while (frame.Number < LongestRaid && !played.IsOver(frame)) session.Step(60);
        played.TimesRealTime = Math.Round(frame.Number / 60.0 / clock.Elapsed.TotalSeconds, 1);
        played.Seconds = frame.Global.TimeSpentInRaid.ToInt();
        played.FrameKilobytes = frame.UsedBytes / 1024;
        played.CountLoot(frame);
        played.Checksum = frame.Checksum().ToString("x16");
        session.Shutdown();
        session.ReleaseFrames();
        return played;
    }

    public static LocalSession Start(AssetDatabase assets, PlayData mode, int seed, int bots, Action<EventBase>? seen = null, ITickRecorder? recorder = null)
    {
        var (items, balancing) = (assets.All.OfType<ItemDatabase>().Single(), assets.All.OfType<BalancingSettings>().Single());
        return new LocalSession(new SessionArguments
        {
            Game = new DraskelGame(), Config = RaidHost.Configure(mode, seed, bots), Assets = assets, Recorder = recorder,
            Callbacks = new RaidHost(mode, new RaidGenerator(assets, items, balancing, new ClientRandom(seed))) { Seen = seen },
        });
    }

    private bool IsOver(Frame frame)
    {
        if (!frame.Global.Playing && frame.Global.GameStartFrame == 0) return false;
        (Characters, Extracted, Dead) = (0, 0, 0);
        foreach (var entity in frame.Each<PlayerCharacter, PlayerLink, Health>())
        {
            Characters++;
            if (frame.Ref<PlayerCharacter>(entity).Extracted) Extracted++;
            else if (frame.Ref<Health>(entity).IsDead) Dead++;
        }

        End = !frame.Global.Playing ? "time is up" : Extracted + Dead == Characters ? "all gone" : "still playing";
        return End != "still playing";
    }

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

    private void Count(EventBase raised)
    {
        switch (raised)
        {
            case EventEnemyKilled: Kills++; break;
            case EventEnemySpawned: Enemies++; break;
            case EventContainerEmpty: Boxes++; break;
        }
    }
}
