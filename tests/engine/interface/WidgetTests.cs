namespace Draskel.Engine.Tests.Interface;

public class WidgetTests : ScreenTest
{
    /// <summary>A dialogue sets its line while the label is hidden, and shows it later.</summary>
    [Fact]
    public void A_typewriter_hears_of_a_text_that_was_set_while_it_was_hidden()
    {
        var text = new Text();
        var label = new UiRect("label") { text };
        OnScreen(label);
        Frame();
        Text.Changed.Subscribe(null, changed => Story.Add(changed.Value));

        label.Active = false;
        text.Value = "<b>Supplies</b> <sprite name=\"gold\">";
        Frame();
        Assert.Empty(Told());
        label.Active = true;
        Frame(2);
        Assert.Equal([text.Value], Told());
        Assert.Equal(10, text.CharacterCount);

        text.MaxVisible = 3;
        text.Color = Color.Black;
        text.Value += "";
        Frame();
        Assert.Empty(Told());
        label.Active = false;
        label.Active = true;
        Frame();
        Assert.Single(Told());
    }

    [Fact]
    public void Values_stay_in_their_bounds_and_tell_when_code_sets_them()
    {
        var slider = new Slider { Value = 50, Max = 100 };
        slider.Changed.Subscribe(null, value => Story.Add($"{value}"));
        slider.Value = 120;
        slider.Value = 100;
        slider.Value = float.NaN;
        Assert.Equal(["100", "0"], Told());
        Assert.Equal(1, new Slider { Min = 3, Max = 3, Value = 7 }.Share);

        var toggle = new Toggle();
        toggle.Changed.Subscribe(null, on => Story.Add($"{on}"));
        toggle.On = true;
        toggle.On = true;
        Assert.Equal(["True"], Told());
    }

    [Fact]
    public void A_slider_is_dragged_and_the_list_around_it_stays()
    {
        var slider = new Slider();
        var scroll = new ScrollArea();
        var content = new UiRect("content", At.Size(400, 1000)) { new UiRect("volume", At.Top(0, -100, 400, 60)) { slider } };
        OnScreen(new UiRect("list", At.Size(400, 400)) { scroll, content });
        Frame();
        Press(new(800, 640));
        MoveTo(new(960, 700));
        Lift();
        Assert.Equal(.5f, slider.Value, .001f);
        Assert.Equal(1, scroll.Normalized.Y);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_list_is_moved_where_it_has_a_gap(bool byWheel)
    {
        var scroll = new ScrollArea();
        var rows = new UiRect("rows", At.Size(400, 1000)) { new Row { Vertical = true, Spacing = 60 } };
        for (var i = 0; i < 5; i++) rows.Add(new UiRect(At.Size(400, 140)) { new Image() });
        OnScreen(new UiRect("list", At.Size(400, 400)) { scroll, rows });
        Frame();
        MoveTo(new(960, 570));
        if (byWheel) Input.Wheel = -1;
        else Press(new(960, 570));
        for (var i = 1; i < 10; i++) MoveTo(new(960, 570 + 10 * i));
        Assert.True(scroll.Normalized.Y < 1);
    }

    /// <summary>All cells of a small bag fit into its frame. A player who pulls on an empty cell mustn't pull the cells out of the frame.</summary>
    [Theory]
    [InlineData(400, false)]
    [InlineData(700, true)]
    public void Only_a_list_that_has_more_to_show_can_be_pulled_over_its_edge(int height, bool moves)
    {
        var cells = new UiRect("cells", At.Size(400, height)) { new Image() };
        OnScreen(new UiRect("list", At.Size(400, 400)) { new ScrollArea(), cells });
        Frame();
        var before = cells.Position;
        Press(new(960, 600));
        for (var i = 1; i < 10; i++) MoveTo(new(960, 600 - 10 * i));
        Assert.Equal(moves, cells.Position != before);
    }

    /// <summary>A list is destroyed while a finger moves it, as when a lost connection restarts the game.</summary>
    [Fact]
    public void A_list_may_vanish_under_the_finger_that_moves_it()
    {
        var clicks = 0;
        var below = new Button();
        below.Clicked.Subscribe(null, () => clicks++);
        var list = new UiRect("list", At.Size(400, 300)) { new ScrollArea(), new UiRect("rows", At.Size(400, 1000)) { new Image() } };
        OnScreen(new UiRect("below", At.Size(400, 300)) { below }, list);
        Frame();
        Press(new(960, 540));
        MoveTo(new(960, 600));
        list.Destroy();
        MoveTo(new(960, 620));
        Lift();
        Assert.Equal(0, clicks);
        Click(new(960, 540));
        Assert.Equal(1, clicks);
    }

    /// <summary>The list gets its cards only after it was shown. In a narrower window, too, they begin at its left edge: the first ones once slid out of
    /// sight.</summary>
    [Fact]
    public void What_a_list_gets_later_stays_at_its_beginning_in_a_narrower_window()
    {
        var list = new UiRect("list", At.Full()) { new ScrollArea { Horizontal = true, Vertical = false }, new UiRect("nothing yet") };
        var cards = new UiRect("cards", At.Size(4000, 400));
        OnScreen(list);
        Frame();
        list.Children[0].Destroy();
        list.Add(cards);
        foreach (var width in (int[])[2560, 1920])
        {
            Input.Window = new(width, 1080);
            Frame();
            Assert.Equal(0, UiCamera.ToScreen(cards.Corners()[0]).X, .01f);
        }
    }

    [Fact]
    public void A_pager_starts_on_top_and_goes_down_to_page_zero()
    {
        UiRect[] pages = [.. new[] { "xp", "loot", "summary" }.Select(name => new UiRect(name) { new Image() })];
        var pager = new Pager { StartingPage = 2 };
        var content = new UiRect("pages") { pages[0], pages[1], pages[2] };
        OnScreen(new UiRect("view", At.Size(800, 600)) { new ScrollArea(), pager, content });
        Frame();
        Assert.Equal("summary", HitsAt(new(960, 540))[0]);
        pager.Next();
        Frame(60);
        Assert.Equal("loot", HitsAt(new(960, 540))[0]);

        // A quick swipe turns the page, even if it is short. After a slow one, the nearest page comes back.
        Press(new(960, 300));
        for (var i = 1; i < 6; i++) MoveTo(new(960, 300 + 30 * i));
        Lift();
        Frame(60);
        Assert.Equal(("xp", 0), (HitsAt(new(960, 540))[0], pager.Page));

        // There is no loot, so its page is left out.
        pages[1].Active = false;
        pager.StartingPage = 1;
        pager.Rebuild();
        Assert.Equal("summary", HitsAt(new(960, 540))[0]);
        pager.Next();
        Frame(60);
        Assert.Equal("xp", HitsAt(new(960, 540))[0]);
    }
}
