namespace Draskel.Client.Tests;

public sealed class WidgetTests : ClientTest
{
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)]
    public void A_long_press_comes_once_or_again_and_again(bool loops, int expected)
    {
        var (button, count) = (InScene(new JuicyButton { HoldTime = 1, loopHeld = loops }), 0);
        button.OnLongClick.Subscribe(this, () => count++);
        button.Press(new());
        Frame(160);
        button.Release(new());
        Frame(160);
        Assert.Equal(expected, count);
    }

    [Fact]
    public void A_button_that_is_off_refuses()
    {
        var (button, failed) = (InScene(new JuicyButton { Interactable = false }), 0);
        JuicyButton.OnUIButtonClickFailed.Subscribe(this, (_, _) => failed++);
        button.Press(new());
        Assert.Equal((1, false), (failed, button.IsPressed));
    }

    [Fact]
    public void One_tab_is_shown_at_a_time()
    {
        var pairs = new TabController.TabButtonPair[3];
        for (var i = 0; i < pairs.Length; i++) pairs[i] = new(InScene(new TabControllerButton()), InScene(new Tab()));
        var (tabs, changes) = (InScene(new TabController { TabButtonPairs = pairs }), 0);
        tabs.OnTabChange.Subscribe(this, _ => changes++);
        Frame();

        Assert.Null(tabs.CurrentTabObject);
        Assert.Throws<ArgumentOutOfRangeException>(() => tabs.SelectTab(-1));
        tabs.SelectTab(1);
        tabs.SelectTab(1);
        Assert.Equal([false, true, false], pairs.Select(pair => pair.Tab.Node.Active));
        pairs[2].Button.Click(new());
        tabs.SetBlockTabInput(true);
        pairs[0].Button.Click(new());
        Assert.Equal((pairs[2].Tab, 2), (tabs.CurrentTabObject, changes));
    }

    /// What a template has forgotten would fail only when a player comes there.
    [Fact]
    public void No_template_forgets_anything() =>
        Assert.Empty(Content.Templates.Where(name => !name.StartsWith("test", StringComparison.Ordinal)).SelectMany(name => TemplateCheck.EmptyFields(Content.Build(name))));
}
