using System.Numerics;

namespace Draskel.Engine.Tests.Interface;

/// <summary>A list of cells with tiles on them, and a button that scrolls with them: what the stash needs of the interface.</summary>
public class StashTests : ScreenTest
{
    private const int Columns = 4, Rows = 15, Cell = 150;

    private readonly UiRect[] _cells = [.. Enumerable.Range(0, Columns * Rows)
        .Select(i => new UiRect($"cell {i}", At.Size(Cell, Cell)) { new Image() })];
    private readonly ScrollArea _scroll = new();
    private readonly UiRect _grid = new("grid", At.Size(Columns * Cell, 0));

    public StashTests()
    {
        _grid.Add(new Grid { CellSize = new(Cell), Columns = Columns });
        _grid.Add(new Fitter());
        foreach (var cell in _cells) _grid.Add(cell);

        // The list covers the pixels from x 1000 to 1600 and from y 180 to 900.
        OnScreen(new UiRect("list", At.BottomLeft(1300, 540, 600, 720)) { _scroll, _grid });
        Frame();
    }

    [Fact]
    public void Cells_are_laid_out_in_reading_order_and_as_long_as_they_need()
    {
        Assert.Equal(new(600, 2250), _grid.Size);
        Assert.Equal(new(1075, 825), MiddleOf(_cells[0]));
        Assert.Equal(new(1525, 825), MiddleOf(_cells[3]));
        Assert.Equal(new(1075, 675), MiddleOf(_cells[4]));

        // When a cell is destroyed, the next one moves into its place.
        _cells[5].Destroy();
        Frame();
        Assert.Equal(new(1225, 675), MiddleOf(_cells[6]));
    }

    [Fact]
    public void A_held_tile_follows_the_finger_and_never_hides_the_cells_under_it()
    {
        var tile = new UiRect("tile", At.Size(2 * Cell, Cell)) { new Image() };
        _cells[0].Add(tile);
        tile.AnchorMin = Corner.TopLeft;
        tile.AnchorMax = Corner.TopLeft;
        tile.Pivot = Corner.TopLeft;
        tile.Anchored = new(0, 0);
        Frame();
        Assert.Equal(["tile", "cell 0"], HitsAt(new(1010, 890))[..2]);

        // The held tile is drawn in front of everything, isn't clipped, and takes no presses.
        tile.Add(new Canvas { OverrideSorting = true, SortingOrder = 2, TakesHits = false, Clipped = false });
        Press(new(1010, 890));
        tile.Position = UiCamera.ToWorld(new(1230, 700), tile.Position.Z);
        MoveTo(new(1230, 700));
        Assert.Equal(new(1230, 700), UiCamera.ToScreen(tile.Position));
        Assert.Equal(["cell 5", "list"], HitsAt(new(1230, 700)));

        // The tile's corners on the screen show on which cells it would land.
        var corners = tile.Corners().Select(corner => UiCamera.ToScreen(corner)).ToArray();
        Assert.Equal([new(1230, 550), new(1230, 700), new(1530, 700), new(1530, 550)], corners);
        tile.LocalEuler = new(0, 0, 90);
        corners = [.. tile.Corners().Select(corner => UiCamera.ToScreen(corner))];
        Assert.Equal(new Vector2(1380, 700), Vector2.Round(corners[0]));
        Assert.Equal(new Vector2(1380, 1000), Vector2.Round(corners[3]));
    }

    [Fact]
    public void A_list_and_the_button_in_it_share_a_press()
    {
        var (clicks, releases) = (0, 0);
        var button = new Watched { Released = () => releases++ };
        button.Clicked.Subscribe(null, () => clicks++);
        _cells[5].Add(button);
        var at = MiddleOf(_cells[5]);

        // A shaking hand still clicks.
        Press(at);
        MoveTo(at + new Vector2(0, 7));
        Lift();
        Assert.Equal((1, 1, 1), (clicks, releases, _scroll.Normalized.Y));

        // A longer way scrolls, and the button lets go without a click.
        Press(at);
        MoveTo(at + new Vector2(0, 9));
        Assert.Equal((1, 2), (clicks, releases));
        MoveTo(at + new Vector2(0, 159));
        Assert.Equal(at + new Vector2(0, 150), MiddleOf(_cells[5]));
        Lift();
        Assert.Equal((1, 2), (clicks, releases));
        Assert.True(_scroll.Normalized.Y < .91f);

        // A list that is pulled over its edge springs back.
        Press(at);
        MoveTo(at - new Vector2(0, 10));
        MoveTo(at - new Vector2(0, 600));
        Assert.True(MiddleOf(_cells[0]).Y < 800);
        Lift();
        Frame(60);
        Assert.Equal(new(1075, 825), MiddleOf(_cells[0]));
    }

    /// <summary>A list that glides to an item stops at its own end.</summary>
    [Fact]
    public void A_clamped_list_never_shows_what_lies_beyond_its_end()
    {
        _scroll.Clamped = true;
        _grid.Anchored(new(0, 3000), .2f);
        for (var i = 0; i < 20; i++)
        {
            Frame();
            Assert.True(MiddleOf(_cells[^1]).Y < 255.1f);
        }
        Assert.Equal(255, MiddleOf(_cells[^1]).Y, .1f);
    }

    /// <summary>A handler goes through the hits, and asks meanwhile whether fingers are over the interface. To answer that, the engine looks for hits
    /// again.</summary>
    [Fact]
    public void Asking_about_fingers_does_not_disturb_who_goes_through_the_hits()
    {
        Press(new(1010, 890));
        var count = 0;
        foreach (var _ in UiHits.At(new(1010, 890))) count += Fingers.All.Count(finger => finger.OverUi);
        Assert.Equal(HitsAt(new(1010, 890)).Length, count);
    }

    [Fact]
    public void What_has_scrolled_out_of_the_list_is_not_hit()
    {
        Assert.Empty(HitsAt(new(1075, 170)));
        Assert.Equal(["cell 16", "list"], HitsAt(new(1075, 190)));
        _scroll.Normalized = Vector2.Zero;
        Assert.Equal(["cell 56", "list"], HitsAt(new(1075, 190)));
        Assert.Empty(HitsAt(new(1075, 910)));

        // While the player holds a tile, fingers can't scroll the list. The wheel still can.
        _scroll.Vertical = false;
        Input.Mouse = new(1075, 500);
        Input.Wheel = 1;
        Frame();
        Input.Wheel = 0;
        Frame(60);
        Assert.Equal(["cell 52", "list"], HitsAt(new(1075, 190)));
    }

    private sealed class Watched : Button
    {
        public Action? Released;

        public override void Release(PointerEvent e) => Released?.Invoke();
    }
}
