using BenchmarkDotNet.Attributes;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Benchmarks;

/// <summary>One tick of agents that roam the desert without a pause, among the crates of a raid.</summary>
[MemoryDiagnoser]
public class CrowdBenchmarks
{
    private TestFrame _test = null!;

    [Params(100, 300)]
    public int Agents { get; set; }

    [GlobalSetup]
    public void Prepare()
    {
        var map = GameContent.Read(GameContent.Folder, new DraskelGame()).Assets.Find<MapDefinition>("desert")!;
        var mesh = map.FindNavMesh("Navmesh")!;
        var config = new NavAgentConfig { Name = "agent", Speed = 4, Radius = Fixed.Ratio(4, 10) };
        _test = EmptyGame.Frame(new MapAsset { Name = "benchmark" }, new NavigationSystem(), new Roaming(mesh));
        var frame = _test.Frame;
        frame.Context.Assets.Add(mesh);
        frame.Context.Assets.Add(config);
        foreach (var loot in map.Loot)
        {
            var crate = frame.Create();
            frame.Set(crate, new Transform3D { Position = new(loot.X, 0, loot.Z) });
            frame.Set(crate, new PhysicsCollider3D { Layer = Layers.Props, Shape = new Shape3D { Radius = Fixed.Half } });
        }

        for (var i = 0; i < Agents; i++)
        {
            var agent = frame.Create();
            frame.Set(agent, new Transform3D { Position = mesh.RandomPoint(default, 80, ref frame.RNG, NavMesh.NoRegion) });
            frame.Set(agent, new NavMeshPathfinder { Config = config.Id });
            frame.Set(agent, new NavMeshSteeringAgent());
        }

        _test.Step(600);
    }

    [Benchmark]
    public void Tick() => _test.Step();

    /// <summary>Gives a new destination to each agent that has arrived, or that finds no room at its old one.</summary>
    private sealed class Roaming(NavMesh mesh) : EntitySystem<NavMeshPathfinder>
    {
        public override void Update(Frame frame, EntityHandle entity, ref NavMeshPathfinder path)
        {
            if (path.CornersLeft == 0 || path.HasNoRoom)
                path.SetTarget(frame, entity, mesh.RandomPoint(default, 80, ref frame.RNG, NavMesh.NoRegion), mesh.Id);
        }
    }
}
