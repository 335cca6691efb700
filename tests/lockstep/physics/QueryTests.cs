/*
 * Checks what physics queries report in small scenes, above all that they follow changes of the
 * frame at once. Most tests go through `Ahead`, which casts a line from the eye along Z and
 * returns the Z of the first hit as text, or "nothing". A sphere of radius 0.5 at z = 5 therefore
 * reads "4.5". Tests about changes call `Ahead` before and after a change, so the earlier query
 * has already seen the old state.
 */
namespace Draskel.Lockstep.Tests;

public class QueryTests
{
    private static readonly FixedVector3 Eye = new(0, 1, 0);

    /// <summary>Queries use a copy of all positions. A change must reach this copy at once, also within the same tick.</summary>
    [Theory]
    [InlineData("outside of ticks")]
    [InlineData("in one system's turn")]
    [InlineData("in a turn each")]
    public void Changes_of_the_same_tick_count_at_once(string when)
    {
        var seen = new List<string>();
        // The steps capture these two variables before they are set. That works because no step
        // runs until the scene and the body exist.
        Scene scene = null!;
        EntityHandle body = default;
        Action[] steps =
        [
            () => Write(transform: (ref Transform3D t) => t.Position.Z = 8),
            () => Write(collider: (ref PhysicsCollider3D c) => c.Shape.Radius = 3),
            () => Write(collider: (ref PhysicsCollider3D c) => c.Layer = Layers.Interface),
            () => Write(collider: (ref PhysicsCollider3D c) => c.Layer = Layers.Players),
            () => scene.Add(Scene.Sphere(1), new(0, 1, 4)),
            () => Write(collider: (ref PhysicsCollider3D c) => c.Enabled = false),
            () => scene.Frame.Destroy(scene.Frame.EntityAt(body.Index + 1)),
        ];
        var turns = steps.Select(step => new ActionSystem(() => Look(step))).ToArray();
        // The three cases differ in who runs the steps: seven systems with one step each, one
        // system with all seven, or the test itself after the scene is built.
        using (scene = new Scene(null, when == "in a turn each" ? turns : when == "outside of ticks"
            ? []
            : [new ActionSystem(() => Array.ForEach(steps, Look))]))
        {
            body = scene.Add(Scene.Sphere(Fixed.Half), new(0, 1, 5));
            Assert.Equal("4.5", Ahead(scene));
            if (when == "outside of ticks") Array.ForEach(steps, Look);
            else scene.Step();
            // Each entry has the hit before and after a step. The body moves to 8 (7.5), grows to
            // radius 3 (5), leaves the visible layers (nothing) and returns (5). The new sphere at
            // 4 covers it (3), so switching the body off changes nothing (3), and destroying the
            // sphere leaves the line free.
            Assert.Equal(["4.5 7.5", "7.5 5", "5 nothing", "nothing 5", "5 3", "3 3", "3 nothing"], seen);
        }

        void Look(Action step)
        {
            var before = Ahead(scene);
            step();
            seen.Add($"{before} {Ahead(scene)}");
        }

        // Writes through references that were taken before the last query.
        void Write(Change<Transform3D>? transform = null, Change<PhysicsCollider3D>? collider = null)
        {
            ref var place = ref scene.Frame.Ref<Transform3D>(body);
            ref var shape = ref scene.Frame.Ref<PhysicsCollider3D>(body);
            // This query comes between taking the references and writing through them. A copy that
            // was refreshed merely because `Ref` had been called would miss the write.
            Ahead(scene);
            transform?.Invoke(ref place);
            collider?.Invoke(ref shape);
        }
    }

    [Fact]
    public void A_frame_that_goes_back_finds_what_was_there()
    {
        using var scene = new Scene();
        var body = scene.Add(Scene.Sphere(Fixed.Half), new(0, 1, 5));
        // `ToArray` makes a copy of its own, which the following `Destroy` can't change.
        var before = scene.Frame.Bytes.ToArray();
        scene.Frame.Destroy(body);
        // This query also lets the physics take in the frame without the body, so going back has
        // to undo more than the frame's bytes.
        Assert.Equal("nothing", Ahead(scene));
        scene.Frame.CopyFrom(before);
        Assert.Equal("4.5", Ahead(scene));
    }

