using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Engine.Tests.Interface;

/// <summary>Everything can be reached and pressed without a mouse.</summary>
public class FocusRingTests : ScreenTest
{
    private readonly Dictionary<string, Control> _controls = [];

    private string Ringed => Keys.Pointed?.Node.Name ?? "";

    /// <summary>The first arrow only shows the ring, on the orange button.</summary>
    [Theory]
    [InlineData("", "play")]
    [InlineData("Up", "raid")]
    [InlineData("Up Up", "settings")]
    [InlineData("Up Up Down", "raid")]
    [InlineData("Left", "squad")]
    [InlineData("Left Left Left", "shop")]
    [InlineData("Left Left Right", "raid")]
    [InlineData("Right", "play")]
    [InlineData("Tab", "shop")]
    [InlineData("Tab Tab", "settings")]
    public void Arrows_go_to_what_lies_on_their_side_and_Tab_goes_through_all(string keys, string reached)
    {
        OnScreen(Named("shop", At.Left(110, 0, 150, 120)), Named("settings", At.TopRight(-230, -56, 120, 80)),
            Named("raid", At.BottomRight(-240, 240, 400, 90)), Named("squad", At.BottomRight(-540, 110, 160, 130)),
            Named("play", At.BottomRight(-240, 110, 400, 130), ButtonStyle.Next));
        Frame();
        Strike(Key.Left);
        foreach (var key in keys.Split(' ', StringSplitOptions.RemoveEmptyEntries)) Strike(Enum.Parse<Key>(key));
        Assert.Equal(reached, Ringed);
    }

    /// <summary>An arrow key moves the ring to a control that lies straight ahead for the player's eye, even if another one is nearer.</summary>
    [Theory]
    [InlineData("tab", Key.Down, "rifle")]     // though the shop's button is nearer
    [InlineData("play", Key.Right, "play")]    // the friends' button only stands above it
    [InlineData("play", Key.Up, "friends")]
    [InlineData("switch", Key.Left, "switch")]   // what lies below its row isn't beside it
    public void What_stands_aside_is_passed_by_for_what_lies_straight_on(string from, Key key, string reached)
    {
        OnScreen(
            Named("shop", At.Middle(-80, 20, 70, 60)),
            Named("tab", At.Middle(0, 80, 80, 56)),
            Named("rifle", At.Middle(40, -90, 160, 80)),
            Named("play", At.BottomRight(-240, 110, 400, 130)),
            Named("friends", At.TopRight(-100, -56, 120, 80)),
            Named("switch", At.TopLeft(500, -200, 800, 60)),
            Named("report", At.TopLeft(300, -300, 390, 60)));
        Frame();
        Keys.GoOnFrom(_controls[from]);
        Strike(Key.Tab);
        Strike(key);
        Assert.Equal(reached, Ringed);
    }

    [Fact]
    public void A_list_follows_the_ring_to_its_end_before_the_ring_leaves_it()
    {
        var content = new UiRect("content", At.Size(400, 1000)) { new Row { Vertical = true } };
        for (var i = 0; i < 10; i++) content.Add(Named($"row {i}", At.Size(400, 100)));
        OnScreen(new UiRect("list", At.Size(400, 350)) { new ScrollArea(), content }, Named("done", At.Middle(0, -250, 400, 80)));
        Frame();
        Strike(Key.Tab);
        for (var i = 1; i < 10; i++)
        {
            Strike(Key.Down);
            Assert.Equal($"row {i}", Ringed);
            Frame(60);
            Assert.Contains(Ringed, HitsAt(MiddleOf(_controls[Ringed].Rectangle)));
        }
        Strike(Key.Down);
        Assert.Equal("done", Ringed);
    }

    [Fact]
    public void What_nobody_can_see_or_press_is_passed_over()
    {
        OnScreen(
            Named("back", At.Middle(0, 100, 200, 80)),
            Named("beyond the window", At.Right(400, 0, 200, 80)),
            Named("play", At.Middle(0, -100, 200, 80)));
        Frame();
        for (var i = 0; i < 4; i++)
        {
            Strike(Key.Tab);
            Assert.Contains(Ringed, new[] { "back", "play" });
        }
    }

