/*
 * Tests single widgets outside the menu: buttons, tabs, stat rows, announcements and a scrolling
 * list. Each is placed in the scene or built from its template, then driven by direct calls or,
 * for hits at a button's edge, by the mouse. Several tests kill all tweens or start one over
 * another, since a widget must end in its proper state however its animation ends.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

public sealed class WidgetTests : ClientTest
{
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)]
    public void A_long_press_comes_once_or_again_and_again(bool loops, int expected)
    {
        // The button is held for 160 frames, which is 2.5 seconds. With a hold time of 1 it fires
        // after one second, and when looping again after two.
        var (button, count) = (InScene(new JuicyButton { HoldTime = 1, LoopHeld = loops }), 0);
        button.OnLongClick.Subscribe(this, () => count++);
        button.Press(new());
        Frame(160);
        button.Release(new());
        // As much time again after the release would show a hold that wasn't stopped.
        Frame(160);
        Assert.Equal(expected, count);
    }

    [Fact]
    public void A_button_that_is_off_refuses()
    {
        var (button, failed) = (InScene(new JuicyButton { Interactable = false }), 0);
        // The event is static, so it reports refusals of all buttons; here only one is pressed.
        JuicyButton.OnUIButtonClickFailed.Subscribe(this, (_, _) => failed++);
        button.Press(new());
        Assert.Equal((1, false), (failed, button.IsPressed));
    }

    [Fact]
    public void A_button_has_its_size_again_though_it_ends_all_tweens()
    {
        var button = InScene(new JuicyButton());
        button.Press(new());
        Frame(20);
        button.Release(new());
        // The button is still growing back when the tweens are killed, so the full size below
        // comes from the kill and not from time passing.
        Assert.True(button.Node.LocalScale.X < 1);
        Tweens.KillAll();
        Assert.Equal(Vector3.One, button.Node.LocalScale);
    }

    /// <summary>A pressed button shrinks away from a finger at its edge, which must still count as on the button.</summary>
    [Theory]
    [InlineData(98, 0, 1)]
    [InlineData(-98, 38, 1)]
    [InlineData(104, 0, 0)]
    public void A_button_can_be_pressed_up_to_its_edge_and_no_further(float x, float y, int expected)
    {
        var (button, count) = (new JuicyButton(), 0);
        button.Clicked.Subscribe(this, () => count++);
        // The button is 200 by 80 around the screen's middle at (960, 540), so it reaches 100 to
        // each side and 40 up and down. 98 and 38 are just inside, 104 is outside.
        InScene(new Canvas(), new UiRect(At.Size(200, 80)) { button });
        Input.Mouse = new Vector2(960 + x, 540 + y);
        Input.LeftButton = true;
        Frame(20);
        Input.LeftButton = false;
        Frame();
        Assert.Equal(expected, count);

        // A player who changes his mind pulls the finger away.
        Input.LeftButton = true;
        Frame(20);
        // 100 units leave the button, whose edge is 40 away, so letting go there adds no click.
        Input.Mouse += new Vector2(0, 100);
        Frame();
        Input.LeftButton = false;
        Frame();
        Assert.Equal(expected, count);
    }

    [Fact]
    public void One_tab_is_shown_at_a_time()
    {
        var pairs = new TabController.TabButtonPair[3];
        for (var i = 0; i < pairs.Length; i++) pairs[i] = new(InScene(new TabControllerButton()), InScene(new Tab()));
        var (tabs, changes) = (InScene(new TabController { TabButtonPairs = pairs }), 0);
        tabs.OnTabChange.Subscribe(this, _ => changes++);
        Frame();

        // No tab is chosen by default, so callers must expect null until the first selection.
        Assert.Null(tabs.CurrentTabObject);
        Assert.Throws<ArgumentOutOfRangeException>(() => tabs.SelectTab(-1));
        tabs.SelectTab(1);
        // Choosing the current tab again is no change. With the click on the third button and the
        // blocked click on the first, the count ends at 2.
        tabs.SelectTab(1);
        Assert.Equal([false, true, false], pairs.Select(pair => pair.Tab.Node.Active));
        pairs[2].Button.Click(new());
        tabs.SetBlockTabInput(true);
        pairs[0].Button.Click(new());
        Assert.Equal((pairs[2].Tab, 2), (tabs.CurrentTabObject, changes));
    }

    /// <summary>A field that a template leaves empty would fail only when a player gets there.</summary>
    [Fact]
    public void No_template_forgets_anything() =>
        Assert.Empty(Content.Templates.Where(name => !name.StartsWith("test", StringComparison.Ordinal))
            .SelectMany(name => TemplateCheck.EmptyFields(Content.Build(name))));

    /// <summary>
    /// A positive bonus gets a space and a plus, a negative one only its own minus, and zero adds
    /// no text. 3.004 is shown as 3.
    /// </summary>
    [Theory]
    [InlineData(12.5f, "%", 2, "12.5%<color=#00F0F9> +2")]
    [InlineData(3, "s", -1.5f, "3s<color=#00F0F9>-1.5")]
    [InlineData(3.004f, "s", 0, "3s")]
    public void A_value_shows_what_upgrades_add(float value, string unit, float bonus, string shown)
    {
        var pod = Content.New(nameof(StatPod)).Get<StatPod>()!;
        pod.SetStat("Speed", value, unit, bonus);
        Assert.Equal(shown, pod.StatValue.Value);
    }

    [Theory]
    [InlineData(30)]
    [InlineData(68)]    // while the first one is leaving
    public void A_second_announcement_stays_its_whole_time(int after)
    {
        var banner = Content.New(nameof(UnlockFeatureUI)).Get<UnlockFeatureUI>()!;
        banner.ShowUnlockFeature("Shop", 1);
        Frame(after);
        banner.ShowUnlockFeature("Skills", 1);
        // At 60 frames the second text must stand at full size, and 30 later the banner must be
        // gone. An end left over from the first announcement would hide it too early.
        Frame(60);
        Assert.Equal((true, 1), (banner.Node.Active, banner.UnlockText.Node.LocalScale.X));
        Frame(30);
        Assert.False(banner.Node.Active);
    }

    [Fact]
    public void A_list_glides_to_a_row_behind_a_blocker_and_is_elastic_again()
    {
        var row = new UiRect(At.Middle(0, -300, 100, 100));
        var scroll = new ScrollArea { Elasticity = .3f };
        var blocker = new Node();
        var focus = new ScrollRectFocus { Blocker = blocker };
        InScene(new Canvas(), new UiRect(At.Size(100, 200)) { scroll, focus, new UiRect(At.Size(100, 2000)) { row } });
        var snap = focus.SnapTo(row);
        Frame(10);
        // Ten frames in, the glide is still running; without overriding, a second call returns it
        // instead of starting anew.
        Assert.Same(snap, focus.SnapTo(row, overrideTween: false));
        // While gliding, the list is clamped and the blocker is on. Both must be undone at the
        // end, with the elasticity back at .3, or the list would stay stiff and covered.
        Assert.Equal((true, true), (scroll.Clamped, blocker.Active));
        Frame(40);
        Assert.Equal((false, .3f, false), (scroll.Clamped, scroll.Elasticity, blocker.Active));
        // The row ends level with the middle of the viewport.
        Assert.Equal(scroll.Viewport.Position.Y, row.Position.Y, .01f);
    }
}
