using BenchmarkDotNet.Attributes;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Benchmarks;

/// <summary>One tick of a fight with all systems and events: walls, a crowd, and <c>Projectiles</c> and <c>Areas</c> that hurt it.</summary>
[MemoryDiagnoser]
public class CombatBenchmarks
{
    private const int Size = 60;
    private const int Bodies = 40;

    private readonly Battlefield _field = new();
    private LocalSession _session = null!;

    [Params(0, 200)]
    public int Projectiles { get; set; }

    [Params(0, 30)]
    public int Areas { get; set; }

    [GlobalSetup]
    public void Prepare()
    {
        var assets = new AssetDatabase(GameContent.Read(GameContent.Folder, new DraskelGame()).Assets);
        assets.Add(_field.Map);
        _field.Projectiles = Projectiles;
        _field.Areas = Areas;
        _session = new LocalSession(new SessionArguments
        {
            Definition = new DraskelGame(), Config = new RuntimeConfig { Map = _field.Map.Id, IsLobby = true }, Assets = assets,
            Callbacks = _field,
        });

        // Runs the fight for a while before it is measured, until its lists no longer grow.
        _session.Step(2000);
    }

    [Benchmark]
    public void Tick() => _session.Step();

    /// <summary>Keeps the fight going: replaces bodies, damage areas and projectiles that are gone.</summary>
    private sealed class Battlefield : ISessionCallbacks
    {
        private static readonly AssetGuid Bullet = AssetGuid.Of("bullet");
        private static readonly AssetGuid Fire = AssetGuid.Of("fire");
        private RandomGenerator _random = new(1);

        public Battlefield()
        {
            var walls = new StaticCollider[100];
            for (var i = 0; i < walls.Length; i++)
                walls[i] = new StaticCollider
                {
                    Type = ColliderShape.Box, Position = Place(1), Extents = new(2, 2, Fixed.Half), Layer = Layers.Walls,
                };
            Map = new MapAsset { Name = "battlefield", StaticColliders = walls };
        }

        public MapAsset Map { get; }
        public int Projectiles { get; set; }
        public int Areas { get; set; }

        public PlayerInput PollInput(Game game, int slot) => default;

        public void OnSimulated(Game game)
        {
            var frame = game.Verified;
            while (frame.Count<Health>() < Bodies) SpawnBody(frame);
            while (frame.Count<DamageArea>() < Areas) frame.SpawnAt(Fire, Place(0), 0);
            while (frame.Count<Projectile>() < Projectiles) SpawnBullet(frame);
        }

        private void SpawnBody(Frame frame)
        {
            var body = frame.Create();
            frame.Set(body, new Transform3D { Position = Place(0) });
            var shape = new Shape3D { Type = ColliderShape.Capsule, Radius = Fixed.Half, Height = 2, Offset = FixedVector3.Up };
            frame.Set(body, new PhysicsCollider3D { Layer = Layers.Enemies, Shape = shape });
            frame.Set(body, new Health { MaxValue = 1_000_000_000 });
            frame.Set(body, default(DamageOverTime));
        }

        private void SpawnBullet(Frame frame)
        {
            var bullet = frame.SpawnAt(Bullet, Place(1), _random.Next((Fixed)0, 360));
            ref var shot = ref frame.Ref<Projectile>(bullet);
            shot.Damage = 1;
            shot.MaxTraveledDistance = 15;
            shot.TargetsCollisionRadius = Fixed.Ratio(2, 10);
            shot.TargetsLayerMask = Layers.PlayerHits | Layers.Sight;
        }

        private FixedVector3 Place(Fixed height) => new(_random.Next((Fixed)0, Size), height, _random.Next((Fixed)0, Size));
    }
}
