/*
 * Checks the helpers that act on scene nodes and places: effects that outlive their owner,
 * shaking, delayed calls, layers, pooling, cones and navigation paths. Each test builds a small
 * node tree or a pool, lets frames pass where time matters, and then looks at the nodes
 * themselves. Waiting times are counted in frames of 1/64 second, so Frame(128) is two seconds.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

public sealed class SceneExtenderTests : ClientTest
{
    private sealed class Reused : Component, IPoolable
    {
        /// <summary>
        /// Counts how often the pool hands this component out again; a newly made one stays at 0.
        /// </summary>
        public int Resets { get; private set; }

        public void Reset() => Resets++;
    }

    /// <summary>
    /// It loops, so it would go on emitting until something stops it; its particles live half a
    /// second.
    /// </summary>
    private static ParticleEffect Smoke() => new() { Look = new Emitter { Rate = 30, Lifetime = .5f, Duration = .5f }, Loop = true };

    [Theory]
    [InlineData("play", true)]
    [InlineData("stop", true)]
    [InlineData("stop what never played", false)]
    public void An_effect_outlives_its_owner_and_then_goes(string what, bool lingers)
    {
        var effect = Smoke();
        // The effect sits one level below the owner and has a child effect of its own. Its world
        // position comes from the owner, so it must still be (1, 1, 1) after the owner is gone.
        var owner = new Node { LocalPosition = Vector3.One, Children = { new Node { effect, new Node { Smoke() } } } };
        Scenes.Add(owner);
        if (what == "stop") effect.Play();
        Frame(20);
        if (what == "play") effect.PlayWorldAndClean();
        else effect.StopWorldAndClean();
        owner.Destroy();
        // After five frames a lingering effect is still alive, while one that never played has
        // gone with its owner.
        Frame(5);
        Assert.Equal(lingers, effect.Alive() && effect.Node.Position == Vector3.One);
        Frame(128);
        Assert.False(effect.Alive());
    }

    [Fact]
    public void Refusing_twice_moves_nothing_for_good()
    {
        var rect = (UiRect)InScene(new FadeGroup()).Node;
        rect.FailShake();
        Frame(3);
        Assert.NotEqual(default, rect.Anchored);
        // The second shake starts while the rect is displaced. Taking that place as its resting
        // place would leave the rect off by the difference.
        rect.FailShake();
        Frame(40);
        Assert.Equal(default, rect.Anchored);
    }

    [Fact]
    public void A_delayed_call_comes_once_unless_its_node_is_switched_off()
    {
        var (calls, one, other) = (0, InScene(new FadeGroup()), InScene(new FadeGroup()));
        one.DelayedCall(.5f, () => calls++);
        other.DelayedCall(.5f, () => calls += 10);
        // 20 frames are about .31 seconds, so neither call is due when the second node is switched
        // off. Had its call come too, the count would be 11.
        Frame(20);
        other.Node.Active = false;
        Assert.Equal(0, calls);
        Frame(100);
        Assert.Equal(1, calls);
    }

    [Fact]
    public void Layers_change_below_a_node_with_it_or_without()
    {
        var (leaf, root) = (new Node(), new Node());
        root.Add(new Node { leaf });
        // Given a name, this changes only what lies below the root, which stays at 0. The call
        // with a layer value further down includes the root.
        root.ChangeLayersRecursively("Rendering");
        Assert.Equal((0, Layers.Rendering), (root.Layer, leaf.Layer));
        root.ChangeLayerRecursively(Layers.Interface);
        Assert.Equal((Layers.Interface, Layers.Interface), (root.Layer, leaf.Layer));
        Assert.Equal([root, null], new[] { ExtenderVector.FindCommonAncestor(leaf, root), ExtenderVector.FindCommonAncestor(leaf, new()) });
    }

    /// <summary>
    /// With size -1 one node serves all three spawns and is reset twice. With size 2 two are made,
    /// and the third spawn takes the first again, with one reset.
    /// </summary>
    [Theory]
    [InlineData(-1, 1)]
    [InlineData(2, 2)]
    public void A_pool_fills_up_to_its_size_and_then_uses_what_is_free(int size, int made)
    {
        var (pool, used) = (new Pool(size), new List<Reused>());
        Reused Spawn(float x) => pool.Spawn<Reused>(() => new Node { new Reused() }, new(x, 0, 0), Quaternion.Identity);
        for (var i = 0; i < 3; i++)
        {
            used.Add(Spawn(i));
            // Switching the node off is what marks it as free for the next spawn.
            used[^1].Node.Active = false;
        }
        Assert.Equal((made, 3 - made, 2), (used.Distinct().Count(), used[0].Resets, used[0].Node.Position.X));
        // The pool still knows these destroyed nodes, and the next spawn must not hand one of them
        // out.
        used.ForEach(each => each.Node.Destroy());
        Assert.True(Spawn(0).Alive());
    }

    [Fact]
    public void A_cone_holds_only_points_ahead()
    {
        var points = ExtenderVector.ListPosCone(Vector3.Zero, 2, Vector3.UnitX, 45, 10, addRandom: false);
        // An angle of 45 reaches that far to either side, so X is at least |Z|; the .001 allows
        // for rounding on the edge.
        Assert.All(points, point => Assert.True(point.X > MathF.Abs(point.Z) - .001f && point.Length() < 2));
        // Doubled lengths of 1, 2 and 3 mean rings at .5, 1 and 1.5; the range of 2 itself is left
        // out.
        Assert.Equal([1, 2, 3], points.Select(point => (int)MathF.Round(2 * point.Length())).Distinct());
    }

    [Fact]
    public void Ways_and_chance_places_lie_on_the_ground()
    {
        var mesh = GameAssets.Find<MapAsset>("desert").FindNavMesh("Navmesh")!;
        var (a, b, c, _, _) = mesh.Triangle(0);
        // Both points are weighted means of the same triangle's corners, so the way between them
        // is straight and as long as their distance.
        var from = (a + b + c).ToVector() / 3;
        var to = (2 * a.ToVector() + b.ToVector() + c.ToVector()) / 4;
        var path = new List<Vector3>();
        Assert.True(mesh.GetPath(path, from, to));
        Assert.Equal(Vector3.Distance(from, to), Extender.GetPathLength(path), .01f);

        var place = mesh.GetRandomPoint()!.Value;
        Assert.True(mesh.TryFindNearest(place.ToFixed(), out var nearest));
        Assert.Equal(0, Vector3.Distance(place, nearest.ToVector()), .05f);
    }
}
