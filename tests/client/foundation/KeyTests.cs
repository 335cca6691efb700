namespace Draskel.Client.Tests;

/// The real screens, answered with keys.
public sealed class KeyTests : MenuTest
{
    readonly List<string> answers = [];

    [Theory]
    [InlineData(Key.F, "yes")]
    [InlineData(Key.Enter, "yes")]
    [InlineData(Key.Escape, "no")]
    public void A_dialogs_two_buttons_hear_their_keys_and_what_lies_behind_it_hears_none(Key key, string answer)
    {
        var raids = Open<RaidSelectionScreen>();
        Ask("yes", "no");
        Strike(key);
        Assert.Equal((answer, true), (Assert.Single(answers), raids.IsOpen));
    }

    [Fact]
    public void Escape_closes_one_screen_after_the_other()
    {
        var (raids, settings) = (Open<RaidSelectionScreen>(), Open<SettingsScreen>());
        Ask("understood", null);
        Strike(Key.Escape);
        Assert.Equal(("understood", true), (Assert.Single(answers), settings.IsOpen));
        Strike(Key.Escape);
        Assert.Equal((false, true), (settings.IsOpen, raids.IsOpen));
        Strike(Key.Escape);
        Assert.False(Ui.UIOpen);
    }

    void Ask(string yes, string? no)
    {
        DialogScreen.Show(default, "Leave?", "", () => answers.Add(yes), no == null ? null : () => answers.Add(no));
        Frame(20);
    }
}
