/*
 * Follows screens through Show and Hide, with and without a slide, and checks who is open, who
 * comes back and what is called. Test screens write their OnShow and OnHide calls into one shared
 * list, which Told returns and empties. Show and Hide change IsOpen at once, but OnShow comes only
 * with a later frame, so the tests run frames before they read the list.
 */
namespace Draskel.Client.Tests;

/// <summary>Screens open and close in a given order, and bring each other back.</summary>
public sealed class ScreenTests : ClientTest
{
    private readonly List<string> _story = [];

    private sealed class TestScreen(List<string> story, string name) : UIScreen
    {
        public override bool CanClose => true;
        public override void OnShow() => story.Add($"{name} shown{(FirstTime ? " first" : "")}");
        public override void OnHide() => story.Add($"{name} hidden");
    }

    /// <summary>
    /// The node starts switched off, so that only Show can make the screen appear. Content is both
    /// a child of the node and known to the screen.
    /// </summary>
    private TestScreen Screen(string name, UIScreen.Animation animation = UIScreen.Animation.None)
    {
        var screen = new TestScreen(_story, name) { Content = new("Panel"), AnimationType = animation };
        var node = new UiRect(name) { screen, screen.Content };
        node.Active = false;
        Scenes.Add(node);
        return screen;
    }

    private string[] Told()
    {
        // The list is copied before it is cleared, so each call returns only what was told since
        // the last one.
        string[] all = [.. _story];
        _story.Clear();
        return all;
    }

    [Fact]
    public void A_screen_replaces_another_and_gives_its_place_back_once()
    {
        var (a, b) = (Screen("a"), Screen("b"));
        a.Show();
        Frame();
        Assert.Equal(["a shown first"], Told());

        // The link makes b's Hide open a again. That is a's second time, so the story then lacks
        // "first".
        b.SetScreenToDisplayWhenHide(a);
        b.Show();
        Assert.Equal((false, true), (a.IsOpen, b.IsOpen));
        Frame();
        Assert.Equal(["a hidden", "b shown first"], Told());

        b.Hide();
        Frame();
        Assert.Equal((true, false), (a.IsOpen, b.IsOpen));
        Assert.Equal(["b hidden", "a shown"], Told());
        a.Hide();
        // b is already closed, so hiding it again must not bring a back.
        b.Hide();
        Assert.False(a.IsOpen);
    }

    [Fact]
    public void Who_was_told_so_closes_without_bringing_back_his_own_last_screen()
    {
        var (first, a, b) = (Screen("first"), Screen("a"), Screen("b"));
        a.SetScreenToDisplayWhenHide(first);
        a.Show();
        // When b opens, it closes a, which would otherwise bring back its own last screen. The
        // flag holds for that one closing: afterwards it is true again and the link to first is
        // kept.
        a.OverrideDisplayPreviousScreen = false;
        b.SetScreenToDisplayWhenHide(a);
        b.Show();
        Assert.Equal((false, first, true), (first.IsOpen, a.ScreenToDisplayWhenHide, a.OverrideDisplayPreviousScreen));
    }

    [Fact]
    public void Shown_and_hidden_in_one_frame_it_never_appears()
    {
        var screen = Screen("a", UIScreen.Animation.Slide);
        screen.Show();
        // No frame passes between the two calls, so OnShow never runs, though OnHide does.
        screen.Hide();
        Frame(30);
        Assert.Equal(["a hidden"], Told());
        Assert.False(screen.Node.Active);
    }

    [Fact]
    public void Shown_again_while_it_slides_out_it_stays()
    {
        var screen = Screen("a", UIScreen.Animation.Slide);
        screen.Show();
        Frame(30);
        screen.Hide();
        Frame(2);
        Assert.True(screen.Node.Active);
        screen.Show();
        // 60 frames are longer than the slide out. If its end still took effect, it would switch
        // off the node of the reopened screen.
        Frame(60);
        Assert.True(screen is { IsOpen: true, Node.Active: true });
    }

    [Fact]
    public void A_closed_screen_goes_even_when_all_tweens_are_killed()
    {
        var screen = Screen("a", UIScreen.Animation.Slide);
        screen.Show();
        Frame(30);
        screen.Hide();
        // The node is switched off at the end of the slide, and killing the tween must lead there
        // too.
        Tweens.KillAll();
        Frame();
        Assert.False(screen.Node.Active);
    }

    [Fact]
    public void A_lost_connection_leaves_no_screen_half_seen()
    {
        var screen = Screen("a");
        screen.Show();
        Frame(2);
        Assert.InRange(screen.Content.Get<FadeGroup>()!.Alpha, 0, .9f);
        // Even without an animation type the content fades in. Killing the tween must jump to full
        // alpha, or the screen would stay half transparent.
        Tweens.KillAll();
        Assert.Equal(1, screen.Content.Get<FadeGroup>()!.Alpha);
    }
}
