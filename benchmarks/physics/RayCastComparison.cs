using BenchmarkDotNet.Attributes;
using Draskel.Lockstep;
using Jitter2;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Draskel.Benchmarks;

/// Ray casts through the same boxes and spheres: ours, which are exact on every machine, and those of a well-known engine in
/// floating point.
public class RayCastComparison
{
    private const int Rays = 10_000;

    private readonly Turn _asking = new();
    private PhysicsScene _scene = null!;
    private (FixedVector3 Start, FixedVector3 End)[] _shots = [];
    private (JVector Start, JVector Way)[] _rays = [];
    private World _world = null!;

    [GlobalSetup]
    public void Prepare()
    {
        _scene = new PhysicsScene(_asking);
        _shots = [.. Enumerable.Range(0, Rays).Select(_ => _scene.RandomShot())];
        _rays = [.. _shots.Select(shot => (Convert(shot.Start), Convert(shot.End - shot.Start)))];
        _world = new World();
        foreach (var part in _scene.Statics)
        {
            var turn = part.Rotation;
            var body = Add(part.Type, part.Extents, part.Radius, part.Position, MotionType.Static);
            body.Orientation = new JQuaternion(Convert(turn.X), Convert(turn.Y), Convert(turn.Z), Convert(turn.W));
        }

        foreach (var entity in _scene.Bodies)
        {
            var position = _scene.Test.Frame.Ref<Transform3D>(entity).Position + PhysicsScene.BodyShape.Offset;
            Add(PhysicsScene.BodyShape.Type, default, PhysicsScene.BodyShape.Radius, position, MotionType.Kinematic);
        }

        _world.Step(1 / 60f, multiThread: false);
        Console.WriteLine($"Hits among {Rays} rays: Draskel {Draskel()}, Jitter2 {Jitter2()}");
    }

    [Benchmark(Baseline = true, OperationsPerInvoke = Rays)]
    public int Jitter2()
    {
        var hits = 0;
        foreach (var (start, way) in _rays)
        {
            if (_world.DynamicTree.RayCast(start, way, 1, null, null, out _, out _, out _)) hits++;
        }

        return hits;
    }

    [Benchmark(OperationsPerInvoke = Rays)]
    public int Draskel()
    {
        var hits = 0;
        _asking.Action = frame =>
        {
            foreach (var (start, end) in _shots)
            {
                if (frame.Physics.LineCast(start, end, LayerMask.All, QueryOptions.Solid, out _)) hits++;
            }
        };
        _scene.Test.Step();
        return hits;
    }

    private RigidBody Add(ColliderShape type, FixedVector3 extents, Fixed radius, FixedVector3 position, MotionType motion)
    {
        var body = _world.CreateRigidBody();
        body.AddShape(type == ColliderShape.Box ? new BoxShape(Convert(extents * 2)) : new SphereShape(Convert(radius)));
        body.Position = Convert(position);
        body.MotionType = motion;
        return body;
    }

    private static float Convert(Fixed value) => value.Raw / 65536f;
    private static JVector Convert(FixedVector3 vector) => new(Convert(vector.X), Convert(vector.Y), Convert(vector.Z));
}
