using System.Runtime.CompilerServices;
using Draskel.Engine.Widgets;

namespace Draskel.Engine.Tests.Interface;

/// <summary>Keys press only what a finger could press at that moment, too.</summary>
public class KeyTests : ScreenTest
{
    [Theory]
    [InlineData(Key.F, "yes")]
    [InlineData(Key.Enter, "yes")]
    [InlineData(Key.Escape, "no")]
    [InlineData(Key.G, "")]    // its button lies behind the dialog
    public void A_press_goes_to_the_front_most_button_that_shows_the_key_and_to_nobody_else(Key key, string clicked)
    {
        OnScreen(Button("open", At.Bottom(0, 100, 200, 80), Key.F), Button("equip", At.Bottom(0, 200, 200, 80), Key.G),
            new UiRect("dialog", At.Full())
            {
                new Image(), Button("yes", At.Middle(200, 0, 200, 80), Key.None, ButtonStyle.Next),
                Button("no", At.Middle(-200, 0, 200, 80), Key.Escape),
            });
        var wasHeard = true;
        InScene(new Node { new Witness([]) { WhenFrame = () => wasHeard &= !Keys.Down(key) && !Keys.Held(key) } });
        Frame();
        Input.Keys.Add(key);
        Frame(3);
        Assert.Equal(clicked, string.Join(' ', Told()));
        Assert.Equal(clicked.Length > 0, wasHeard);
    }

    /// <summary>On a French keyboard, another letter is printed on the key.</summary>
    [Fact]
    public void Hints_call_a_key_what_is_printed_on_it()
    {
        Input.Printed[Key.Q] = "A";
        Frame();
        Assert.Equal(("A", "E", "Esc"), (Keys.NameOf(Key.Q), Keys.NameOf(Key.E), Keys.NameOf(Key.Escape)));
    }

    [Fact]
    public void What_was_on_the_screen_when_a_key_was_pressed_can_be_forgotten()
    {
        var sign = PressBelowSign();
        GC.Collect();
        Assert.False(sign.IsAlive);

        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference PressBelowSign()
        {
            var sign = new Image();
            var wall = new UiRect("wall", At.Size(100, 100)) { sign };
            OnScreen(wall, Button("open", At.Bottom(0, 100, 200, 80), Key.F));
            Input.Keys.Add(Key.F);
            Frame();
            Input.Keys.Clear();
            wall.Destroy();
            Frame(2);
            return new(sign);
        }
    }

    /// <summary>The game doesn't wait for a click on the dash button: it reads in each frame whether the button is pressed.</summary>
    [Fact]
    public void A_key_holds_its_button_as_long_as_it_is_held_and_lets_go_of_one_that_is_switched_off()
    {
        var dash = new Held(Story) { Key = Key.Space };
        OnScreen(new UiRect("dash", At.Size(120, 120)) { dash });
        Input.Keys.Add(Key.Space);
        Frame(3);
        Assert.Equal(["down"], Told());
        Input.Keys.Clear();
        Frame();
        Assert.Equal(["up"], Told());

        Input.Keys.Add(Key.Space);
        Frame();
        dash.Enabled = false;
        Input.Keys.Clear();
        Frame(2);
        Assert.Equal(["down", "up"], Told());
    }

    [Fact]
    public void The_wheel_leaves_a_list_alone_that_lies_behind_a_dialog_but_goes_through_blockers_of_its_screen()
    {
        var scroll = new ScrollArea();
        var list = new UiRect("list", At.Size(400, 400)) { scroll, new UiRect("content", At.Size(400, 1000)) { new Image() } };
        var blocker = new UiRect("blocker", At.Full()) { new Canvas { OverrideSorting = true, SortingOrder = 2 }, new Image() };
        var dialog = Screen("dialog", new UiRect(At.Full()) { new Image() });
        OnScreen(Screen("stash", list, blocker), dialog);
        Frame();
        Assert.Equal(1, Turned());
        dialog.Active = false;
        Assert.True(Turned() < 1);

        float Turned()
        {
            Input.Mouse = new(960, 540);
            Input.Wheel = -1;
            Frame();
            Input.Wheel = 0;
            Frame(30);
            return scroll.Normalized.Y;
        }
    }

    /// <summary>A screen lifts some of its parts to the front: a chosen tab, a badge or a held item. They stay below the next screen. Only the one button that
    /// a lesson leaves free is lifted above all screens.</summary>
    [Fact]
    public void What_is_lifted_in_a_screen_stays_under_the_next_one_unless_a_lesson_lifts_it()
    {
        var tab = new Canvas { OverrideSorting = true, SortingOrder = 1000 };
        UiRect Lifted(string name, Canvas canvas) => new(name, At.Full()) { canvas, new Image() };
        OnScreen(Screen("stash", Lifted("tab", tab), new UiRect("panel", At.Full()) { new Image() }),
            Screen("settings", new UiRect("row", At.Full()) { new Image() }),
            Lifted("blocker", new() { OverrideSorting = true, SortingOrder = 200 }));
        Assert.Equal(["blocker", "row", "tab", "panel"], HitsAt(new(960, 540)));
        tab.LeavesScreen = true;
        Assert.Equal(["tab", "blocker", "row", "panel"], HitsAt(new(960, 540)));
    }

    private UiRect Button(string name, At at, Key key, ButtonStyle? style = null)
    {
        var button = new Button { Key = key, Style = style };
        button.Clicked.Subscribe(null, () => Story.Add(name));
        return new(name, at) { button };
    }

    private static UiRect Screen(string name, params UiRect[] shown)
    {
        var screen = new UiRect(name, At.Full()) { new Canvas { OverrideSorting = true, IsScreen = true } };
        foreach (var rect in shown) screen.Add(rect);
        return screen;
    }

    private sealed class Held(List<string> story) : Button
    {
        public override void Press(PointerEvent e) => story.Add("down");
        public override void Release(PointerEvent e) => story.Add("up");
    }
}
