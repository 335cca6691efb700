/*
 * Checks which rectangle is in front and which button gets a press when canvases, groups and
 * nested hits compete. Key makes buttons that write their name into _clicked, so the list tells in
 * order who was clicked. Tests click the same spot again and again while they change canvases,
 * groups or active flags, and compare the list after each step. It is never emptied within a test,
 * so expected lists grow.
 */
using System.Numerics;

namespace Draskel.Engine.Tests.Interface;

/// <summary>What lies in front, and what gets the press.</summary>
public class SortingTests : ScreenTest
{
    private static readonly Vector2 Middle = new(960, 540);

    private readonly List<string> _clicked = [];

    [Fact]
    public void A_dialog_can_be_pressed_while_the_tutorial_blocks_everything_but_one_button()
    {
        var play = Key("play", At.Size(200, 80));
        var screen = OnScreen(play, Key("sell", At.Middle(0, -200, 200, 80)));
        var blocker = new UiRect("blocker", At.Full()) { new Canvas { OverrideSorting = true, SortingOrder = 200 }, new Image() };
        screen.Add(blocker);
        // First in the tree means behind its siblings, so only the sorting order of 200 can bring
        // the blocker to the front.
        blocker.SetFirst();
        Click(Middle);
        Assert.Empty(_clicked);

        // The tutorial lifts one button over the blocker, and shows its text in front of both.
        var lift = new Canvas { OverrideSorting = true, SortingOrder = 201 };
        play.Add(lift);
        var overAll = new Canvas { OverrideSorting = true, SortingOrder = 210, TakesHits = false };
        screen.Add(new UiRect("words", At.Full()) { overAll, new Text() });
        Click(Middle);
        // The sell button lies here, still under the blocker, so this click adds nothing.
        Click(Middle - new Vector2(0, 200));
        Assert.Equal(["play"], _clicked);

        var dialog = new UiRect("dialog", At.Full())
        {
            new Canvas { OverrideSorting = true, SortingOrder = 2000 }, new Image(), Key("yes", At.Size(300, 300)),
        };
        screen.Add(dialog);
        dialog.SetFirst();
        Frame(35);
        Click(Middle);
        Assert.Equal(["play", "yes"], _clicked);

        dialog.Active = false;
        // Without its own canvas the button falls back behind the blocker, which swallows the next
        // click.
        play.Remove(lift);
        Click(Middle);
        Assert.Equal(2, _clicked.Count);
        blocker.Active = false;
        Frame(35);
        Click(Middle);
        Assert.Equal("play", _clicked[^1]);
    }

    [Fact]
    public void Layers_come_before_orders_and_orders_before_places_in_the_tree()
    {
        UiRect On(string name, int order, string layer = "Default") =>
            new(name, At.Full()) { new Canvas { OverrideSorting = true, SortingOrder = order, SortingLayer = layer }, new Image() };

        var plain = new UiRect("screen", At.Full()) { new Image() };
        OnScreen(On("toast", -5, "Warning"), On("badge", 100), On("hud", -10), plain, On("end", 0), On("stash", 0));
        // The layer puts the toast in front in spite of its order of -5. The stash, the end and
        // the plain screen share order 0, so the later one in the tree is in front.
        Assert.Equal(["toast", "badge", "stash", "end", "screen", "hud"], HitsAt(Middle));
        Assert.Throws<ArgumentException>(() => new Canvas { SortingLayer = "Wraning" });
    }

    [Fact]
    public void Groups_reach_across_nested_canvases()
    {
        var group = new FadeGroup();
        var buy = Key("buy", At.Size(200, 80));
        buy.Add(new Canvas { OverrideSorting = true, SortingOrder = 5 });
        OnScreen(Key("below", At.Full()), new UiRect("shop", At.Full()) { group, buy });

        group.Interactable = false;
        // A button that can't be used still stops the press: the one below hears nothing.
        Click(Middle);
        Assert.False(buy.Get<Button>()!.Interactable);
        Assert.Empty(_clicked);
        // Now the group's content isn't hit at all, and the press falls through.
        group.BlocksHits = false;
        Frame(35);
        Click(Middle);
        Assert.Equal(["below"], _clicked);
    }

    [Fact]
    public void The_nearest_that_takes_fingers_above_the_front_most_hit_gets_the_press()
    {
        var label = new UiRect("label", At.Full()) { new Text { Value = "Open" } };
        var open = Key("open", At.Size(200, 80));
        open.Add(label);
        OnScreen(Key("behind", At.Full()), open);
        Click(Middle);
        Assert.Equal(["open"], _clicked);

        // A button that is switched off while it is pressed lets go of the finger, and isn't clicked.
        Press(Middle);
        open.Get<Button>()!.Enabled = false;
        Lift();
        Assert.Equal(["open", "open released"], _clicked);
        // The label is still hit, but its button is off. The press looks for a taker only among
        // the label's parents, so "behind" gets nothing until the label is hidden.
        Click(Middle);
        Assert.Equal(2, _clicked.Count);
        label.Active = false;
        Frame(35);
        Click(Middle);
        Assert.Equal("behind", _clicked[^1]);
    }

    private UiRect Key(string name, At at)
    {
        var button = new Sayer { Say = _clicked.Add };
        button.Clicked.Subscribe(null, () => _clicked.Add(name));
        return new(name, at) { button };
    }

    private sealed class Sayer : Button
    {
        public required Action<string> Say;

        public override void Release(PointerEvent e)
        {
            // Speaks up only when the button was switched off before the release, so ordinary
            // clicks leave just the name in the list.
            if (!Enabled) Say($"{Node.Name} released");
        }
    }
}