    [Fact]
    public void A_line_passes_over_what_it_starts_in_but_a_sphere_touches_it_from_the_start()
    {
        using var scene = new Scene([Scene.Wall(new(0, 1, 3), new(1, 1, Fixed.Half))]);
        var shooter = scene.Add(Scene.Capsule(Fixed.Half, 2), Eye);
        Assert.Equal("2.5", Ahead(scene));
        // The sphere touches the shooter at once. It meets the wall's face at 2.5 when its centre
        // is at 2, which is 2/5 of the way. A static collider has the default entity.
        var hits = scene.Physics.SphereCastAll(Eye, Fixed.Half, FixedVector3.Forward, 5, LayerMask.All, QueryOptions.Solid);
        Assert.Equal([(shooter, 0), (default, Fixed.Ratio(2, 5))],
            hits.Span.ToArray().Select(hit => (hit.Entity, hit.CastDistanceNormalized)));

        // A muzzle that touches the wall hits it.
        Assert.True(
            scene.Physics.LineCast(new(0, 1, Fixed.Ratio(5, 2)), new(0, 1, 4), Layers.Sight, QueryOptions.Statics, out var pressed));
        // A start exactly on the surface counts as a hit at distance 0, unlike a start inside.
        Assert.Equal((Fixed.Zero, FixedVector3.Back), (pressed.CastDistanceNormalized, pressed.Normal));
        // A cast of length 0 and an overlap of radius 0 find nothing, although the shooter is
        // right there.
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
            // The 400 inner queries must not overwrite the hits that the outer loop is still
            // reading, or indices would be lost or repeated.
            for (var i = 0; i < 10; i++) Assert.Equal(40, scene.Physics.OverlapSphere(Eye * 2, 9, LayerMask.All, QueryOptions.All).Count);
        }

        Assert.Equal(40, visited.Distinct().Count());
    }

    [Fact]
    public void Nearly_level_ground_is_level()
    {
        using var scene =
            new Scene([Scene.Wall(new(0, -1, 0), new(9, 1, 9), Layers.Floor) with { Rotation = FixedQuaternion.Euler(Fixed.Half, 0, 0) }]);
        Assert.True(scene.Physics.LineCast(Eye, -Eye, Layers.Ground, QueryOptions.Solid, out var hit));
        // The floor is tilted by half a degree, yet the normal has to be exactly up.
        Assert.Equal(FixedVector3.Up, hit.Normal);
    }

    [Fact]
    public void Parts_of_the_map_stay_switched_until_it_changes()
    {
        using var scene =
            new Scene([Scene.Wall(new(0, 1, 3), new(1, 1, 1)), Scene.Wall(new(0, 1, 6), new(1, 1, 1)) with { Enabled = false }]);
        scene.Physics.SetStaticEnabled(0, false);
        scene.Physics.SetStaticEnabled(1, true);
        // Indices outside the map's list, here 2 and -1, are ignored without an exception.
        scene.Physics.SetStaticEnabled(2, true);
        scene.Physics.SetStaticEnabled(-1, true);
        Assert.Equal("5", Ahead(scene));
        // A new map drops the switches, so the walls' own `Enabled` values count again: the first
        // wall is back with its face at 2.
        scene.Frame.Map = AssetGuid.Of("elsewhere");
        Assert.Equal("2", Ahead(scene));
    }

    private static string Ahead(Scene scene) =>
        scene.Physics.LineCast(Eye, new(0, 1, 20), ~LayerMask.Of(Layers.Interface), QueryOptions.Solid, out var hit)
            ? hit.Point.Z.ToString()
            : "nothing";

    private delegate void Change<T>(ref T value);

    private sealed class ActionSystem(Action action) : TickSystem
    {
        public override void Update(Frame frame) => action();
    }
}
