/*
 * Checks that content drawn before a raid reaches the simulation whole, and that a recording can
 * bring it back. The first test draws a configuration for each mode for several players, runs it
 * in a `TestFrame`, and compares the loot in the frame with the commands decoded from that
 * configuration. The second records a `LocalSession` into memory and replays it from those bytes.
 */
using Draskel.Generation;
using Draskel.Trials.Raids;
using Draskel.Trials.Sync;
using Draskel.Trials.Sync.Raids;

namespace Draskel.Simulation.Tests;

/// <summary>Raids for several players, which every machine generates by itself.</summary>
public sealed class SharedRaidTests
{
    private static readonly AssetDatabase Content =
        GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly).Assets;

    /// <summary>
    /// Modes for one player are left out. The theory runs once for each identifier listed here.
    /// </summary>
    public static TheoryData<string> Modes =>
        [.. Content.All.OfType<PlayData>().Where(mode => mode.GetMaxPlayers() > 1).Select(mode => mode.RaidId)];

    [Theory, MemberData(nameof(Modes))]
    public void All_that_was_drawn_is_there_when_the_raid_begins(string mode)
    {
        // Seed 13 once drew a box that was too small for its items.
        foreach (var seed in (int[])[0, 1, 13])
        {
            var config = SharedRaid.Draw(new(mode, People: 2, IsAlone: true), seed, Content)!;
            var said = new List<string>();
            // Collects log lines above `Info`, so a complaint that the simulation only logs still
            // fails the test below.
            using var raid = new TestFrame(new DraskelGame(), config, Content, log: (level, line) =>
            {
                if (level > LogLevel.Info) said.Add(line);
            });
            // The two players join one after the other, with a tick for each.
            foreach (var slot in (int[])[0, 1])
                raid.With(slot, new RuntimePlayer { UserId = $"{slot}", CharacterPrototype = AssetGuid.Of("player") }).Step();
            // Runs one tick for each part of the content. The raid has to be ready by then.
            raid.Step(config.Content.Count);
            Assert.True(raid.Frame.Global.IsRaidReady);
            Assert.Empty(said);

            // Decodes the same parts that the raid was given, so what is expected comes from the
            // content itself and not from a second draw.
            Command[] drawn = [.. config.Content.Select(part => GameSchema.Commands.Decode(part)!)];
            var lootTable = raid.Frame.Heap.List(raid.Frame.Global.LootTable.Entries);
            Assert.Equal(drawn.OfType<SpawnMapCommand>().Single().LootTable.Count, lootTable.Count);
            var boxes = drawn.OfType<SpawnLootCommand>().SelectMany(static part => part.LootSpawnInfo)
                .Concat(drawn.OfType<SpawnSafeCommand>().Select(static part => part.SafeLootSpawnInfo));
            var found = new List<InventoryItem>();
            foreach (var box in raid.Frame.Each<Container, Inventory>())
                found.AddRange(raid.Frame.Heap.List(raid.Frame.Ref<Inventory>(box).InventoryItems).Span);
            // Both sides are sorted, because the frame may go through its boxes in another order
            // than the content. Duplicates still count.
            Assert.Equal(boxes.SelectMany(static box => box.Items).Select(Describe).Order(), found.Select(Describe).Order());
        }
    }

    /// <summary>A recording has to hold the raid's content, since a replay has no relay and generates nothing. This content may be longer than data that
    /// machines send each other (<c>PackedData.MaxBytes</c>).</summary>
    [Fact]
    public void A_recording_holds_the_raid_that_was_drawn()
    {
        var raid = new RaidForSeveral("resi", players: 1, bots: 2, hasNonsense: false);
        var file = new MemoryStream();
        // The recorder is disposed before the bytes are read, so whatever it writes at its end is
        // included.
        using (var recorder = new TickRecorder(file))
        {
            var session = new LocalSession(new()
            {
                Definition = raid.Definition, Config = raid.CreateConfig(seed: 1), Assets = raid.Assets, Recorder = recorder,
                Callbacks = new SeededInput(raid.CreatePlayer(seed: 1), seed: 1),
            });
            session.Step(120);
            Assert.True(session.Game!.Verified.Global.IsRaidReady);
            session.Shutdown();
            session.ReleaseFrames();
        }

        // `ToArray` also works on a closed stream, so it doesn't matter whether the recorder
        // closes the file.
        using var recording = new RecordingReader(new MemoryStream(file.ToArray()));
        var replay = ReplayResult.Run(recording, raid.Definition, raid.Assets);
        Assert.Empty(replay.Differences);
        // The replay must run as many ticks as the session stepped, since a recording that broke
        // off early could also show no differences.
        Assert.Equal(120, replay.Ticks);
    }

    /// <summary>
    /// Leaves out the item's own number and keeps the stack's size, so two stacks of 5 don't pass
    /// for one of 10.
    /// </summary>
    private static string Describe(InventoryItem item) => $"{item.Config.Id} {item.StackSize}";
}
