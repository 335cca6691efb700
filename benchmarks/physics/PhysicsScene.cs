using Draskel.Lockstep;

namespace Draskel.Benchmarks;

/// <summary>A raid's worth of colliders on 160 x 160 units: 500 walls and rocks that stay, 300 bodies that walk.</summary>
internal sealed class PhysicsScene
{
    public const int Size = 160;
    public const int StaticCount = 500;
    public const int BodyCount = 300;

    private RandomGenerator _random = new(1);

    public PhysicsScene(params SystemBase[] systems)
    {
        var parts = new StaticCollider[StaticCount];
        for (var i = 0; i < StaticCount; i++)
        {
            var isBox = i % 4 != 0;
            parts[i] = new StaticCollider
            {
                Type = isBox ? ColliderShape.Box : ColliderShape.Sphere,
                Position = RandomPoint(1),
                Rotation = FixedQuaternion.Euler(0, _random.Next(0, 360), 0),
                Extents = isBox ? new(_random.Next(Fixed.Half, 3), 2, Fixed.Half) : default,
                Radius = isBox ? 0 : 1,
                Layer = Layers.Walls,
            };
        }

        Statics = parts;
        Test = EmptyGame.Frame(new MapAsset { Name = "benchmark", StaticColliders = parts }, systems);
        for (var i = 0; i < BodyCount; i++)
        {
            var entity = Test.Frame.Create();
            Test.Frame.Set(entity, new Transform3D { Position = RandomPoint(0), Rotation = FixedQuaternion.Identity });
            Test.Frame.Set(entity, new PhysicsCollider3D { Layer = Layers.Enemies, Shape = BodyShape });
            Bodies.Add(entity);
        }
    }

    public static Shape3D BodyShape => new()
    {
        Type = ColliderShape.Sphere, Radius = Fixed.Ratio(4, 10), Offset = new(0, 1, 0),
    };

    public TestFrame Test { get; }
    public StaticCollider[] Statics { get; }
    public List<EntityHandle> Bodies { get; } = [];

    public FixedVector3 RandomPoint(Fixed height) => new(_random.Next((Fixed)0, Size), height, _random.Next((Fixed)0, Size));

    /// <summary>The two ends of a shot of 25 units in a random direction.</summary>
    public (FixedVector3 Start, FixedVector3 End) RandomShot()
    {
        var start = RandomPoint(1);
        return (start, start + (FixedQuaternion.Euler(0, _random.Next(0, 360), 0) * new FixedVector3(0, 0, 25)));
    }
}
