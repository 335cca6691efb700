/*
 * Builds a frame from a drawing, with the map's mesh, one shared agent config and a
 * NavigationSystem to move the agents. Tests add agents and bodies, give targets with Send and let
 * time pass with Step; they read and change agents through the references that PathOf and PlaceOf
 * return. Dispose ends the frame, so tests hold a Walkers with using.
 */
namespace Draskel.Lockstep.Tests;

/// <summary>Agents on a drawn map, 4 units a second fast.</summary>
internal sealed class Walkers : IDisposable
{
    private readonly NavAgentConfig _config = new() { Name = "walker", Speed = 4, Radius = Fixed.Ratio(4, 10) };
    private readonly TestFrame _test;

    public Walkers(string drawing)
    {
        Map = new TextMap(drawing);
        var assets = new AssetDatabase();
        assets.Add(Map.Mesh);
        assets.Add(_config);
        // A system that throws doesn't end the tick but only gets logged, so a logged line has to
        // fail the test.
        _test = new TestFrame(new SmallGame(), new SmallConfig(), assets, [new NavigationSystem()], log: (_, line) => Assert.Fail(line));
    }

    public TextMap Map { get; }
    public Frame Frame => _test.Frame;

    public EntityHandle Add(FixedVector3 place)
    {
        var entity = Frame.Create();
        Frame.Set(entity, new Transform3D { Position = place });
        Frame.Set(entity, new NavMeshPathfinder { Config = _config.Id });
        Frame.Set(entity, new NavMeshSteeringAgent());
        return entity;
    }

    /// <summary>Adds a round body that stands in the agents' way, with a radius of half a unit.</summary>
    public EntityHandle AddBody(FixedVector3 place, int layer)
    {
        var entity = Frame.Create();
        Frame.Set(entity, new Transform3D { Position = place });
        Frame.Set(entity, new PhysicsCollider3D { Layer = layer, Shape = new Shape3D { Radius = Fixed.Half } });
        return entity;
    }

    public void Send(EntityHandle entity, FixedVector3 target) => PathOf(entity).SetTarget(Frame, entity, target, Map.Mesh.Id);

    public void Step(int ticks = 1) => _test.Step(ticks);

    public ref NavMeshPathfinder PathOf(EntityHandle entity) => ref Frame.Ref<NavMeshPathfinder>(entity);

    /// <summary>
    /// Returned by reference, so that an assignment moves the agent at once, past the navigation.
    /// </summary>
    public ref FixedVector3 PlaceOf(EntityHandle entity) => ref Frame.Ref<Transform3D>(entity).Position;

    public FixedVector2 VelocityOf(EntityHandle entity) => Frame.Ref<NavMeshSteeringAgent>(entity).Velocity;

    public void Dispose() => _test.Dispose();
}
