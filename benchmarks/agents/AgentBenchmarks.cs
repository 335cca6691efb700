using BenchmarkDotNet.Attributes;
using Draskel.Trials.Agents;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Benchmarks;

/// <summary>One tick of a hundred enemies that hunt a player, and one of a hundred sleeping enemies. <c>nobody</c>: what the tick costs without
/// enemies.</summary>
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
        for (var tick = 0; tick < 600; tick++) Tick();
    }

    [Benchmark]
    public void Tick()
    {
        // Resets the raid's time and the player's position before each tick, since a benchmark runs for longer than any raid. Otherwise, all enemies would fall
        // asleep once the time is up or the player has strayed too far away.
        _hunt.Frame.Global.RaidTimer = 600;
        _hunt.Frame.Place(_hunt.Squad[0], new FixedVector3(2, 0, Who == "asleep" ? -200 : 14), FixedQuaternion.Identity);
        _hunt.Step(isEndless: true);
    }

    [GlobalCleanup]
    public void CheckWhoIsAwake()
    {
        var awake = _hunt.Enemies.Count(_hunt.Frame.Has<HFSMAgent>);
        if (awake != (Who == "asleep" ? 0 : _hunt.Enemies.Count)) throw new InvalidOperationException($"{awake} were awake at the end.");
    }
}
