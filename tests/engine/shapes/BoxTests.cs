using Draskel.Engine.Shapes;

namespace Draskel.Engine.Tests.Shapes;

public sealed class BoxTests
{
    /// <summary>Code that runs often is compiled again, to be faster: boxes once lost a third of their triangles by that.</summary>
    [Fact]
    public void A_box_has_all_its_sides_however_many_were_built_before()
    {
        const int boxes = 30_000, triangles = 6 * 2 + 12 * 2 + 8;
        for (var i = 0; i < boxes; i++) Assert.Equal(triangles, new ShapeBuilder().Box(1, 1, 1, .1f).TriangleCount);
    }

    /// <summary>Flat slabs in the ground are built without sides: a side lower than a pixel would look like a row of dashes.</summary>
    [Theory]
    [InlineData(true, .06f, 2)]
    [InlineData(true, .2f, 12)]
    [InlineData(false, .06f, 12)]
    public void Slabs_in_the_ground_have_no_sides_where_fine_bevels_are_left_out(bool liesFlat, float height, int triangles)
    {
        var shape = new ShapeBuilder { FinestBevel = .035f, LiesFlat = liesFlat };
        Assert.Equal(triangles, shape.Box(1, height, 1, .02f).TriangleCount);
    }

    [Fact]
    public void A_row_of_boxes_built_twice_has_no_more_corners()
    {
        const int boxes = 500, corners = 24;
        var shape = new ShapeBuilder();
        for (var i = 0; i < 2 * boxes; i++) shape.At(i % boxes, 0, 0).Box(1, 1, 1, .1f);
        Assert.Equal(boxes * corners, shape.CornerCount);
    }

    [Fact]
    public void Each_piece_holds_what_was_built_since_the_last_one()
    {
        const int sides = 12;
        var shape = new ShapeBuilder();
        for (var i = 0; i < 3; i++)
        {
            for (var box = 0; box <= i; box++) shape.At(10 * i, 0, box).Box(1, 1, 1, 0);
            if (i == 2) continue;
            shape.EndPiece();
            shape.EndPiece();
        }
        var pieces = shape.TakePieces();
        Assert.Equal([sides, 3 * sides, 6 * sides], pieces.Select(piece => piece.End));
        Assert.Equal([(-.5f, .5f), (9.5f, 1.5f), (19.5f, 2.5f)], pieces.Select(piece => (piece.Box.Min.X, piece.Box.Max.Z)));
    }
}
