namespace Draskel.Engine.Tests.World;

public sealed class RendererTests : FrameTest
{
    [Fact]
    public void Own_materials_are_copies_and_shared_ones_are_not()
    {
        var paint = new Material { Alpha = .5f };
        Renderer one = new() { SharedMaterials = [paint] }, other = new() { SharedMaterials = [paint] };

        one.Materials[0].Alpha = .2f;

        Assert.Equal((.2f, .5f, .5f), (one.Materials[0].Alpha, other.SharedMaterials[0].Alpha, paint.Alpha));
        Assert.Same(paint, other.SharedMaterials[0]);
    }

    [Fact]
    public void The_array_read_from_a_renderer_is_a_copy()
    {
        var renderer = new Renderer { SharedMaterials = [new(), new()] };
        renderer.SharedMaterials[0] = null!;
        Assert.NotNull(renderer.SharedMaterials[0]);
    }

    /// <summary>Models are built with their left side at +x. In the world, +x is on the right.</summary>
    [Fact]
    public void The_box_of_a_model_lies_where_it_is_drawn()
    {
        var model = Mesh.Built(shape => shape.At(3, 1, 0).Box(1, 1, 1));
        var renderer = InScene(new Node { LocalPosition = new(10, 0, 0), Components = { new Renderer { Mesh = model } } }).Get<Renderer>()!;
        Assert.Equal((6.5f, 7.5f), (renderer.Bounds.Min.X, renderer.Bounds.Max.X));
    }
}
