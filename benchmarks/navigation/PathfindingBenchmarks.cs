using BenchmarkDotNet.Attributes;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Benchmarks;

/// <summary>Finds paths between random places of the desert, outdoors.</summary>
[MemoryDiagnoser]
public class PathfindingBenchmarks
{
    private const int Ways = 1000;

    private readonly List<FixedVector3> _way = new(64);
    private readonly (FixedVector3 From, FixedVector3 To)[] _ends = new (FixedVector3, FixedVector3)[Ways];
    private NavMesh _mesh = null!;

    [GlobalSetup]
    public void Prepare()
    {
        var random = new RandomGenerator(1);
        _mesh = GameContent.Read(GameContent.Folder, new DraskelGame()).Assets.Find<MapAsset>("desert")!.FindNavMesh("Navmesh")!;
        for (var i = 0; i < Ways; i++)
            _ends[i] = (_mesh.RandomPoint(default, 80, ref random, NavMesh.NoRegion),
                _mesh.RandomPoint(default, 80, ref random, NavMesh.NoRegion));
    }

    [Benchmark(OperationsPerInvoke = Ways)]
    public int FindWay()
    {
        var corners = 0;
        foreach (var (from, to) in _ends)
        {
            _way.Clear();
            _mesh.TryFindWay(from, to, _way);
            corners += _way.Count;
        }

        return corners;
    }

    [Benchmark(OperationsPerInvoke = Ways)]
    public int AskForGround()
    {
        var found = 0;
        foreach (var (from, _) in _ends) found += _mesh.Contains(from) ? 1 : 0;
        return found;
    }
}
