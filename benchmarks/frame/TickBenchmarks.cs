using BenchmarkDotNet.Attributes;
using Draskel.Generation;
using Draskel.Trials.Raids;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Benchmarks;

/// <summary>One tick of a raid: eight bots and all that the generator puts into the desert, two minutes after the start.</summary>
[MemoryDiagnoser]
public class TickBenchmarks
{
    private readonly TestFrame _empty = new(new DraskelGame(), new RuntimeConfig());
    private LocalSession _raid = null!;

    [GlobalSetup]
    public void Play()
    {
        var assets = GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly).Assets;
        _raid = PlayedRaid.Start(assets, assets.Find<PlayData>("mode_desert")!, seed: 1, bots: 7);
        _raid.Step(2 * 60 * 60);
    }

    [Benchmark]
    public void NobodyThere() => _empty.Step();

    [Benchmark]
    public void Raid() => _raid.Step();
}
