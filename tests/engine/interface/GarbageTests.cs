using System.Numerics;

namespace Draskel.Engine.Tests.Interface;

public class GarbageTests : ScreenTest
{
    /// <summary>A stash with a held tile: the game asks several times a frame what lies under the tile.</summary>
    [Fact]
    public void A_frame_in_which_nothing_new_appears_leaves_no_garbage()
    {
        var grid = new UiRect("grid", At.Size(600, 0)) { new Grid { CellSize = new(150), Columns = 4 }, new Fitter() };
        for (var i = 0; i < 200; i++) grid.Add(new UiRect("cell") { new Image(), new UiRect { new Text { Value = "×3" } } });
        var front = new Canvas { OverrideSorting = true, TakesHits = false };
        var tile = new UiRect("tile") { front, new Image(), new Button { Caption = "Held" } };
        OnScreen(new UiRect("list", At.Size(600, 900)) { new ScrollArea(), grid }, tile);
        Press(new(960, 540));

        for (var i = 0; i < 10; i++) Step(i);
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (var i = 0; i < 10; i++) Step(i);
        }));

        void Step(int i)
        {
            Input.Mouse = new(900 + 5 * i, 500 + 20 * i);
            Frame();
            tile.Position = UiCamera.ToWorld(Input.Mouse, 0);
            for (var corner = 0; corner < 13; corner++) UiHits.At(Input.Mouse + new Vector2(10 * corner));
            tile.Corners();
        }
    }
}
