using System.Numerics;

namespace Draskel.Engine.Tests.Interface;

public class FingerTests : ScreenTest
{
    private static readonly Vector2 Middle = new(960, 540);

    /// <summary>The stash reads double taps in Updated, since it lets go of its tile in Lifted.</summary>
    [Fact]
    public void A_double_tap_is_known_before_the_finger_counts_as_lifted()
    {
        Fingers.Updated.Subscribe(null, finger => { if (finger.TapCount > 0) Story.Add($"updated {finger.TapCount}"); });
        Fingers.Tapped.Subscribe(null, finger => Story.Add($"tapped {finger.TapCount}"));
        Fingers.Lifted.Subscribe(null, finger => Story.Add($"lifted {finger.Active}"));
        Fingers.Held.Subscribe(null, _ => Story.Add("held"));
        Click(Middle);
        Frame(24);
        Click(Middle);
        Assert.Equal(["updated 1", "tapped 1", "lifted False", "updated 2", "tapped 2", "lifted False"], Told());

        // A long press is no tap. Taps after a pause are counted from one again.
        Press(Middle);
        Frame(20);
        Lift();
        Assert.Equal(["held", "lifted False"], Told());
        Frame(30);
        Click(Middle);
        Assert.Equal("updated 1", Told()[0]);
    }

    /// <summary>A double tap puts an item on. Quick clicks on two different items must only choose one after the other.</summary>
    [Theory]
    [InlineData(15, 2)]
    [InlineData(25, 1)]
    public void Two_quick_taps_belong_together_only_in_one_place(float apart, int count)
    {
        Click(Middle);
        Frame(5);
        Fingers.Tapped.Subscribe(null, finger => Story.Add($"{finger.TapCount}"));
        Click(Middle + new Vector2(apart, 0));
        Assert.Equal([$"{count}"], Told());
    }

    /// <summary>The first click opens a list with a price under the mouse. A second click that follows too fast mustn't buy anything.</summary>
    [Theory]
    [InlineData(5, 0, "open")]
    [InlineData(28, 0, "open")]   // Many players take as long for a double click.
    [InlineData(5, 1, "open")]    // It took a second to open, with the second click on its way.
    [InlineData(35, 0, "open, buy")]
    public void Quick_clicks_buy_nothing_that_the_first_of_them_has_brought(int between, float stutter, string clicked)
    {
        var price = new UiRect("price", At.Full()) { new Button { Clicked = { () => Story.Add("buy") } } };
        price.Active = false;
        OnScreen(new UiRect("way", At.Full())
        {
            new Button { Clicked = { () => { Story.Add("open"); price.Active = true; } } },
        }, price);
        List<int> taps = [];
        Fingers.Tapped.Subscribe(null, finger => taps.Add(finger.TapCount));
        Click(Middle);
        Frame(1, stutter);
        Frame(between);
        Click(Middle);
        Frame(5);
        Click(Middle);
        Assert.Equal(clicked == "open" ? clicked : "open, buy, buy", string.Join(", ", Told()));

        // A click that is held back doesn't count as a tap either: the shop's offers and item tiles aren't buttons, and listen for taps.
        Assert.Equal(clicked == "open" ? [1] : [1, 1, 2], taps);

        // A click that comes later buys, as the player expects.
        Frame(28);
        Click(Middle);
        Assert.Equal("buy", string.Join(", ", Told()));
    }

    [Fact]
    public void Touches_and_mouse_buttons_are_told_apart()
    {
        Input.Window = new(1280, 720);
        Input.Mouse = new(640, 360);
        Input.LeftButton = true;
        Input.RightButton = true;
        Input.Touches.Add(new(0, new(100, 100)));
        Frame();
        Assert.Equal([-1, -2, 0], Fingers.All.Select(finger => finger.Index));
        Assert.Equal(1, Fingers.TouchCount);

        Input.Touches[0] = new(0, new(140, 100));
        Input.LeftButton = false;
        Frame();
        var touch = Fingers.All.Single(finger => finger.Index == 0);
        Assert.Equal((new(60, 0), 3), (touch.ScaledDelta, touch.DistanceFromStart));
        Assert.False(Fingers.All.Single(finger => finger.Index == -1).Active);

        Input.Touches.Clear();
        Frame();
        Assert.Equal([(-2, true), (0, false)], Fingers.All.Select(finger => (finger.Index, finger.Active)));

        // A touch still counts in the frame in which it ends. In this frame, the stick asks whether a touch or the mouse has let it go, since only a touch can
        // be a swipe.
        Assert.Equal(1, Fingers.TouchCount);
        Frame();
        Assert.Equal(0, Fingers.TouchCount);
    }

    [Fact]
    public void A_stick_keeps_its_finger_wherever_it_goes()
    {
        var stick = new Stick(Story);
        OnScreen(new UiRect("other", At.Full()) { new Button() }, new UiRect("stick", At.BottomLeft(200, 200, 200, 200)) { stick });
        Press(new(200, 200));
        MoveTo(new(900, 900));
        Frame();
        stick.Enabled = false;
        MoveTo(new(800, 800));
        stick.Enabled = true;
        Lift();
        Assert.Equal(["down <200, 200>", "drag <900, 900>", "up <800, 800>"], Told());

        // The right mouse button counts as a finger, for example to turn a held tile, but it presses nothing.
        Input.Mouse = new(200, 200);
        Input.RightButton = true;
        Frame();
        Assert.Empty(Told());
    }

    [Fact]
    public void A_text_field_takes_the_letters_and_leaves_none_to_the_game()
    {
        var name = new TextInput { Value = "PLAYER", MostLetters = 6 };
        name.Changed.Subscribe(null, Story.Add);
        name.EndEdit.Subscribe(null, value => Story.Add($"{value}."));
        name.Entered.Subscribe(null, value => Story.Add($"{value}!"));
        OnScreen(new UiRect("name", At.Size(300, 72)) { name });
        Input.Keys.Add(Key.D);
        Frame();
        Assert.Equal((1, true), (Keys.Axis("Horizontal"), Keys.Down(Key.D)));

        // The first click selects the whole text, the second one sets the caret.
        foreach (var typed in new[] { "Nova", "s!?" })
        {
            Click(new(1080, 540));
            Input.Typed.AddRange(typed);
            Frame();
            Input.Typed.Clear();
        }
        Assert.Equal((0, false), (Keys.Axis("Horizontal"), Keys.Held(Key.D)));
        Input.Keys.Add(Key.Backspace);
        Frame(2);
        Input.Keys.Remove(Key.Backspace);

        // Enter ends the typing, and presses nothing else.
        Input.Keys.Add(Key.Enter);
        Frame();
        Assert.False(Keys.Down(Key.Enter));
        Frame();
        Assert.True(Keys.Held(Key.Enter));
        Input.Keys.Remove(Key.Enter);
        Click(new(1080, 540));
        Click(new(100, 100));
        Assert.Equal(["Nova", "Novas!", "Novas", "Novas.", "Novas!", "Novas."], Told());
        Assert.Equal(1, Keys.Axis("Horizontal"));
    }

    private sealed class Stick(List<string> story) : Component, IPointerHandler
    {
        void IPointerHandler.Down(PointerEvent e) => story.Add($"down {e.Position}");
        void IPointerHandler.Drag(PointerEvent e) => story.Add($"drag {e.Position}");
        void IPointerHandler.Up(PointerEvent? e) => story.Add($"up {e!.Position}");
    }
}
