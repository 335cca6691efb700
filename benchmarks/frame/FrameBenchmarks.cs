using BenchmarkDotNet.Attributes;
using Draskel.Lockstep;

namespace Draskel.Benchmarks;

/// <summary>What it costs to save a frame for a rollback, to calculate its checksum, and to visit its entities.</summary>
public class FrameBenchmarks
{
    private const int Entities = 2500;

    private readonly TestFrame _raid = EmptyGame.Frame(new MapAsset { Name = "benchmark" });
    private readonly TestFrame _saved = EmptyGame.Frame(new MapAsset { Name = "benchmark" });
    private byte[] _from = [];
    private byte[] _to = [];

    [GlobalSetup]
    public void Fill()
    {
        var frame = _raid.Frame;
        for (var i = 0; i < Entities; i++)
        {
            var entity = frame.Create();
            frame.Set(entity, new Transform3D { Position = new FixedVector3(i, 0, 0) });
            frame.Set(entity, new MapEntityLink { Index = i });
        }

        // Makes the frame as large as that of a full raid.
        var list = frame.Heap.Allocate<long>();
        for (var i = 0; frame.UsedBytes < 1_500_000; i++) frame.Heap.List(list).Add(i);
        _from = frame.Bytes.ToArray();
        _to = frame.Bytes.ToArray();
    }

    [Benchmark(Baseline = true)]
    public void CopyPlainMemory() => _from.CopyTo(_to.AsSpan());

    [Benchmark]
    public void SaveFrame() => _saved.Frame.CopyFrom(_raid.Frame);

    [Benchmark]
    public ulong Checksum() => _raid.Frame.Checksum();

    /// <summary>Visits 10,000 entities: all 2,500 four times, with two components of each.</summary>
    [Benchmark]
    public Fixed VisitTenThousand()
    {
        var frame = _raid.Frame;
        var sum = Fixed.Zero;
        for (var pass = 0; pass < 4; pass++)
        {
            foreach (var entity in frame.Each<Transform3D, MapEntityLink>())
                sum += frame.Ref<Transform3D>(entity).Position.X * frame.Ref<MapEntityLink>(entity).Index;
        }

        return sum;
    }
}
