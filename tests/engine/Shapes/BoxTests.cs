using Draskel.Engine.Shapes;

namespace Draskel.Engine.Tests.Shapes;

public sealed class BoxTests
{
    /// What runs often is compiled anew, to be faster: boxes once lost a third of their triangles by that.
    [Fact]
    public void A_box_has_all_its_sides_however_many_were_built_before()
    {
        const int boxes = 30_000, triangles = 6 * 2 + 12 * 2 + 8;
        for (var i = 0; i < boxes; i++) Assert.Equal(triangles, new ShapeBuilder().Box(1, 1, 1, .1f).TriangleCount);
    }
}
