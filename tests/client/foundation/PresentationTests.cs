using System.Numerics;

namespace Draskel.Client.Tests;

public sealed class PresentationTests : ClientTest
{
    private static Node Place(Vector3 at, params Component[] components)
    {
        var node = new Node { LocalPosition = at };
        foreach (var component in components) node.Add(component);
        Scenes.Add(node);
        return node;
    }

    [Theory]
    [InlineData(false, 11, 2)]
    [InlineData(true, 2.75f, .5f)]
    public void A_mimic_follows_with_its_offset_but_keeps_a_held_axis(bool eases, float x, float y)
    {
        var mimic = Place(default, new TransformMimicBehaviour
        {
            Source = Place(new(10, 7, 0)), Offset = Vector3.UnitX, UseConstantY = true, ConstantY = 2,
            LerpPosition = eases, LerpPositionSpeed = 16,
        });
        Frame();
        Assert.Equal(new(x, y, 0), mimic.Position);
    }

    [Fact]
    public void A_replicator_copies_no_more_often_than_it_may()
    {
        var copy = Place(default, new PositionReplicator { TargetTransform = Place(Vector3.One), UpdateRate = .5f });
        Frame(32);
        Assert.Equal(Vector3.Zero, copy.Position);
        Frame(2);
        Assert.Equal(Vector3.One, copy.Position);
    }

    [Fact]
    public void What_bobs_leaves_its_other_axes_alone()
    {
        var node = Place(new(3, 0, 4), new SinMove { XAxis = false, ZAxis = false, YAxisSetting = new(2, 0, Delta: .5f, Offset: 1) });
        Frame();
        Assert.Equal(new(3, 3, 4), node.Position);
    }

    [Theory]
    [InlineData(false, false, 1, true)]
    [InlineData(true, false, 0, true)]
    [InlineData(false, true, 0, false)]
    public void Growing_ends_by_telling_by_vanishing_or_never(bool loops, bool destroys, int ends, bool stays)
    {
        var (told, growing) = (0, new AutoTweenScale { TimeMove = .1f, Loop = loops, DestroyOnComplete = destroys });
        growing.OnTweenEnded.Add(() => told++);
        Place(default, growing);
        Frame(40);
        Assert.Equal((ends, stays), (told, growing.Alive()));
    }

    [Fact]
    public void Of_several_variants_one_is_there()
    {
        Node[] variants = [Place(default), Place(default), Place(default)];
        Place(default, new RandomActivator { Objects = variants });
        Assert.Single(variants, variant => variant.Active);
    }

    [Theory]
    [InlineData(-600, 40, 0, 40)]
    [InlineData(600, -900, 1, -100)]
    public void An_arrow_stands_on_the_edge_towards_its_origin(float x, float y, float edge, float height)
    {
        var (arrow, origin) = (new UiRect { new Image() }, new UiRect(At.Middle(x, y, 10, 10)));
        var panel = new UiRect(At.Size(300, 200)) { arrow };
        var pointer = new ContextOrigin { Arrow = arrow.Get<Image>()!, Pivot = arrow, Rect = panel };
        panel.Add(pointer);
        InScene(new Canvas(), panel, origin);
        pointer.ShowOrigin(origin);
        Assert.Equal(edge, arrow.AnchorMin.X);
        Assert.Equal(height, arrow.Anchored.Y, .01f);
    }
}