    /// <summary>Enter counts as a finger on the control that the ring surrounds, so item grids get taps and double taps from it, too.</summary>
    [Fact]
    public void Enter_is_a_finger_on_what_the_ring_surrounds()
    {
        OnScreen(Named("sell", At.Middle(-200, 0, 200, 80)), Named("keep", At.Middle(200, 0, 200, 80), ButtonStyle.Next));
        Fingers.Tapped.Subscribe(null, finger => Story.Add($"{finger.TapCount} at {finger.Position.X}"));
        Frame();
        Strike(Key.Left);
        Strike(Key.Left);
        Strike(Key.Enter);
        Strike(Key.Enter);
        Assert.Equal(["1 at 760", "sell", "2 at 760", "sell"], Told());

        // Once the mouse moves, the ring no longer counts, and Enter presses the orange button again.
        MoveTo(new(300, 300));
        Strike(Key.Enter);
        Assert.Equal("keep", Assert.Single(Told()));
    }

    [Fact]
    public void The_ring_goes_into_a_new_screen_and_comes_back_to_where_it_was()
    {
        var dialog = new UiRect("dialog", At.Full())
        {
            new Canvas { OverrideSorting = true, IsScreen = true }, new Image(),
            Named("no", At.Middle(-200, 0, 200, 80)), Named("yes", At.Middle(200, 0, 200, 80), ButtonStyle.Next),
        };
        OnScreen(Named("sell", At.Middle(0, 200, 200, 80)), Named("keep", At.Middle(0, -200, 200, 80)), dialog);
        dialog.Active = false;
        Frame();
        Strike(Key.Down);
        Strike(Key.Down);
        Assert.Equal("keep", Ringed);
        dialog.Active = true;
        Frame(10);
        Assert.Equal("yes", Ringed);
        dialog.Active = false;
        Frame(10);
        Assert.Equal("keep", Ringed);
    }

    /// <summary>The ring may move to another control by itself, because the last one can't be pressed any more. The player doesn't point at this control yet:
    /// otherwise, the details of an item would open when he has only bought another one.</summary>
    [Fact]
    public void Where_the_ring_goes_by_itself_the_player_points_at_nothing_until_he_asks()
    {
        OnScreen(Named("rifle", At.Middle(0, 200, 200, 80)), Named("buy", At.Middle(0, -200, 200, 80), ButtonStyle.Next));
        Frame();
        Strike(Key.F);
        _controls["buy"].Interactable = false;
        Frame(20);
        Assert.Equal("", Ringed);
        Strike(Key.Down);
        Assert.Equal("rifle", Ringed);
    }

    /// <summary>A click destroys the control that the ring is on, as when a click on another item closes an item's card.</summary>
    [Fact]
    public void A_click_may_take_away_what_the_ring_is_on()
    {
        OnScreen(Named("rifle", At.Middle(0, 200, 200, 80)), Named("sell", At.Middle(0, -200, 200, 80), ButtonStyle.Next));
        Frame();
        Strike(Key.Down);
        Assert.Equal("sell", Ringed);
        Fingers.Updated.Subscribe(null, _ => _controls["sell"].Node.Destroy());
        Click(Input.Mouse);
        Strike(Key.Down);
        Assert.Equal("rifle", Ringed);
    }

    [Fact]
    public void A_panel_beside_the_orange_button_doesnt_take_the_ring_away_from_it()
    {
        OnScreen(Named("play", At.BottomRight(-240, 110, 400, 130), ButtonStyle.Next),
            new UiRect("squad", At.TopRight(-190, -430, 340, 240))
            {
                new Canvas { OverrideSorting = true, IsScreen = true, SortingOrder = 1 }, Named("invite", At.Size(300, 72)),
            });
        Frame();
        Strike(Key.Down);
        Assert.Equal("play", Ringed);
    }

    [Fact]
    public void Arrows_to_the_side_move_a_slider_and_those_up_and_down_leave_it()
    {
        var volume = new Slider { Value = .5f };
        _controls["volume"] = volume;
        OnScreen(new UiRect("volume", At.Middle(0, 100, 400, 60)) { volume }, Named("done", At.Middle(0, -100, 200, 80)));
        Frame();
        Strike(Key.Tab);
        Strike(Key.Right);
        Strike(Key.Right);
        Strike(Key.Left);
        Assert.Equal(.55f, volume.Value, .001f);
        Strike(Key.Down);
        Assert.Equal("done", Ringed);
    }

