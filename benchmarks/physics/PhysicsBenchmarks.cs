using BenchmarkDotNet.Attributes;
using Draskel.Lockstep;

namespace Draskel.Benchmarks;

/// <summary>The whole physics step, and single queries among 500 parts of a map and 300 bodies that all moved in the same tick.</summary>
[MemoryDiagnoser]
public class PhysicsBenchmarks
{
    private const int Queries = 10_000;
    private const int TriggerCount = 60;

    private readonly MeasuredCodeSystem _walking = new();
    private readonly MeasuredCodeSystem _asking = new();
    private PhysicsScene _scene = null!;
    private PhysicsScene _withTriggers = null!;
    private (FixedVector3 Start, FixedVector3 End)[] _shots = [];

    [GlobalSetup]
    public void Prepare()
    {
        _walking.Action = Walk;
        _scene = new PhysicsScene(_walking, _asking);
        _shots = [.. Enumerable.Range(0, Queries).Select(_ => _scene.RandomShot())];

        _withTriggers = new PhysicsScene(_walking, new PhysicsSystem());
        for (var i = 0; i < TriggerCount; i++)
        {
            var trigger = _withTriggers.Test.Frame.Create();
            _withTriggers.Test.Frame.Set(trigger, new Transform3D { Position = _withTriggers.RandomPoint(0) });
            var shape = new Shape3D { Type = ColliderShape.Sphere, Radius = 2 };
            _withTriggers.Test.Frame.Set(trigger, new PhysicsCollider3D { Layer = Layers.Triggers, IsTrigger = true, Shape = shape });
        }
    }

    [Benchmark(OperationsPerInvoke = Queries)]
    public void LineCast() => Ask(static (physics, start, end) => physics.LineCast(start, end, LayerMask.All, QueryOptions.Solid, out _));

    [Benchmark(OperationsPerInvoke = Queries)]
    public void LineOfSight() => Ask(static (physics, start, end) => physics.LineCast(start, end, Layers.Sight, QueryOptions.All, out _));

    [Benchmark(OperationsPerInvoke = Queries)]
    public void SphereCastAll() => Ask(static (physics, start, end) =>
        physics.SphereCastAll(start, Fixed.Ratio(1, 5), end - start, 25, Layers.PlayerHits, QueryOptions.Entities));

    [Benchmark(OperationsPerInvoke = Queries)]
    public void OverlapSphere() => Ask(static (physics, start, _) => physics.OverlapSphere(start, 3, LayerMask.All, QueryOptions.Solid));

    /// <summary>One physics step with 300 walking bodies and 60 triggers.</summary>
    [Benchmark]
    public void PhysicsStep() => _withTriggers.Test.Step();

    private void Ask(Action<Physics, FixedVector3, FixedVector3> query)
    {
        _asking.Action = frame =>
        {
            foreach (var (start, end) in _shots) query(frame.Physics, start, end);
        };
        _scene.Test.Step();
    }

    private static void Walk(Frame frame)
    {
        var step = Fixed.Ratio(frame.Number % 64 < 32 ? 5 : -5, 100);
        foreach (var entity in frame.Each<PhysicsCollider3D>()) frame.Ref<Transform3D>(entity).Position.X += step;
    }
}
