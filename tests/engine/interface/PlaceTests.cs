/*
 * Checks where rectangles end up in pixels, and how they react when the window, a pivot, a parent,
 * a pose or a text changes. Each test puts a small tree on a screen with OnScreen, then reads
 * sizes, places or hits back. Pixels count from the bottom left corner, with y going up, and the
 * layout is made for 1920 x 1080. Where a window or a text changes, Frame or Canvas.ForceUpdate
 * has to run before the result is read.
 */
using System.Numerics;

namespace Draskel.Engine.Tests.Interface;

/// <summary>Where rectangles stand, in every window.</summary>
public class PlaceTests : ScreenTest
{
    /// <summary>The canvas is never smaller than its layout. A window of another shape only adds room, at the sides or above and below.</summary>
    [Theory]
    [InlineData(1920, 1080, 1, 1820, 980)]
    [InlineData(1280, 720, 2 / 3f, 1213.33f, 653.33f)]
    [InlineData(2560, 1080, 1, 2460, 980)]
    [InlineData(1080, 1920, .5625f, 1023.75f, 1863.75f)]
    public void What_hangs_on_a_corner_stays_there(float width, float height, float scale, float x, float y)
    {
        var map = new UiRect("map", At.TopRight(-100, -100, 80, 80)) { new Image() };
        var screen = OnScreen(map);
        Frame();
        // The scale is the smaller of width / 1920 and height / 1080. For 1080 x 1920 that is
        // .5625, so the 100 units to the corner become 56.25 pixels, and x is 1023.75.
        Input.Window = new(width, height);
        Frame();
        Assert.Equal(scale, screen.Get<Canvas>()!.ScaleFactor, .0001f);
        Assert.Equal(x, MiddleOf(map).X, .01f);
        Assert.Equal(y, MiddleOf(map).Y, .01f);
        // The rectangle reaches 40 units from its middle: 39 still hit it, 41 miss.
        Assert.Equal(["map"], HitsAt(MiddleOf(map) + new Vector2(39) * scale));
        Assert.Empty(HitsAt(MiddleOf(map) + new Vector2(41) * scale));
    }

    [Fact]
    public void Anchors_stretch_and_offsets_measure_from_them()
    {
        var content = new UiRect("content")
        {
            AnchorMin = new(0, 0), AnchorMax = new(.5f, 1), OffsetMin = new(10, 20), OffsetMax = new(-30, -40),
        };
        OnScreen(content);
        // The anchors span 960 x 1080. The offsets take 10 + 30 from the width and 20 + 40 from
        // the height.
        Assert.Equal(new(920, 1020), content.Size);
        var corners = content.Corners().Select(corner => UiCamera.ToScreen(corner));
        Assert.Equal([new(10, 20), new(10, 1040), new(930, 1040), new(930, 20)], corners);

        // A new pivot moves the rectangle. Code that wants it to stay moves it back.
        content.Pivot = new(0, 1);
        // SizeDelta is the size less the span of the anchors, here (-40, -60). So the middle moves
        // by (-20, 30), from (470, 530) to (450, 560).
        Assert.Equal(new(470, 530), MiddleOf(content) - content.SizeDelta * new Vector2(.5f, -.5f));
        content.Size = new(100, 100);
        Assert.Equal(new(100, 100), content.Size);
    }

    [Fact]
    public void A_new_parent_changes_the_anchored_place_and_not_the_one_on_screen()
    {
        var icon = new UiRect("icon", At.TopLeft(50, -50, 40, 40)) { new Image() };
        var pin = new UiRect("pin", At.BottomRight(-300, 200, 100, 100)) { Pivot = new(0, 0), LocalScale = new(2) };
        OnScreen(icon, pin);
        Frame();
        var before = MiddleOf(icon);
        icon.SetParent(pin);
        Assert.Equal(before.X, MiddleOf(icon).X, .01f);
        Assert.Equal(before.Y, MiddleOf(icon).Y, .01f);
        // The pin doubles what hangs on it, so only half the scale keeps the icon's size on the
        // screen.
        Assert.Equal(.5f, icon.LocalScale.X, .0001f);
        Assert.NotEqual(new(50, -50), icon.Anchored);

        // 100 units of the canvas are one unit of the world.
        Assert.Equal(new(9.6f, 5.4f, 3), UiCamera.ToWorld(new(1920, 1080), 3));
        // The scales .5 and 2 cancel out, so 10 pixels are 10 units of the icon.
        Assert.True(icon.ScreenToLocal(before + new Vector2(10, 0), out var local));
        Assert.Equal(10, local.X, .01f);
    }

    [Fact]
    public void Poses_and_groups_go_back_to_how_they_were_built()
    {
        var fader = new FadeGroup { Alpha = .8f };
        var panel = new UiRect("panel", At.Left(200, 0, 300, 300)) { fader };
        var screen = OnScreen(panel);
        // Joins a screen that is already shown, and must still go back to the alpha of 1 it came
        // with.
        var late = screen.Add<FadeGroup>();
        panel.Place(At.Full());
        fader.Alpha = 0;
        late.Alpha = 0;
        screen.ResetPose();
        Assert.Equal((new(200, 0), new(300, 300), .8f, 1), (panel.Anchored, panel.Size, fader.Alpha, late.Alpha));
    }

    [Fact]
    public void Rows_and_fitters_measure_from_the_inside_out()
    {
        var text = new Text { Value = "Sell", Wraps = false };
        var label = new UiRect("label", At.Size(10, 10)) { text, new Fitter { Padding = new(20, 0) } };
        var icon = new UiRect(At.Size(40, 40));
        var row = new UiRect("row", At.Size(10, 50)) { new Row { Spacing = 8, PaddingLeft = 4 }, new Fitter(), icon, label };
        OnScreen(row);
        Frame();
        var before = row.Size.X;
        // The label has to be fitted to its text before the row adds up its children, or the row
        // would use the label's old width of 10.
        Assert.Equal(4 + 40 + 8 + label.Size.X, before);

        text.Value = "Sell everything";
        Canvas.ForceUpdate();
        Assert.True(row.Size.X > before + 100);
        // A hidden child takes its spacing along: the row loses 40 + 8.
        icon.Active = false;
        Canvas.ForceUpdate();
        Assert.Equal(4 + label.Size.X, row.Size.X);
    }
}
