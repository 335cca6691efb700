using BenchmarkDotNet.Attributes;
using Draskel.Headless.Agents;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Benchmarks;

/// One tick of a hundred enemies who hunt a player, and of as many who sleep. `nobody` is what the tick costs without them.
public class AgentBenchmarks
{
    private Hunt _hunt = null!;

    [Params("nobody", "enemy_fodder", "enemy_pistol", "asleep")]
    public string Who { get; set; } = "";

    [GlobalSetup]
    public void Meet()
    {
        var content = GameContent.Read(GameContent.Folder, new DraskelGame()).Assets;
        var kind = AssetGuid.Of(Who.StartsWith("enemy", StringComparison.Ordinal) ? Who : "enemy_fodder");
        _hunt = new Hunt(content, kind, Who == "nobody" ? 0 : 100, bots: 0, content.Find<WeaponConfig>("rifle")!, seed: 1);
        if (Who == "asleep") _hunt.Frame.Place(_hunt.Squad[0], new FixedVector3(0, 0, -200), FixedQuaternion.Identity);
        for (var tick = 0; tick < 600; tick++) _hunt.Step(isEndless: true);
    }

    [Benchmark]
    public void Tick() => _hunt.Step(isEndless: true);
}
