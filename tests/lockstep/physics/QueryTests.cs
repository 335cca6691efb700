namespace Draskel.Lockstep.Tests;

public class QueryTests
{
    private static readonly FixedVector3 Eye = new(0, 1, 0);

    [Fact]
    public void Changes_of_the_same_tick_count_at_once()
    {
        using var scene = new Scene();
        var body = scene.Add(Scene.Sphere(Fixed.Half), new(0, 1, 5));
        scene.Step();
        ref var collider = ref scene.Frame.Ref<PhysicsCollider3D>(body);
        ref var transform = ref scene.Frame.Ref<Transform3D>(body);
        Assert.Equal("4.5", Ahead(scene));

        transform.Position.Z = 8;
        Assert.Equal("7.5", Ahead(scene));
        collider.Shape.Radius = 3;
        Assert.Equal("5", Ahead(scene));
        collider.Layer = Layers.Interface;
        Assert.Equal("nothing", Ahead(scene));
        collider.Layer = Layers.Players;
        scene.Add(Scene.Sphere(1), new(0, 1, 4));
        Assert.Equal("3", Ahead(scene));

        var before = scene.Frame.Bytes.ToArray();
        collider.Enabled = false;
        scene.Frame.Destroy(scene.Frame.EntityAt(body.Index + 1));
        Assert.Equal("nothing", Ahead(scene));
        scene.Frame.CopyFrom(before);
        Assert.Equal("3", Ahead(scene));
    }

    [Fact]
    public void A_line_passes_over_what_it_starts_in_but_a_sphere_touches_it_from_the_start()
    {
        using var scene = new Scene([Scene.Wall(new(0, 1, 3), new(1, 1, Fixed.Half))]);
        var shooter = scene.Add(Scene.Capsule(Fixed.Half, 2), Eye);
        Assert.Equal("2.5", Ahead(scene));
        var hits = scene.Physics.SphereCastAll(Eye, Fixed.Half, FixedVector3.Forward, 5, LayerMask.All, QueryOptions.Solid);
        Assert.Equal([(shooter, 0), (default, Fixed.Ratio(2, 5))], hits.Span.ToArray().Select(hit => (hit.Entity, hit.CastDistanceNormalized)));

        // A muzzle that touches the wall hits it.
        Assert.True(scene.Physics.LineCast(new(0, 1, Fixed.Ratio(5, 2)), new(0, 1, 4), Layers.Sight, QueryOptions.Statics, out var pressed));
        Assert.Equal((Fixed.Zero, FixedVector3.Back), (pressed.CastDistanceNormalized, pressed.Normal));
        Assert.Equal(0, scene.Physics.SphereCastAll(Eye, 1, FixedVector3.Forward, 0, LayerMask.All, QueryOptions.All).Count);
        Assert.Equal(0, scene.Physics.OverlapSphere(Eye, 0, LayerMask.All, QueryOptions.All).Count);
    }

    [Fact]
    public void Queries_inside_a_loop_over_hits_leave_it_alone()
    {
        using var scene = new Scene();
        for (var i = 0; i < 40; i++) scene.Add(Scene.Sphere(1), new(0, 0, Fixed.Ratio(i, 100)));
        var visited = new List<int>();
        foreach (var hit in scene.Physics.OverlapSphere(Eye, 9, LayerMask.All, QueryOptions.All))
        {
            visited.Add(hit.Entity.Index);
            for (var i = 0; i < 10; i++) Assert.Equal(40, scene.Physics.OverlapSphere(Eye * 2, 9, LayerMask.All, QueryOptions.All).Count);
        }

        Assert.Equal(40, visited.Distinct().Count());
    }

    [Fact]
    public void Nearly_level_ground_is_level()
    {
        using var scene = new Scene([Scene.Wall(new(0, -1, 0), new(9, 1, 9), Layers.Floor) with { Rotation = FixedQuaternion.Euler(Fixed.Half, 0, 0) }]);
        Assert.True(scene.Physics.LineCast(Eye, -Eye, Layers.Ground, QueryOptions.Solid, out var hit));
        Assert.Equal(FixedVector3.Up, hit.Normal);
    }

    [Fact]
    public void Parts_of_the_map_stay_switched_until_it_changes()
    {
        using var scene = new Scene([Scene.Wall(new(0, 1, 3), new(1, 1, 1)), Scene.Wall(new(0, 1, 6), new(1, 1, 1)) with { Enabled = false }]);
        scene.Physics.SetStaticEnabled(0, false);
        scene.Physics.SetStaticEnabled(1, true);
        scene.Physics.SetStaticEnabled(2, true);
        scene.Physics.SetStaticEnabled(-1, true);
        Assert.Equal("5", Ahead(scene));
        scene.Frame.Map = AssetGuid.Of("elsewhere");
        Assert.Equal("2", Ahead(scene));
    }

    private static string Ahead(Scene scene) =>
        scene.Physics.LineCast(Eye, new(0, 1, 20), ~LayerMask.Of(Layers.Interface), QueryOptions.Solid, out var hit) ? hit.Point.Z.ToString() : "nothing";
}