    /// <summary>While the player types a name, his keys press no buttons. The first Escape only takes back what he has typed.</summary>
    [Fact]
    public void A_text_field_takes_letters_at_once_gives_them_back_at_Escape_and_is_left_with_Tab()
    {
        var name = new TextInput { Value = "Rookie" };
        _controls["name"] = name;
        name.EndEdit.Subscribe(null, Story.Add);
        OnScreen(new UiRect("name", At.Size(300, 72)) { name }, Named("close", At.Middle(0, 200, 72, 64), icon: Icon.Cross),
            Named("take", At.Middle(0, -200, 300, 72), ButtonStyle.Next));
        Frame();
        name.Focus();
        Type("No");
        Type("va");
        Assert.Equal("Nova", name.Value);
        Strike(Key.Escape);
        Assert.Equal(("Rookie", "Rookie"), (name.Value, Assert.Single(Told())));

        // The field's text is unchanged, so Escape closes the screen.
        name.Focus();
        Strike(Key.Escape);
        Assert.Equal(["Rookie", "close"], Told());

        name.Focus();
        Strike(Key.Tab);
        Assert.Equal("close", Ringed);
    }

    [Theory]
    [InlineData(Key.A, "x", "x")]
    [InlineData(Key.A, "", "")]                 // Backspace
    [InlineData(Key.Q, "x", "x")]               // where A is printed on a French keyboard
    [InlineData(Key.A, "ą", "Novaą", Key.Alt)]  // typed with Alt Gr on a Polish one
    public void Control_and_A_mark_all_that_stands_in_a_text_field(Key key, string typed, string left, Key with = Key.Control)
    {
        var name = new TextInput();
        OnScreen(new UiRect("name", At.Size(300, 72)) { name });
        if (key == Key.Q) (Input.Printed[Key.Q], Input.Printed[Key.A]) = ("A", "Q");
        Frame();
        name.Focus();
        Type("Nova");
        Input.Keys.UnionWith([Key.Control, with]);
        Strike(key);
        if (typed == "") Strike(Key.Backspace);
        else Type(typed);
        Assert.Equal(left, name.Value);
    }

    [Fact]
    public void Whoever_goes_to_the_next_field_with_Tab_types_there()
    {
        var problem = new TextInput();
        var address = new TextInput { Value = "nobody" };
        OnScreen(new UiRect("problem", At.Middle(0, 100, 300, 72)) { problem }, new UiRect("address", At.Size(300, 72)) { address },
            Named("send", At.Middle(0, -200, 300, 72), ButtonStyle.Next));
        Frame();
        problem.Focus();
        Type("Stuck");
        Strike(Key.Tab);
        foreach (var letter in "fred")
        {
            Input.Keys.Add(Enum.Parse<Key>($"{letter}", ignoreCase: true));
            Type($"{letter}");
            Input.Keys.Clear();
        }
        Assert.Equal(("Stuck", "fred"), (problem.Value, address.Value));
        Assert.Empty(Told());
    }

    /// <summary>In a slow frame, the player's click beside the text field and his Enter arrive together.</summary>
    [Fact]
    public void Enter_belongs_to_the_text_field_that_a_click_elsewhere_leaves_in_the_same_frame()
    {
        var name = new TextInput();
        OnScreen(new UiRect("name", At.Size(300, 72)) { name }, Named("play", At.Middle(0, -200, 300, 72), ButtonStyle.Next));
        Frame();
        name.Focus();
        Type("Nova");
        Input.Mouse = new(100, 100);
        Input.LeftButton = true;
        Strike(Key.Enter);
        Lift();
        Assert.Equal("Nova", name.Value);
        Assert.Empty(Told());
    }

    private UiRect Named(string name, At at, ButtonStyle? style = null, int icon = 0)
    {
        var button = new Button { Style = style, Icon = icon };
        button.Clicked.Subscribe(null, () => Story.Add(name));
        _controls[name] = button;
        return new(name, at) { button };
    }

    private void Strike(Key key)
    {
        Input.Keys.Add(key);
        Frame();
        Input.Keys.Clear();
        Frame(3);
    }

    private void Type(string letters)
    {
        Input.Typed.AddRange(letters);
        Frame();
        Input.Typed.Clear();
    }
}
