/*
 * Sets up a simulation for physics tests: a frame whose map holds the given static colliders and
 * which is stepped with the given systems. A test places entities with Add, moves time on with
 * Step and puts its questions to Physics. Whoever creates a scene must dispose it, since the frame
 * beneath is held until then.
 */
namespace Draskel.Lockstep.Tests;

/// <summary>A frame with a map of static colliders and bodies to put beside them.</summary>
internal sealed class Scene : IDisposable
{
    private readonly TestFrame _test;

    public Scene(StaticCollider[]? statics = null, params SystemBase[] systems)
    {
        var assets = new AssetDatabase();
        assets.Add(new MapAsset { Name = "scene", StaticColliders = statics ?? [] });
        // The config chooses "scene", so this second map with equal walls lies in the database
        // without being the one in play.
        assets.Add(new MapAsset { Name = "elsewhere", StaticColliders = statics ?? [] });
        _test = new TestFrame(new SmallGame(), new SmallConfig { Map = AssetGuid.Of("scene") }, assets, systems);
    }

    public Frame Frame => _test.Frame;
    public Physics Physics => _test.Frame.Physics;

    public EntityHandle Add(
        Shape3D shape, FixedVector3 position, int layer = Layers.Enemies, bool isTrigger = false, FixedQuaternion? rotation = null)
    {
        var entity = Frame.Create();
        Frame.Set(entity, new Transform3D { Position = position, Rotation = rotation ?? FixedQuaternion.Identity });
        Frame.Set(entity, new PhysicsCollider3D { Layer = layer, IsTrigger = isTrigger, Shape = shape });
        return entity;
    }

    public void Step(int ticks = 1) => _test.Step(ticks);

    public void Dispose() => _test.Dispose();

    public static Shape3D Sphere(Fixed radius) => new() { Type = ColliderShape.Sphere, Radius = radius };
    public static Shape3D Box(Fixed x, Fixed y, Fixed z) => new() { Type = ColliderShape.Box, Extents = new(x, y, z) };
    /// <summary>
    /// Height includes the round ends: radius 0.5 and height 2 leave a straight part of 2 - 2 * 0.5
    /// = 1, which is how SlowShape reckons too.
    /// </summary>
    public static Shape3D Capsule(Fixed radius, Fixed height) => new() { Type = ColliderShape.Capsule, Radius = radius, Height = height };
    public static StaticCollider Wall(FixedVector3 position, FixedVector3 extents, int layer = Layers.Walls) =>
        new() { Position = position, Extents = extents, Layer = layer };
}
