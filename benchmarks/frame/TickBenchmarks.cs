using BenchmarkDotNet.Attributes;
using Draskel.Headless.Raids;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Benchmarks;

/// One tick of the game with all its systems.
[MemoryDiagnoser]
public class TickBenchmarks
{
    private readonly TestFrame _empty = new(new DraskelGame(), new RuntimeConfig());
    private readonly TestFrame _crowd = new(new CrowdGame(), new RuntimeConfig { MaxBots = 7 });

    [Benchmark]
    public void NobodyThere() => _empty.Step();

    [Benchmark]
    public void Crowd() => _crowd.Step();
}
